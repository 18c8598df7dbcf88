#include "egp_testing.h"
#include "eim_SegmLCByteImage.h"
#include "vpt_JpvPreCue.h"
#include "vpt_lib.h"
#include "vpt_SclPreCue.h"

#include <gmock/gmock.h>

using ebs_testing::objectOf;
using ebs_testing::raised;
using ebs_testing::written;
using testing::HasSubstr;

// Eyes, nose and mouth, with the nose towards the viewer. The eyes are 2 apart and the centroid is at 0.
static const std::vector<ets_Float3DVec> head = { { -1, -1, 0 }, { 1, -1, 0 }, { 0, 0, 1.5f }, { 0, 2, -1.5f } };

// The head in a picture: turned by its roll, so many pixels for each unit, around a place.
static egp_SpatialGraph landmarks( float scaleA, double rollA, float xA, float yA )
{
    egp_SpatialGraph graph = egp_testing::graphAt( head );
    ets_Float3DMat mat;
    mat.setRotationZ( rollA );
    graph.transform( { { xA, yA, 0 }, mat *= scaleA } );
    return graph;
}

static eim_SegmLCByteImage picture()
{
    eim_SegmLCByteImage image;
    image.size( 400, 300 );
    for( int32 y = 0; y < 300; ++y )
        for( int32 x = 0; x < 400; ++x )
        {
            image.yPlane()->row( y )[x] = uint8( 128 + 60 * std::sin( x / 40.0 ) + 60 * std::cos( y / 50.0 ) );
            image.uvPlane()->row( y )[x] = { uint8( x / 2 ), uint8( y / 2 ) };
        }
    return image;
}

// What the picture shows at the landmarks must be there in the crop, too.
static void expectSameFace( const evc_PreCue& preCueA, const egp_SpatialGraph& graphA, int32 toleranceA )
{
    const eim_ByteImage source( picture() );
    eim_ByteImage crop;
    preCueA.getByteImage( crop );
    egp_SpatialGraph graph;
    preCueA.getGraph( graph );
    ASSERT_EQ( graph.nodeCount(), graphA.nodeCount() );
    ASSERT_EQ( crop.width(), preCueA.width() );
    ASSERT_EQ( crop.height(), preCueA.height() );
    const auto at = []( const eim_ByteImage& imageA, const ets_Float3DVec& positionA )
    { return imageA.row( int32( std::lround( positionA.y ) ) )[std::lround( positionA.x )]; };
    for( int32 i = 0; i < graph.nodeCount(); ++i )
        EXPECT_NEAR( at( crop, graph.node( i ).position ), at( source, graphA.node( i ).position ), toleranceA ) << i;
}

static ebs_ObjectRef jpvCreator( const char* settingsA, const egp_SpatialGraph& graphA = egp_testing::graphAt( head ) )
{
    return objectOf( "ebs_ObjectRef to vpt_JpvPreCueCreator 1.01 ref graph = ebs_ObjectRef to " + written( graphA ) +
                     settingsA +
                     "ref center = ( 0, -24, 12 ) ref width = 200 ref height = 240 uv scale = 0.5 "
                     "y param = vpt_JpvParam 1.00 floor = 10 factor = 7 base = 40 radius = 100 out down exp = 0 "
                     "uv param = vpt_JpvParam 1.00 floor = 10 factor = 7 base = 40 radius = 100 out down exp = 0 "
                     "y ref contrast = -1 " );
}
static const char* const plain =
    "upright = false allow color = true ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 60 ";

static ebs_ObjectRef preCue( const ebs_ObjectRef& creatorA, const eim_Image& imageA, const egp_SpatialGraph& graphA )
{
    return creatorA.object<evc_PreCueCreator>().createPreCue( imageA, graphA, 7 );
}

using vpt_PreCue = ebs_testing::Library<vpt_initLib>;

TEST_F( vpt_PreCue, ShowsFacesAtOneScale )
{
    const double quarter = std::acos( 0 );
    const char* const upright =
        "upright = true allow color = true ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 60 ";
    // Eyes 2 apart become 60 apart, and the crop's centre lies 24 above the centroid.
    const struct
    {
        const char* settings;
        float scale;
        double roll;
        int32 width, height;
        ets_Float2DVec centroid;
    } rows[] = { { plain, 20, 0, 200, 240, { 100, 144 } },
                 { plain, 45, 0, 200, 240, { 100, 144 } },
                 { plain, 20, quarter, 240, 200, { 96, 100 } },
                 { upright, 20, quarter, 200, 240, { 100, 144 } },
                 { upright, 20, 0.3, 200, 240, { 100, 144 } } };
    for( const auto& row : rows )
    {
        const egp_SpatialGraph graph = landmarks( row.scale, row.roll, 210, 140 );
        const ebs_ObjectRef ref = preCue( jpvCreator( row.settings ), picture(), graph );
        const auto& stored = ref.object<vpt_JpvPreCue>();
        EXPECT_EQ( stored.id(), 7 );
        EXPECT_EQ( stored.binarySize(), int32( written( stored, esm_IO_BINARY ).size() ) );
        EXPECT_EQ( stored.width(), row.width );
        EXPECT_EQ( stored.height(), row.height );
        expectSameFace( stored, graph, 8 );

        egp_SpatialGraph found;
        stored.getGraph( found );
        ets_testing::expectNear( ets_xy( found.centroid() ), row.centroid, 0.2 );
        EXPECT_NEAR( vde_nodeDistance( found, 0, 1 ), 60, 0.1 );

        eim_SegmLCByteImage image;
        stored.getSegmLCByteImage( image );
        const ets_Float3DVec nose = found.node( 2 ).position, sourceNose = graph.node( 2 ).position;
        const ebs_UVByte& colour = image.uvAt( int32( nose.x ), int32( nose.y ) );
        EXPECT_NEAR( colour.u, sourceNose.x / 2, 4 );
        EXPECT_NEAR( colour.v, sourceNose.y / 2, 4 );
    }
    EXPECT_FALSE( preCue( jpvCreator( plain ), *picture().yPlane(), landmarks( 20, 0, 210, 140 ) )
                      .object<evc_PreCue>()
                      .hasUVByteImage() );
}

TEST_F( vpt_PreCue, ReadsCreatorsOfOldVersions )
{
    std::string text = written( *jpvCreator( plain ).get() );
    text.replace( text.find( "1.01" ), 4, "1.00" );
    const size_t begin = text.find( "vde_RefDistance" );
    text.replace( begin, text.find( "ref center" ) - begin, "64.5\n" );
    vpt_JpvPreCueCreator creator;
    ebs_testing::read( creator, text );
    EXPECT_THAT( written( creator ), HasSubstr( "id1 =  0\nid2 =  1\nvalue = 64.5\n" ) );
}

static ebs_ObjectRef sclCreator( const char* distanceA, const char* thresholdA )
{
    return objectOf( "ebs_ObjectRef to vpt_SclPreCueCreator 1.00 ref graph = ebs_ObjectRef to " +
                     written( egp_testing::graphAt( head ) ) + "ref distance = " + distanceA +
                     " ref center = ( 0, 0, 0 ) ref width = 40 ref height = 50 scl thr = " + thresholdA + " " );
}

TEST_F( vpt_PreCue, ScalesOnlyFacesThatAreTooLarge )
{
    // Of eyes that are 40 or 57 pixels apart.
    const struct
    {
        const char* distance;
        const char* threshold;
        float scale;
        int32 width, height;
        float eyes;
    } rows[] = { { "20", "3", 20, 81, 101, 40 }, // as it is: twice the wanted size
                 { "20", "1.5", 20, 40, 50, 20 },
                 { "10", "4", 28.5f, 229 / 5, 286 / 5, 57 / 5.0f },
                 { "10", "0", 20, 40, 50, 10 } };
    for( const auto& row : rows )
    {
        const egp_SpatialGraph graph = landmarks( row.scale, 0, 200.25f, 150.25f );
        const ebs_ObjectRef ref = preCue( sclCreator( row.distance, row.threshold ), picture(), graph );
        const auto& stored = ref.object<vpt_SclPreCue>();
        EXPECT_EQ( stored.width(), row.width ) << row.distance;
        EXPECT_EQ( stored.height(), row.height ) << row.distance;
        EXPECT_EQ( stored.binarySize(), int32( written( stored, esm_IO_BINARY ).size() ) );
        expectSameFace( stored, graph, 6 );
        egp_SpatialGraph found;
        stored.getGraph( found );
        EXPECT_NEAR( vde_nodeDistance( found, 0, 1 ), row.eyes, 0.01 ) << row.distance;
    }
    // At the border the crop is smaller.
    const ebs_ObjectRef ref = preCue( sclCreator( "20", "3" ), picture(), landmarks( 20, 0, 20.25f, 150 ) );
    EXPECT_EQ( ref.object<evc_PreCue>().width(), 61 );
}

TEST_F( vpt_PreCue, RefusesCropsOfGigabytes )
{
    std::string text = written( *jpvCreator( plain ).get() );
    text.replace( text.find( "ref width" ), text.find( "uv scale" ) - text.find( "ref width" ),
                  "ref width = 30000 ref height = 30000 " );
    const ebs_ObjectRef creator = objectOf( "ebs_ObjectRef to " + text );
    EXPECT_THAT( raised( [&] { preCue( creator, picture(), landmarks( 20, 0, 200, 150 ) ); } ),
                 HasSubstr( "30000 x 30000 pixels are too many" ) );
}

TEST_F( vpt_PreCue, RefusesGraphsThatDoNotFit )
{
    const egp_SpatialGraph graph = landmarks( 20, 0, 200, 150 );
    const char* const noDistance =
        "upright = false allow color = true ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 0 ";
    egp_SpatialGraph strangers = graph;
    for( int32 i = 0; i < 4; ++i )
        strangers.node( i ).id += 100;
    const ebs_ObjectRef empty = jpvCreator( plain, egp_SpatialGraph() );
    const struct
    {
        ebs_ObjectRef creator;
        egp_SpatialGraph graph;
    } rows[] = { { empty, graph },
                 { jpvCreator( noDistance ), graph },
                 { jpvCreator( plain ), strangers },
                 { ebs_ObjectRef( vpt_JpvPreCueCreator::record() ), graph },
                 { ebs_ObjectRef( vpt_SclPreCueCreator::record() ), graph },
                 { sclCreator( "0", "0" ), graph },
                 { sclCreator( "20", "0" ), strangers } };
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { preCue( row.creator, picture(), row.graph ); } ),
                     HasSubstr( "invalid reference graph" ) )
            << &row - rows;

    vpt_SclPreCue other;
    EXPECT_THAT(
        raised( [&] { jpvCreator( plain ).object<evc_PreCueCreator>().createPreCue( picture(), graph, 1, other ); } ),
        HasSubstr( "incorrect preCueA (vpt_SclPreCue)" ) );
}
