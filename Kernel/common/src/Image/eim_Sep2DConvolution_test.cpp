/*
 * Runs small kernels over a constant image of 4 x 3 pixels, where each result can be summed by
 * hand, and checks that other image types are refused.
 */
#include "eim_Sep2DConvolution.h"

#include "eim_lib.h"
#include "eim_testing.h"

using namespace eim_testing;
using ebs_testing::raised;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

using eim_Sep2DConvolutionTest = ebs_testing::Library<eim_init>;

TEST_F( eim_Sep2DConvolutionTest, ConvolveRowsAndColumns )
{
    const auto convolved = []( const char* xKernel, const char* yKernel, const eim_FloatImage& image )
    {
        eim_Sep2DConvolution convolution;
        // The kernels are private and have no setter, so they are read from text.
        ebs_testing::read( convolution, std::string( "eim_Sep2DConvolution 1.00 x kernel = ets_FloatVec size = " ) +
                                            xKernel + " y kernel = ets_FloatVec size = " + yKernel );
        return convolution.process( image );
    };
    const auto image = imageOf<eim_FloatImage>( 4, { 4, 4, 4, 4, 4, 4, 4, 4, 4, 4, 4, 4 } );
    EXPECT_TRUE( convolved( "1 ( 1 )", "1 ( 1 )", image ) == static_cast<const ebs_Object&>( image ) );
    // At the borders one weight of 0.25 falls outside: 4 * 0.75 = 3.
    EXPECT_THAT( convolved( "3 ( 0.25, 0.5, 0.25 )", "1 ( 1 )", image ).object<eim_FloatImage>(),
                 ElementsAre( 3, 4, 4, 3, 3, 4, 4, 3, 3, 4, 4, 3 ) );
    // The first row sees only the -1 below it, the last only the 1 above it, which shows that the
    // kernel isn't mirrored.
    EXPECT_THAT( convolved( "1 ( 1 )", "3 ( 1, 0, -1 )", image ).object<eim_FloatImage>(),
                 ElementsAre( -4, -4, -4, -4, 0, 0, 0, 0, 4, 4, 4, 4 ) );
    EXPECT_THAT( convolved( "5 ( 1, 1, 1, 1, 1 )", "1 ( 1 )", image ).object<eim_FloatImage>(), Each( 0 ) );
    // An empty kernel adds nothing, so the cleared output remains.
    EXPECT_THAT( convolved( "2 ( 1, 1 )", "0 ( )", image ).object<eim_FloatImage>(), Each( 0 ) );

    eim_ByteImage bytes;
    EXPECT_THAT( raised( [&] { eim_Sep2DConvolution().process( bytes, bytes ); } ),
                 HasSubstr( "inImageA (eim_ByteImage) must be eim_FloatImage" ) );
}
