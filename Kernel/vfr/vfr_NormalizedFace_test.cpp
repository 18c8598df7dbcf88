#include "vfr_NormalizedFace.h"

#include "vfr_faceTesting.h"

using namespace ebs_testing;
using namespace vfr_testing;
using testing::HasSubstr;

using vfr_NormalizedFaceTest = Library<vfr_initLib>;

static Values places( const egp_SpatialGraph& graphA )
{
    Values values;
    for( const ets_Float2DVec& point : graphA.cluster2D() )
        values.insert( values.end(), { point.x, point.y } );
    return values;
}

// Shows where each pixel comes from.
static eim_ByteImage ramp( int32 widthA, int32 heightA, float xSlopeA, float ySlopeA, float offsetA )
{
    const auto grey = [=]( int32 xA, int32 yA ) { return xSlopeA * float( xA ) + ySlopeA * float( yA ) + offsetA; };
    return eim_testing::picture( widthA, heightA, grey );
}

TEST_F( vfr_NormalizedFaceTest, ReferenceGraphsGetTheirSizeAndPlace )
{
    egp_SpatialGraph graph = faceAt( 10, 20, 50 );
    vfr_scaleToEyes( graph, 100, "" );
    EXPECT_THAT( places( graph ), isNear( places( faceAt( 10, 20, 100 ) ) ) );
    vfr_centerGraph( graph, 127, 64 );
    EXPECT_THAT( places( graph ), isNear( places( faceAt( 63, 32, 100 ) ) ) );

    egp_SpatialGraph oneEyed = graph, cross = graph;
    oneEyed.node( 1 ).id = 3;
    cross.node( 1 ).position = cross.node( 0 ).position;
    for( egp_SpatialGraph* const bad : { &oneEyed, &cross } )
        EXPECT_THAT( raised( [&] { vfr_scaleToEyes( *bad, 100, "here" ); } ),
                     HasSubstr( "here:\nreference graph has no eye nodes" ) );
}

TEST_F( vfr_NormalizedFaceTest, GroupBitsSelectNodes )
{
    const std::pair<int32, uint32> rows[] = { { -1, 0xFFFFFFFF }, { 0, 1 }, { 31, 0x80000000 }, { 32, 0 }, { -2, 0 } };
    for( const auto& [bit, mask] : rows )
        EXPECT_EQ( vfr_groupMask( bit ), mask ) << bit;
}

// The face is twice as large as the model, and its mouth is open.
TEST_F( vfr_NormalizedFaceTest, FacesAreWarpedOrKeepTheirShape )
{
    const eim_ByteImage image = ramp( 60, 60, 1, 3, 0 );
    egp_SpatialGraph face = faceAt( 30, 30, 16 );
    face.node( 2 ).position.y += 6;
    const egp_SpatialGraph model = faceAt( 16, 16, 8 );

    egp_SpatialGraph refGraph = model;
    eim_ByteImage result;
    vfr_normalizeFace( image, face, true, 32, 30, refGraph, result );
    EXPECT_EQ( result.width(), 32 );
    EXPECT_EQ( result.height(), 30 );
    EXPECT_EQ( places( refGraph ), places( model ) );
    EXPECT_NEAR( result.row( 12 )[12], 22 + 3 * 22, 1 ); // an eye
    EXPECT_NEAR( result.row( 24 )[16], 30 + 3 * 52, 1 ); // the mouth

    vfr_normalizeFace( image, face, false, 32, 32, refGraph, result );
    for( int32 i = 0; i < 3; ++i )
    {
        const ets_Float3DVec& place = refGraph.node( i ).position;
        const ets_Float3DVec& source = face.node( i ).position;
        EXPECT_NEAR( result.row( ebs_round( place.y ) )[ebs_round( place.x )], source.x + 3 * source.y, 5 ) << i;
    }
    const auto ratio = [&]( const egp_SpatialGraph& graphA )
    {
        return ( graphA.node( 2 ).position.y - graphA.node( 0 ).position.y ) /
               ( graphA.node( 1 ).position.x - graphA.node( 0 ).position.x );
    };
    EXPECT_NEAR( ratio( refGraph ), ratio( face ), 1e-4 );

    EXPECT_THAT( raised( [&] { vfr_normalizeFace( image, face, true, 32, int64( 1 ) << 32, refGraph, result ); } ),
                 HasSubstr( "height (4294967296) > 32768" ) );
}

TEST_F( vfr_NormalizedFaceTest, LightAndBackgroundAreEvened )
{
    eim_ByteImage image = ramp( 64, 64, 1, 0, 100 );
    const egp_SpatialGraph graph = faceAt( 32, 32, 20 );
    vfr_equalizeFace( image, graph );
    EXPECT_LT( image.row( 32 )[23], 30 );
    EXPECT_GT( image.row( 32 )[41], 225 );

    eim_ByteImage face = image;
    vfr_toneDownBackground( face, graph );
    EXPECT_EQ( face.row( 30 )[32], image.row( 30 )[32] );
    EXPECT_NEAR( face.row( 0 )[0], face.row( 0 )[63], 5 );
}
