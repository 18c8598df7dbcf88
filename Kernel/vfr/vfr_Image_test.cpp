#include "vfr_Image.h"

#include "egc_FFT2D.h"
#include "eim_ByteImage.h"
#include "eim_FloatImage.h"
#include "ets_Float2DAlt.h"

#include <gtest/gtest.h>

TEST( vfr_ImageTest, TurnsIntoACanvasThatHoldsAll )
{
    eim_ByteImage image( 40, 20 ), turned;
    vfr_rotateImage( image, turned, float( M_PI / 2 ) );
    EXPECT_EQ( turned.width(), 20 );
    EXPECT_EQ( turned.height(), 40 );
    vfr_rotateImage( image, turned, 0 );
    EXPECT_EQ( turned.width(), 40 );
}

TEST( vfr_ImageTest, StandardizesAndStamps )
{
    eim_FloatImage image;
    image.size( 16, 16 );
    for( const float value : { 100.3f, 0.0f } )
    {
        std::fill_n( image.row( 0 ), 256, value );
        vfr_standardize( image );
        EXPECT_EQ( image.row( 3 )[5], 0 );
    }
    for( int32 i = 0; i < 256; ++i )
        image.row( 0 )[i] = i % 2 ? 3 : 1;
    vfr_standardize( image );
    EXPECT_FLOAT_EQ( image.row( 0 )[0], -1 );

    eim_ByteImage pixel( 1, 1 );
    pixel.row( 0 )[0] = 0;
    EXPECT_EQ( vfr_imageStamp( pixel, 32000 ), ( 1 << 16 ) + 1 );
}

TEST( vfr_ImageTest, FindsNoFrequenciesInAPlainPatch )
{
    const egc_FFT2D fft;
    eim_ByteImage image( 16, 16 );
    eim_FloatImage spectrum;
    for( int32 grey = 0; grey < 256; ++grey )
    {
        image.fill( uint8( grey ) );
        vfr_patchSpectrum( image, { 8, 8 }, 16, fft, spectrum );
        EXPECT_EQ( std::count( spectrum.begin(), spectrum.end(), 0 ), 256 ) << grey;
    }
}
