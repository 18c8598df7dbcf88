#include "egp_testing.h"
#include "eim_RGBByteImage.h"
#include "eim_testing.h"
#include "vde_ImageTrafo.h"
#include "vde_lib.h"
#include "vde_StdGraphMerger.h"
#include "vde_SurfaceEstimator.h"

using namespace ebs_testing;
using egp_testing::graphOf;
using eim_testing::imageOf;
using testing::ElementsAre;
using testing::HasSubstr;
using vde = Library<vde_initLib>;

TEST_F( vde, ImagesShrinkWithTheirLandmarks )
{
    const struct
    {
        int32 factor;
        ets_IntRect region;
        std::vector<int> pixels;
    } cases[] = { { 1, { 3, 1, 9, 2 }, { 7, 8 } },
                  { 2, {}, { 3, 5 } }, // ( 1 + 2 + 4 + 5 + 2 ) / 4; the fifth column drops out
                  { 3, { 0, 0, 3, 9 }, { 4 } },
                  { 2, { 7, 7, 9, 9 }, {} } };
    const eim_ByteImage image = imageOf<eim_ByteImage>( 5, { 1, 2, 3, 5, 9, 4, 5, 6, 7, 8, 3, 4, 4, 0, 0 } );
    for( const auto& shrink : cases )
    {
        eim_ByteImage small = image;
        egp_SpatialGraph graph = graphOf( { { 0, { 7, 5, 0 } } } );
        vde_DownscaleImageTrafo( shrink.region, shrink.factor ).process( small, graph, small, graph );
        EXPECT_EQ( std::vector<int>( small.begin(), small.end() ), shrink.pixels );
        const float expected = float( 7 - shrink.region.vecMin.x ) / float( shrink.factor );
        EXPECT_FLOAT_EQ( graph.node( 0 ).position.x, expected );
    }
    eim_RGBByteImage colours;
    colours.size( 2, 2 );
    std::fill( colours.begin(), colours.end(), ebs_RGBByte{ 10, 20, 30 } );
    colours[0].b = 34;
    vde_DownscaleImageTrafo( {}, 2 ).process( colours, {}, colours );
    ASSERT_EQ( colours.size(), 1 );
    EXPECT_EQ( colours[0].r, 10 );
    EXPECT_EQ( colours[0].b, 31 );

    EXPECT_THAT( raised( [&] { vde_DownscaleImageTrafo( {}, 2 ).process( image, {}, colours ); } ),
                 HasSubstr( "cannot handle image formats (eim_ByteImage) --> (eim_RGBByteImage)" ) );
    EXPECT_THAT( raised( [&] { vde_DownscaleImageTrafo( {}, 0 ).process( image, {}, colours ); } ),
                 HasSubstr( "factorE (0) must be larger 0" ) );
}

TEST_F( vde, GraphsMergeByTheirBalances )
{
    egp_SpatialGraph first = graphOf( { { 1, { 0, 0, 0 } }, { 2, { 8, 0, 0 } } } );
    const egp_SpatialGraph second = graphOf( { { 3, { 5, 0, 0 } }, { 2, { 16, 4, 0 } } } );
    first.principalMat = ets_Float3DMat::diagonal( 2, 2, 2 );
    vde_StdGraphMerger merger;
    egp_SpatialGraph merged;
    merger.merge( first, second, merged );
    EXPECT_THAT( merged.nodeIdArr(), ElementsAre( 1, 2 ) );
    EXPECT_EQ( merged.node( 1 ).position.x, 12 );
    EXPECT_EQ( merged.principalMat.at[0][0], 2 );

    read( merger, "vde_StdGraphMerger 1.00\nuse unmatched 2 = true\nnode balance = 0.75" );
    EXPECT_TRUE( merger.useUnmatched1 );
    merger.matBalance = 0.5f;
    merger.merge( first, second, first );
    EXPECT_THAT( first.nodeIdArr(), ElementsAre( 1, 2, 3 ) );
    EXPECT_EQ( first.node( 1 ).position.x, 14 );
    EXPECT_EQ( first.principalMat.at[0][0], 1.5f );
}

TEST_F( vde, SurfacesTurnWithTheHead )
{
    vde_StdSurfaceEstimator estimator;
    egp_SpatialGraph head;
    head.principalMat = ets_Float3DMat( 0, -1, 0, 1, 0, 0, 0, 0, 1 );
    EXPECT_THAT( raised( [&] { estimator.process( head ); } ), HasSubstr( "graphE not defined" ) );
    estimator.graph = graphOf( { { 1, { 2, 3, 4 } } } );
    const egp_SpatialGraph surface = estimator.process( eim_ByteImage(), head );
    EXPECT_EQ( surface.node( 0 ).position.x, -3 );
    EXPECT_EQ( surface.node( 0 ).position.y, 2 );
    EXPECT_TRUE( surface.principalMat == head.principalMat );
}
