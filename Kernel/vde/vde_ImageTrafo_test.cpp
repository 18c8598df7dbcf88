/*
 * Shrinks a small grey image by several regions and factors and compares the pixels and the place
 * of one landmark, then does the same for one RGB block. The last checks expect errors for mixed
 * image classes and for a factor of 0.
 */
#include "vde_ImageTrafo.h"

#include "egp_testing.h"
#include "eim_RGBByteImage.h"
#include "eim_testing.h"
#include "vde_lib.h"

using namespace ebs_testing;
using egp_testing::graphOf;
using eim_testing::imageOf;
using testing::HasSubstr;
using vde_ImageTrafoTest = Library<vde_initLib>;

TEST_F( vde_ImageTrafoTest, ImagesShrinkWithTheirLandmarks )
{
    // The regions exclude their right and lower edges and are cut to the image: the first leaves 7
    // and 8 of the middle row. In the fourth the nine values sum to 32, and 32 / 9 = 3.56 rounds
    // to 4. The last lies outside and leaves no pixels.
    const struct
    {
        int32 factor;
        ets_IntRect region;
        std::vector<int> pixels;
    } cases[] = { { 1, { 3, 1, 9, 2 }, { 7, 8 } },
                  { 2, {}, { 3, 5 } }, // ( 1 + 2 + 4 + 5 + 2 ) / 4; the fifth column drops out
                  { 2, { 0, 9, 3, 2 }, { 3, 5 } },
                  { 3, { 0, 0, 3, 9 }, { 4 } },
                  { 2, { 7, 7, 9, 9 }, {} } };
    const eim_ByteImage image = imageOf<eim_ByteImage>( 5, { 1, 2, 3, 5, 9, 4, 5, 6, 7, 8, 3, 4, 4, 0, 0 } );
    for( const auto& shrink : cases )
    {
        eim_ByteImage small = image;
        egp_SpatialGraph graph = graphOf( { { 0, { 7, 5, 0 } } } );
        // Input and output are the same objects, so reading after writing would show.
        vde_DownscaleImageTrafo( shrink.region, shrink.factor ).process( small, graph, small, graph );
        EXPECT_EQ( std::vector<int>( small.begin(), small.end() ), shrink.pixels );
        const float expected = float( 7 - shrink.region.vecMin.x ) / float( shrink.factor );
        EXPECT_FLOAT_EQ( graph.node( 0 ).position.x, expected );
    }
    eim_RGBByteImage colours;
    colours.size( 2, 2 );
    std::fill( colours.begin(), colours.end(), ebs_RGBByte{ 10, 20, 30 } );
    // Blue sums to 34 + 3 * 30 = 124, and ( 124 + 2 ) >> 2 = 31.
    colours[0].b = 34;
    vde_DownscaleImageTrafo( {}, 2 ).process( colours, {}, colours );
    ASSERT_EQ( colours.size(), 1 );
    EXPECT_EQ( colours[0].r, 10 );
    EXPECT_EQ( colours[0].b, 31 );

    EXPECT_THAT( raised( [&] { vde_DownscaleImageTrafo( {}, 2 ).process( image, {}, colours ); } ),
                 HasSubstr( "cannot handle image formats (eim_ByteImage) --> (eim_RGBByteImage)" ) );
    // The classes do not match here either, so this also shows that the factor is checked first.
    EXPECT_THAT( raised( [&] { vde_DownscaleImageTrafo( {}, 0 ).process( image, {}, colours ); } ),
                 HasSubstr( "factorE (0) must be larger 0" ) );
}
