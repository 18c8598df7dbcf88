/*
 * Checks the kernels by themselves and then the jets made with them: against a direct sum over the
 * full picture, between pixels, with slots, and with pictures that lack something. The pyramids
 * hold the picture and three halved copies, which matches the 3 given to init() as the greatest
 * number of halvings. A jet that is compared with later ones is copied first, because the next
 * call replaces it.
 */
#include "egc_SpcTrafo.h"

#include "egc_lib.h"
#include "egc_testing.h"
#include "eim_PyramidalImage.h"

using namespace ebs_testing;
using egc_SpcTrafoTest = Library<egc_initLib>;

static eim_PyramidalImage pyramid( const eim_Image& imageA )
{
    eim_PyramidalImage levels;
    levels = imageA;
    levels.setLevels( 4 );
    return levels;
}

TEST_F( egc_SpcTrafoTest, KernelsFitTheirCopyOfThePicture )
{
    // In the fourth case, 0.2 may be doubled only once. The variance is then 39.48 / 0.16 = 246.7,
    // the reach 2 * 0.77 * sqrt( 493.5 ) = 34.2, and the side 34 + 1 = 35. The next three cases
    // are limited by the width instead: 16, 18 and 3 pixels leave copies of 8, 9 and 0. The last
    // two have no waves and end with the one row of zeros.
    const struct
    {
        ets_Float2DVec k;
        float sigma;
        int32 width, maxShrink;
        int32 shrinkCount, side;
    } cases[] = {
        { { float( M_PI / 2 ), 0 }, 6.2832f, 128, 3, 0, 9 },
        { { float( M_PI / 4 ), 0 }, 6.2832f, 128, 3, 1, 9 },
        { { 0, 0.2f }, 6.2832f, 128, 3, 2, 19 },
        { { 0, 0.2f }, 6.2832f, 128, 1, 1, 35 },
        { { 0, 0.2f }, 6.2832f, 16, 1, 1, 7 },
        { { 0, 0.2f }, 6.2832f, 18, 1, 1, 9 },
        { { 0, 0.2f }, 6.2832f, 3, 3, 2, 1 },
        { { 0, 0 }, 6.2832f, 128, 3, 3, 1 },
        { { 1, 0 }, 0, 128, 3, 0, 1 },
    };
    for( const auto& c : cases )
    {
        egc_SpcKernel kernel;
        kernel.init( c.k, c.sigma, 2, c.width, c.maxShrink );
        EXPECT_EQ( kernel.shrinkCount(), c.shrinkCount ) << c.k.y << " " << c.width;
        EXPECT_EQ( kernel.side(), c.side ) << c.k.y << " " << c.width;
        EXPECT_EQ( kernel.real().width() % 8, 0 );
        EXPECT_EQ( kernel.real().size(), kernel.imaginary().size() );
        EXPECT_EQ( kernel.scale() > 0, c.side > 1 );
        // Left of the centre x is 1, so the sine is not negative for these vectors. A tap beyond
        // the 16-bit range would wrap and show up as a negative number.
        EXPECT_GE( kernel.imaginary().row( c.side / 2 )[std::max( c.side / 2 - 1, 0 )], 0 ) << "a tap overflows";
    }
}

// The response of a wavelet, computed from the picture as it is.
static ebs_Complex plainResponse( const eim_ByteImage& imageA, const ets_Float2DVec& kA, int32 xA, int32 yA )
{
    // This is the variance for a sigma of 2 pi, so the bank under test must use the same.
    const double variance = 4 * M_PI * M_PI / kA.sqrNorm();
    const int32 reach = int32( 3 * std::sqrt( variance ) ), size = imageA.width();
    double real = 0, imaginary = 0;
    for( int32 y = -reach; y <= reach; ++y )
        for( int32 x = -reach; x <= reach; ++x )
        {
            // Taking off 128 stands in for the kernel's removal of its mean. Adding the size once
            // keeps the index from going negative only while the reach is not much larger than the
            // picture.
            const double pixel = imageA.row( ( yA + y + size ) % size )[( xA + x + size ) % size] - 128.0;
            const double envelope = std::exp( -( x * x + y * y ) / ( 2 * variance ) ) / variance;
            real += pixel * envelope * std::cos( -kA.x * x + kA.y * y );
            imaginary += pixel * envelope * std::sin( -kA.x * x + kA.y * y );
        }
    return { float( real ), float( imaginary ) };
}

TEST_F( egc_SpcTrafoTest, JetsTellTheWavesAroundAPoint )
{
    const eim_ByteImage picture = egc_testing::waves( 64 );
    const eim_PyramidalImage levels = pyramid( picture );
    const egc_GaborParam gaborParam = egc_testing::bank( 3, 8, egc_testing::wholeWavelets );
    egc_SpcTrafo trafo;
    trafo.init( gaborParam, 64, 3 );
    // The second point lies at a corner, so its windows continue on the opposite sides.
    for( const ets_Int2DVec& point : { ets_Int2DVec( 30, 21 ), { 1, 62 } } )
    {
        const egc_APhCue& cue = trafo.jet( point.x, point.y, levels, 0, 24 );
        for( int32 i = 0; i < 24; ++i )
        {
            const ebs_Complex expected = plainResponse( picture, gaborParam.kArr()[i], point.x, point.y );
            const ebs_Complex found( cue.jet[i] );
            // The distance between the complex numbers covers magnitude and phase together. It
            // cannot be 0, since the jet comes from halved copies and rounded taps.
            EXPECT_LT( std::hypot( found.re - expected.re, found.im - expected.im ), 3 ) << i;
        }
    }
}

TEST_F( egc_SpcTrafoTest, JetsFollowThePointBetweenPixels )
{
    const eim_PyramidalImage levels = pyramid( egc_testing::waves( 64 ) );
    egc_SpcTrafo trafo;
    trafo.init( egc_testing::bank( 5, 8, egc_testing::wholeWavelets ), 64, 3 );
    const egc_APhCue cue = trafo.jetAt( 30, 20, levels );
    EXPECT_NEAR( cue.sim( cue ), 1, 1e-5 );
    // One width to the right and two heights up lead back to the same pixel.
    EXPECT_NEAR( trafo.jetAt( 30 + 64, 20 - 128, levels ).sim( cue ), 1, 1e-5 );

    ets_Float2DVec vec;
    for( const ets_Float2DVec& shift : { ets_Float2DVec( 0.5f, 0 ), { 0, -0.25f }, { 1, 0 }, { -0.75f, 1.5f } } )
    {
        // The second jet is taken at the point minus the shift, so the displacement found must be
        // the shift itself.
        EXPECT_GT( cue.disp( trafo.jetAt( 30 - shift.x, 20 - shift.y, levels ), vec ), 0.95 );
        EXPECT_NEAR( vec.x, shift.x, 0.15 );
        EXPECT_NEAR( vec.y, shift.y, 0.15 );
    }

    const egc_APhCue part = trafo.jetAt( 30, 20, levels, 8, 16 );
    EXPECT_NEAR( part.magnitudeSim( cue, 8, 16 ), 1, 1e-5 );
    EXPECT_GT( part.sim( part ), 2 ); // not normalised
    // Elements 8 to 23 were asked for, so their neighbours on both sides must still be 0.
    EXPECT_EQ( part.jet[7].magnitude + part.jet[24].magnitude, 0 );
}

TEST_F( egc_SpcTrafoTest, SlotsKeepResponsesWhileThePointStays )
{
    eim_ByteImage nothing( 64, 64 );
    nothing.fill( 0 );
    const eim_PyramidalImage levels = pyramid( egc_testing::waves( 64 ) ), black = pyramid( nothing );
    egc_SpcTrafo trafo;
    trafo.init( egc_testing::bank(), 64, 3 );
    const egc_APhCue cue = trafo.jetAt( 30, 20, levels, 2 );
    // The black picture would give only zeros, so an equal jet proves that the responses came from
    // the slot.
    EXPECT_EQ( written( trafo.jetAt( 30, 20, black, 2 ) ), written( cue ) );
    EXPECT_EQ( trafo.jetAt( 30, 20, black, 1 ).sim( cue ), 0 );
    // Ten pixels change the corner in every copy: even after three halvings 30 becomes 3 and 40
    // becomes 5. All responses are therefore computed anew.
    EXPECT_EQ( trafo.jetAt( 40, 20, black, 2 ).sim( cue ), 0 );
    trafo.init( egc_testing::bank(), 64, 3 );
    EXPECT_EQ( trafo.jetAt( 30, 20, black, 2 ).sim( cue ), 0 );
}

TEST_F( egc_SpcTrafoTest, PicturesMustHaveWhatKernelsNeed )
{
    egc_SpcTrafo trafo;
    trafo.init( egc_testing::bank(), 64, 3 );
    eim_PyramidalImage levels = pyramid( egc_testing::waves( 64 ) );
    levels.setLevels( 1 );
    EXPECT_THAT( raised( [&] { trafo.jetAt( 1, 1, levels ); } ), testing::HasSubstr( "halved 1 times" ) );
    EXPECT_THAT( raised( [&] { trafo.jetAt( 1, 1, eim_PyramidalImage() ); } ), testing::HasSubstr( "empty picture" ) );
    // The kernels were built for a width of 64 and go round this picture several times. The jet
    // keeps its full size even if some copies have no pixels.
    EXPECT_EQ( trafo.jetAt( 1, 1, pyramid( eim_ByteImage( 2, 2 ) ) ).jet.size(), 40 );
    EXPECT_EQ( raised( [&] { written( trafo ); } ), "ert_NotImplementedError esm_OutStream& egc_SpcTrafo::write( "
                                                    "esm_OutStream& ) const: function is not available" );
}
