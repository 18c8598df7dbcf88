/*
 * Checks where kernels cut their sections from the spectrum and what a transform refuses. The
 * first test compares section, offset and peak of kernels for width 64 with worked cases; the
 * second sends a picture of 128 to a transform made for 64 and tries to write that transform.
 */
#include "egc_FrqTrafo.h"

#include "egc_lib.h"
#include "egc_testing.h"

using namespace ebs_testing;
using egc_FrqTrafoTest = Library<egc_initLib>;

TEST_F( egc_FrqTrafoTest, SectionsStayWithinTheSpectrum )
{
    // A step is 2 pi / 64, about 0.098, so k = (1, 0.5) lies 10 steps right of the centre at 32,
    // 32 and 5 above it. Its section of 8 begins at 32 + 10 - 4 = 38 and 32 - 5 - 4 = 23. k = (3,
    // 0) lies 31 steps out, where a section of 16 about it would pass the edge, so the section
    // ends at 64 and its centre is 24 steps out.
    const struct
    {
        ets_Float2DVec k;
        float precision;
        int32 x, y, width;      // of the section
        int32 xOffset, yOffset; // in steps of the spectrum
    } cases[] = { { { 1, 0.5f }, 1, 38, 23, 8, 10, 5 },
                  { { 3, 0 }, 2, 48, 24, 16, 24, 0 },
                  { { 0, 3 }, 2, 24, 0, 16, 0, 24 },
                  { { 3, 0 }, 9, 0, 0, 64, 0, 0 } };
    const float step = float( 2 * M_PI / 64 );
    for( const auto& c : cases )
    {
        egc_FrqKernel kernel;
        kernel.init( c.k, float( 2 * M_PI ), c.precision, 64 );
        EXPECT_EQ( kernel.section().vecMin.x, c.x );
        EXPECT_EQ( kernel.section().vecMin.y, c.y );
        EXPECT_EQ( kernel.section().width(), c.width );
        EXPECT_EQ( 1 << kernel.widthExp(), c.width );
        EXPECT_FLOAT_EQ( kernel.kOffset().x, float( c.xOffset ) * step );
        EXPECT_FLOAT_EQ( kernel.kOffset().y, float( c.yOffset ) * step );

        // The place of the peak within the section: 4, 4 in the first case, but 15, 8 in the
        // second, which is the last column.
        const int32 x = 32 + int32( std::lrint( c.k.x / step ) ) - c.x,
                    y = 32 - int32( std::lrint( c.k.y / step ) ) - c.y;
        EXPECT_NEAR( kernel.kernel().row( y )[x], 2 * M_PI, 0.1 );
    }
    egc_FrqKernel kernel;
    kernel.init( { 3, 0 }, float( 2 * M_PI ), 9, 64 );
    EXPECT_EQ( kernel.kernel().row( 32 )[32], 0 ); // constant pictures have no response
    kernel.init( { 0, 0 }, float( 2 * M_PI ), 2, 64 );
    EXPECT_EQ( kernel.kernel().max(), 0 );
}

TEST_F( egc_FrqTrafoTest, SpectraFitTheirTransform )
{
    egc_FrqTrafo trafo;
    trafo.init( egc_testing::bank(), 64 );
    eim_ComplexImage spectrum;
    EXPECT_EQ( raised( [&] { trafo.createFrqImage( egc_testing::waves( 128 ), spectrum ); } ),
               "ert_Error void egc_FrqTrafo::createFrqImage( const eim_Image& inImageA, eim_ComplexImage& frqImageA ) "
               "const: inImageA.width() 128 differs from initilaized width 64" );
    EXPECT_EQ( raised( [&] { written( trafo ); } ), "ert_NotImplementedError esm_OutStream& egc_FrqTrafo::write( "
                                                    "esm_OutStream& outA ) const: function is not available" );
}
