#include "vde_ImageTrafo.h"
#include "vde_landmarkTesting.h"
#include "vlf_lib.h"
#include "vlf_LocalDetector.h"
#include "vlf_SingleLocalDetector.h"
#include "vlf_testing.h"

using ebs_testing::arrOf;
using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vde_testing::error;
using vde_testing::model;
using vde_testing::rough;
using vlf_testing::halves;

using vlf_LocalDetectorTest = ebs_testing::Library<vlf_initLib>;

// Each landmark lies between a dark and a bright half.
static eim_ByteImage picture()
{
    return vde_testing::picture( 20, []( int32 xA, int32 ) { return uint8( xA < 0 ? 160 : 40 ); } );
}

static std::string detector( const std::string& nodesA, const char* versionA = "1.00", const char* strideA = "" )
{
    return std::string( "vlf_LocalDetector " ) + versionA +
           " patch size = vlf_PatchSize 1.00 width = 20 height = 20 scan width = 14 scan height = 14 " + strideA +
           " interpolated warping = true warp scale threshold = 2 ref graph = ebs_ObjectRef to " + written( model() ) +
           nodesA +
           " stage base = 0.5 outlier distance = -1 reset undetected positions = false keep input nodes = false "
           "specs = ebs_ObjectRef to NULL shape map = ebs_ObjectRef to NULL";
}

// A node for each landmark; the text tells where its feature comes from.
static std::string nodes( const std::string& featureA )
{
    std::string text = " scan data:";
    for( int32 i = 0; i < model().nodeCount(); ++i )
    {
        const ets_Float3DVec& place = model().node( i ).position;
        text += " \"n" + std::to_string( i ) + "\" ( " + std::to_string( place.x ) + ", " + std::to_string( place.y ) +
                " ) feature = ebs_ObjectRef to " + featureA;
    }
    return text + " end_of_data";
}

TEST_F( vlf_LocalDetectorTest, FindsLandmarks )
{
    const std::string text = detector( nodes( halves( "4" ) ) );
    const std::string coarse = detector( nodes( halves( "4" ) ), "1.01", "stride = 3 dense conf thr = 0" );
    const std::string borrowed = detector( nodes( text ) );
    for( const std::string& form : { text, coarse, borrowed } )
    {
        vlf_LocalDetector finder, again;
        read( finder, form );
        read( again, written( finder ) );
        egp_SpatialGraph found;
        EXPECT_GT( finder.process( picture(), rough(), found ), 0 );
        EXPECT_LT( error( found ), 2 );
        vde_testing::expectLandmarks( finder, picture(), 2.5 );
        EXPECT_EQ( again.process( picture(), rough(), found ), finder.process( picture(), rough(), found ) );
        EXPECT_EQ( finder.refPose().y, 20 );
    }

    vlf_LocalDetector finder;
    read( finder, text );
    eim_ByteImage empty = picture();
    empty.fill( 100 );
    egp_SpatialGraph found;
    EXPECT_EQ( finder.process( empty, rough(), found ), 0 );
    EXPECT_NE( raised( [&] { finder.feature( "nose" ); } ).find( "could not find tag 'nose'" ), std::string::npos );
    EXPECT_NE( raised( [] { vlf_LocalDetector().specs(); } ).find( "detector has no features" ), std::string::npos );
}

TEST_F( vlf_LocalDetectorTest, VotesForPlaceAndScale )
{
    eim_ByteImage image( 150, 140 );
    image.fill( 100 );
    for( int32 y = 60; y < 90; ++y )
        for( int32 x = 50; x < 80; ++x )
            image.row( y )[x] = x < 65 ? 160 : 40;
    const auto detector = []( const char* scalesA )
    {
        return "vlf_SingleLocalDetector 1.00 image trafo = ebs_ObjectRef to " + written( vde_DownscaleImageTrafo() ) +
               " feature = ebs_ObjectRef to " + halves( "2" ) + " stage base = 0 " + scalesA +
               " ref graph = ebs_ObjectRef to " + written( egp_testing::graphAt( { { 10, 10, 0 }, { 0, 10, 0 } } ) ) +
               " conf map = ebs_ObjectRef to NULL";
    };
    const egp_SpatialGraph region = egp_testing::graphAt( { { 0, 0, 0 }, { 100, 0, 0 } } );
    vlf_SingleLocalDetector finder;
    for( const char* const scales :
         { "min scale = 1 max scale = 2.3 scale step = 1.1 stride = 1",
           "min scale = 1 max scale = 2.3 scale step = 1.1 stride = 3 dense stage drop = 0" } )
    {
        read( finder, detector( scales ) );
        egp_SpatialGraph found;
        EXPECT_GT( finder.process( image, region, found ), 0 );
        EXPECT_NEAR( found.node( 0 ).position.x, 65, 1.5 );
        EXPECT_NEAR( found.node( 0 ).position.y, 75, 1.5 );
        EXPECT_NEAR( found.node( 1 ).position.x, 50, 4 );
    }
    read( finder, detector( "min scale = 1 max scale = 2 scale step = 1 stride = 1" ) );
    egp_SpatialGraph found;
    EXPECT_NE( raised( [&] { finder.process( image, region, found ); } ).find( "never ends" ), std::string::npos );
}

TEST_F( vlf_LocalDetectorTest, MergesSelectedNodes )
{
    vlf_SelectiveGraphMerger merger;
    read( merger, "vlf_SelectiveGraphMerger 1.00 id arr 1 = ebs_IntArr size = 2 ( 0, 1 ) "
                  "id arr 2 = ebs_IntArr size = 2 ( 1, 2 ) node balance = 0.25" );
    egp_SpatialGraph graph = egp_testing::graphAt( { { 0, 0, 0 }, { 8, 0, 0 }, { 1, 1, 1 } } );
    const egp_SpatialGraph other = egp_testing::graphAt( { { 9, 9, 9 }, { 0, 4, 8 }, { 5, 6, 7 } } );
    merger.merge( graph, other, graph );
    ASSERT_EQ( graph.nodeCount(), 3 );
    EXPECT_EQ( graph.node( 0 ).position, ets_Float3DVec( 0, 0, 0 ) );
    EXPECT_EQ( graph.node( 1 ).position, ets_Float3DVec( 6, 1, 2 ) );
    EXPECT_EQ( graph.node( 2 ).position, ets_Float3DVec( 5, 6, 7 ) );
    EXPECT_EQ( graph.principalMat, ets_Float3DMat::identity() );
    vlf_SelectiveGraphMerger().merge( graph, other, graph );
    EXPECT_EQ( graph.nodeCount(), 0 );
}
