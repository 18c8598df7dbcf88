#include "vin_Int8NetDetector.h"

#include "egp_testing.h"
#include "vde_Pose.h"
#include "vin_ActLayers.h"
#include "vin_tracerTesting.h"
#include "vtp_Detection.h"

#include <gmock/gmock.h>

using ebs_testing::arrOf;
using ebs_testing::raised;
using testing::HasSubstr;
using vin_testing::layerOf;

using vin_Int8NetDetectorTest = ebs_testing::Library<vin_initLib>;

// Bright spots at the eyes of a face, which a network that gives out the picture sees as two heat maps: one has the
// even columns, one the odd ones.
static vin_Int8NetDetector detector( const char* settingsA = "" )
{
    const ets_Float2DMat half( 0.5f, 0, 0, 1 );
    ebs_ObjectArr toMaps;
    toMaps.append() = ets_Float2DAlt( { 0, 0 }, half );
    toMaps.append() = ets_Float2DAlt( { -0.5f, 0 }, half );
    return layerOf<vin_Int8NetDetector>(
        "ref graph =", egp_testing::graphAt( { { 0, 0, 0 }, { 1, 0, 0 } } ),
        "ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 40 one act = 0.5625 zero act = 0 input activity = "
        "0.01 input std dev = 2 id arr = ebs_IntArr size = 2 ( 1, 0 ) alt arr =",
        toMaps, "net =", layerOf<vin_RlinActInt8Layer>( "r area =", vin_ImageSize( 80, 24 ) ), settingsA );
}

struct Measurement
{
    float x, y, certaintyX, certaintyY;
};
static std::vector<Measurement> measured( const vin_Int8NetDetector& detectorA, const eim_Image& imageA,
                                          const egp_SpatialGraph& graphA, float* totalA = nullptr )
{
    vtp_Detection detection;
    detection.init( arrOf<ebs_IntArr>( { 7, 0, 1 } ) );
    const float total = detectorA.process( imageA, graphA, detection );
    if( totalA )
        *totalA = total;
    std::vector<Measurement> measurements;
    detection.forEach(
        [&]( int32, const vtp_Detection::Measurement& m ) {
            measurements.push_back( { m.x, m.y, m.a, m.c } );
        } );
    return measurements;
}

static egp_SpatialGraph eyes( const ets_Float2DVec& leftA, const ets_Float2DVec& rightA )
{
    return egp_testing::graphAt( { { leftA.x, leftA.y, 0 }, { rightA.x, rightA.y, 0 } } );
}

TEST_F( vin_Int8NetDetectorTest, MeasuresLandmarks )
{
    const struct
    {
        ets_Float2DVec left, right; // where the eyes were
        ets_Int2DVec spot;
    } rows[] = { { { 50, 50 }, { 90, 50 }, { 53, 46 } }, { { 70, 70 }, { 70, 30 }, { 66, 75 } } };
    for( const auto& row : rows )
    {
        eim_ByteImage image( 150, 120 );
        std::fill( image.begin(), image.end(), uint8( 128 ) );
        for( int32 y = -4; y <= 4; ++y )
            std::fill_n( image.row( row.spot.y + y ) + row.spot.x - 4, 9, uint8( 250 ) );
        const std::vector<Measurement> found = measured( detector(), image, eyes( row.left, row.right ) );
        ASSERT_EQ( found.size(), 2 );
        for( const Measurement& measurement : found )
        {
            EXPECT_NEAR( measurement.x, row.spot.x, 0.7 );
            EXPECT_NEAR( measurement.y, row.spot.y, 0.7 );
        }
    }
}

TEST_F( vin_Int8NetDetectorTest, ExpectsLandmarksWhereTheyWere )
{
    eim_ByteImage image( 150, 120 );
    std::fill( image.begin(), image.end(), uint8( 100 ) );
    float total = 0;
    const std::vector<Measurement> found =
        measured( detector( "precision = 3" ), image, eyes( { 50, 50 }, { 90, 50 } ), &total );
    ASSERT_EQ( found.size(), 2 );
    EXPECT_NEAR( found[0].x, 50, 1e-3 );
    EXPECT_NEAR( found[1].x, 90, 1e-3 );
    // A deviation of 2 in the map is one of 4 pixels in x and 2 in y.
    EXPECT_NEAR( found[0].certaintyX, 3 / 16.0, 1e-4 );
    EXPECT_NEAR( found[0].certaintyY, 3 / 4.0, 1e-4 );
    EXPECT_NEAR( total, 0.02, 1e-5 );

    // Without a place in the graph the model tells it.
    egp_SpatialGraph one;
    one.addNode().position = { 50, 50, 0 };
    one.node( 0 ).id = 0;
    EXPECT_NEAR( measured( detector(), image, one )[1].x, 90, 1e-3 );
}

TEST_F( vin_Int8NetDetectorTest, SamplesMayShowFacesInOtherSizes )
{
    eim_ByteImage image( 150, 120 ), sample;
    std::fill( image.begin(), image.end(), uint8( 100 ) );
    image.row( 50 )[50] = 250;
    ege_Cluster2D expected;
    detector().createSample( image, eyes( { 50, 50 }, { 90, 50 } ), { 90, 20 }, { 2, 0, 0, 2 }, sample, expected );
    EXPECT_NEAR( expected[0].x, 85, 1e-3 );
    EXPECT_NEAR( expected[1].x, 5, 1e-3 );
    EXPECT_NEAR( expected[1].y, 10, 1e-3 );
    vin_Int8Image window;
    EXPECT_EQ( vin_Int8NetDetector::createFImage( sample, 4, 10, { 2, 1 }, window ),
               vin_testing::imageOf( 2, { 47, 122 }, -7 ) );
    EXPECT_THAT( raised(
                     [&] {
                         vin_Int8NetDetector::createFImage( sample, 89, 10, { 2, 1 }, window );
                     } ),
                 HasSubstr( "offset (89,10) out of range" ) );
}

TEST_F( vin_Int8NetDetectorTest, TakesSettings )
{
    vin_Int8NetDetector detector;
    EXPECT_FALSE( detector.allowMirroring() );
    detector =
        *ebs_testing::objectOf( "ebs_ObjectSSet interpret { \"allow mirroring\" = true \"precision\" = 4 }" ).get();
    EXPECT_TRUE( detector.allowMirroring() );
    EXPECT_THAT( ebs_testing::written( detector ), HasSubstr( "input activity =  1\n\tprecision =       4\n" ) );
}

TEST_F( vin_Int8NetDetectorTest, RefusesModelsThatDoNotFit )
{
    const eim_ByteImage image( 50, 50 );
    const egp_SpatialGraph graph = eyes( { 10, 10 }, { 30, 10 } );
    const struct
    {
        const char* settings;
        const char* message;
    } rows[] = {
        { "zero act = 0.5625", "one act and zero act are the same" },
        { "id arr = ebs_IntArr size = 0 ( )", "0 landmarks" },
        { "id arr = ebs_IntArr size = 3 ( 0, 1, 0 )", "3 landmarks, but 2 maps" },
        { "id arr = ebs_IntArr size = 2 ( 0, 5 )", "no graph has a node '5'" },
        { "ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 9 value = 20", "no distance between the nodes 0 and 9" },
        { "net = ebs_IntObj 1", "vin_Int8Net" } };
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { measured( detector( row.settings ), image, graph ); } ), HasSubstr( row.message ) );
    EXPECT_THAT( raised( [&] { measured( detector(), vin_Image(), graph ); } ),
                 HasSubstr( "imageA (vin_Image) must be eim_ByteImage" ) );
    vtp_Detection detection;
    EXPECT_THAT( raised( [&] { detector().process( image, graph, detection ); } ),
                 HasSubstr( "node id '1' not part of topology" ) );
}
