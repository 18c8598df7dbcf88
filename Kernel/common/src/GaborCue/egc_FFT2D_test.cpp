#include "egc_FFT2D.h"
#include "egc_lib.h"
#include "eim_ComplexImage.h"
#include "eim_FloatImage.h"
#include "eim_testing.h"

using namespace ebs_testing;
using egc_FFT2DTest = Library<egc_initLib>;

TEST_F( egc_FFT2DTest, SpectraHaveTheirFrequenciesInPlace )
{
    const egc_FFT2D fft;
    for( const int32 size : { 8, 32 } )
    {
        eim_ComplexImage wave, spectrum;
        wave.size( size, size );
        for( int32 y = 0; y < size; ++y )
            for( int32 x = 0; x < size; ++x )
            {
                const double angle = 2 * M_PI * ( 3 * x - 2 * y ) / size;
                wave.row( y )[x] = ebs_Complex( float( 5 + std::cos( angle ) ), float( std::sin( angle ) ) );
            }
        fft.forward( wave, spectrum );
        for( int32 y = 0; y < size; ++y )
            for( int32 x = 0; x < size; ++x )
            {
                const int32 horizontal = x - size / 2, vertical = y - size / 2;
                const float expected = horizontal == 0 && vertical == 0 ? 5 : horizontal == 3 && vertical == -2 ? 1 : 0;
                ASSERT_NEAR( spectrum.row( y )[x].re, expected, 1e-5 ) << x << " " << y;
                ASSERT_NEAR( spectrum.row( y )[x].im, 0, 1e-5 );
            }
        fft.inverse( spectrum, spectrum );
        EXPECT_NEAR( spectrum.row( 1 )[2].re, wave.row( 1 )[2].re, 1e-5 );
        EXPECT_NEAR( spectrum.row( 1 )[2].im, wave.row( 1 )[2].im, 1e-5 );
    }
}

TEST_F( egc_FFT2DTest, ImagesComeBackFromTheirSpectra )
{
    const egc_FFT2D fft;
    const eim_ByteImage image = eim_testing::picture( 64, 64 );
    eim_ComplexImage spectrum;
    eim_ByteImage back;
    fft.forward( image, spectrum );
    fft.inverse( spectrum, back );
    EXPECT_TRUE( back == image );
    eim_FloatImage magnitudes;
    fft.forward( image, magnitudes );
    EXPECT_FLOAT_EQ( magnitudes[77], spectrum[77].abs() );

    for( const ets_Int2DVec& size : { ets_Int2DVec( 24, 24 ), { 16, 8 }, { 4, 4 }, { 0, 0 } } )
        EXPECT_THAT( raised( [&] { fft.forward( eim_ByteImage( size.x, size.y ), back ); } ),
                     testing::HasSubstr( "cannot transform" ) );
}

TEST_F( egc_FFT2DTest, PicturesFadeTowardsTheirEdge )
{
    eim_FloatImage image;
    image.size( 16, 16 );
    for( int32 i = 0; i < image.size(); ++i )
        image[i] = i % 2 ? 3 : 1;
    egc_softWindow( image );
    EXPECT_NEAR( image.row( 8 )[8], 1, 0.01 );
    EXPECT_NEAR( image.row( 0 )[0], 2, 0.01 );

    image.size( 16, 1 );
    std::fill_n( image.row( 0 ), 16, 0.0f );
    image[0] = 16;
    egc_softWindow( image );
    EXPECT_NEAR( image[0], 16 * 0.1192 + 0.8808, 0.001 );
}
