/*
 * Checks RGB images against the conversion to luminance and chrominance, the clipping of sums, and
 * resampling. Several cases build colours from a grey picture, so that the grey image serves as
 * the expected result. The resampling cases also pin down how coloured images round when they are
 * stretched, which differs from grey ones.
 */
#include "eim_RGBByteImage.h"

#include "eim_ColorModel.h"
#include "eim_lib.h"
#include "eim_SegmLCByteImage.h"
#include "eim_testing.h"

using namespace eim_testing;
using ebs_testing::raised;
using testing::ElementsAre;
using testing::HasSubstr;

using eim_RGBByteImageTest = ebs_testing::Library<eim_init>;

static std::vector<int32> channels( const ebs_RGBByte& pixelA )
{
    return { pixelA.r, pixelA.g, pixelA.b };
}

TEST_F( eim_RGBByteImageTest, ConvertBetweenColorsAndLuminance )
{
    EXPECT_THAT( channels( eim_yuvToRGB( 0, { 128, 128 } ) ), ElementsAre( 0, 0, 0 ) );
    EXPECT_THAT( channels( eim_yuvToRGB( 255, { 255, 255 } ) ), ElementsAre( 255, 131, 255 ) );
    for( int32 gray = 0; gray < 256; ++gray )
    {
        const ebs_UVByte uv = eim_rgbToUV( { uint8( gray ), uint8( gray ), uint8( gray ) } );
        // One number checks two values: v stays below 1000, so the sum is 128128 if and only if
        // both are 128, which stands for no colour.
        EXPECT_EQ( uv.u * 1000 + uv.v, 128128 ) << gray;
    }
    for( const ebs_RGBByte& color : { ebs_RGBByte{ 200, 100, 50 }, { 10, 90, 130 }, { 250, 240, 230 } } )
    {
        const ebs_RGBByte back = eim_yuvToRGB( color.gray(), eim_rgbToUV( color ) );
        EXPECT_NEAR( back.r, color.r, 2 );
        EXPECT_NEAR( back.g, color.g, 2 );
        EXPECT_NEAR( back.b, color.b, 2 );
    }

    const eim_ByteImage gray = picture( 9, 7 );
    const eim_RGBByteImage colors( gray );
    EXPECT_TRUE( eim_ByteImage( colors ) == gray );
    EXPECT_TRUE( eim_RGBByteImage( eim_SegmLCByteImage( colors ) ) == colors );
    EXPECT_TRUE( eim_ByteImage( eim_SegmLCByteImage( gray ) ) == gray );
}

TEST_F( eim_RGBByteImageTest, KeepSumsOfColorsInRange )
{
    auto image = imageOf<eim_RGBByteImage>( 1, { { 200, 100, 0 } } );
    const auto hundred = imageOf<eim_RGBByteImage>( 1, { { 100, 100, 100 } } );
    image += hundred;
    EXPECT_THAT( channels( image[0] ), ElementsAre( 255, 200, 100 ) );
    // What clipping took from red is gone: the result is 255 - 5 = 250, not 300 - 5 clipped. Green
    // would be -1 and is held at 0.
    image -= imageOf<eim_RGBByteImage>( 1, { { 5, 201, 100 } } );
    EXPECT_THAT( channels( image[0] ), ElementsAre( 250, 0, 0 ) );
    EXPECT_THAT( raised( [&] { image += picture( 1, 1 ); } ), HasSubstr( "attempt to add an unhandled type" ) );
    EXPECT_THAT( raised( [&] { image *= hundred; } ), HasSubstr( "not implemented for 'eim_RGBByteImage'" ) );
}

TEST_F( eim_RGBByteImageTest, RescaleAndWarpEachChannel )
{
    const eim_RGBByteImage source( picture( 13, 5 ) );
    eim_RGBByteImage image;
    // 13 columns halve to 6 and then to 3, the odd one dropped, so the part covered ends at 12. No
    // stretching follows, which is why colour and grey can be compared exactly below.
    EXPECT_EQ( image.rescale( source, 3, 5 ).vecMax.x, 12 );
    eim_ByteImage gray;
    gray.rescale( picture( 13, 5 ), 3, 5 );
    EXPECT_TRUE( eim_ByteImage( image ) == gray );
    // The identity puts every position on a whole pixel, where the neighbour has no weight.
    image.warp( source, ets_Float2DAlt( {}, { 1, 0, 0, 1 } ), 13, 5 );
    EXPECT_TRUE( image == source );

    eim_RGBByteImage white( imageOf<eim_ByteImage>( 2, { 255, 255 } ) );
    // Source and target are the same image, so eim_rescale() must copy the section before it
    // resizes the target.
    white.rescale( white, 4, 1 );
    EXPECT_THAT( channels( white[1] ), ElementsAre( 254, 254, 254 ) ); // both products lost their fraction

    eim_RGBByteImage ramp( imageOf<eim_ByteImage>( 7, { 0, 12, 24, 36, 48, 60, 72 } ) );
    // Nothing is halved, since 7 / 2 is below 4. The step is 7 / 4 = 1.75, and the last pixel
    // becomes 60 * 0.75 + 72 * 0.25 = 63.
    ramp.rescale( ramp, 4, 1 );
    EXPECT_THAT( channels( ramp[3] ), ElementsAre( 63, 63, 63 ) ); // exactly at 5 1/4
}
