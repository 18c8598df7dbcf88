#include "vtp_Texture.h"

#include "eim_ByteImage.h"
#include "eim_RGBByteImage.h"
#include "eim_Sampling.h"
#include "ert_Clones.h"

#include <cstring>

vtp_Texture::vtp_Texture( const eim_Image& imageA, const char* signatureA )
    : widthE( imageA.width() ), heightE( imageA.height() )
{
    if( const auto* const grey = ebs_as<eim_ByteImage>( &imageA ) )
    {
        dataE = grey->data();
        channelsE = 1;
    }
    else if( const auto* const colored = ebs_as<eim_RGBByteImage>( &imageA ) )
    {
        dataE = reinterpret_cast<const uint8*>( colored->data() );
        channelsE = 3;
    }
    else
        ert_raiseError( "%s:\neim_ByteImage or eim_RGBByteImage required", signatureA );
}

// The first of the four pixels around each position, and the weights of the next column and row.
struct Places
{
    int32 firsts[vtp_Texture::most];
    float columnWeights[vtp_Texture::most];
    float rowWeights[vtp_Texture::most];
};

ERT_CLONES static void locate( const ets_Float2DVec& positionA, const ets_Float2DVec& stepA, int32 widthA,
                               int32 heightA, int32 countA, Places& __restrict placesA )
{
    const float beginX = positionA.x, beginY = positionA.y, stepX = stepA.x, stepY = stepA.y;
    const float maxX = float( widthA ) - 0.51f, maxY = float( heightA ) - 0.51f;
    for( int32 i = 0; i < countA; ++i )
    {
        const float x = std::min( maxX, std::max( 0.51f, beginX + float( i ) * stepX ) ) - 0.5f;
        const float y = std::min( maxY, std::max( 0.51f, beginY + float( i ) * stepY ) ) - 0.5f;
        const int32 column = int32( x ), row = int32( y );
        placesA.firsts[i] = row * widthA + column;
        placesA.columnWeights[i] = x - float( column );
        placesA.rowWeights[i] = y - float( row );
    }
}

// Neighbours in two rows, with a byte for each channel.
struct Corners
{
    uint32 upper1[vtp_Texture::most], upper2[vtp_Texture::most];
    uint32 lower1[vtp_Texture::most], lower2[vtp_Texture::most];
};

ERT_CLONES static void blend( const Corners& cornersA, int32 shiftA, const Places& placesA, int32 countA,
                              float* __restrict outA )
{
    const auto channel = [shiftA]( uint32 pixelA ) { return float( int32( pixelA >> shiftA & 255 ) ); };
    for( int32 i = 0; i < countA; ++i )
        outA[i] = eim_blend(
            eim_blend( channel( cornersA.upper1[i] ), channel( cornersA.upper2[i] ), placesA.columnWeights[i] ),
            eim_blend( channel( cornersA.lower1[i] ), channel( cornersA.lower2[i] ), placesA.columnWeights[i] ),
            placesA.rowWeights[i] );
}

static uint32 twoBytes( const uint8* bytesA )
{
    return *reinterpret_cast<const ert_BytePair*>( bytesA );
}
static uint32 fourBytes( const uint8* bytesA ) // the first one is the lowest
{
    uint32 bytes;
    std::memcpy( &bytes, bytesA, sizeof bytes );
    return bytes;
}

void vtp_Texture::sample( const ets_Float2DVec& positionA, const ets_Float2DVec& stepA, int32 countA,
                          Samples& samplesA ) const
{
    if( widthE < 2 || heightE < 2 )
    {
        for( int32 channel = 0; channel < channelsE; ++channel )
            std::fill_n( samplesA[channel], countA, 0.0f );
        return;
    }
    Places places;
    Corners corners;
    locate( positionA, stepA, widthE, heightE, countA, places );
    const int64 stride = int64( widthE ) * channelsE;
    const bool isGrey = channelsE == 1;
    for( int32 i = 0; i < countA; ++i )
    {
        const uint8 *const upper = dataE + int64( places.firsts[i] ) * channelsE, *const lower = upper + stride;
        corners.upper1[i] = isGrey ? twoBytes( upper ) : fourBytes( upper );
        corners.lower1[i] = isGrey ? twoBytes( lower ) : fourBytes( lower );
        corners.upper2[i] = ( isGrey ? corners.upper1[i] : fourBytes( upper + 2 ) ) >> 8;
        corners.lower2[i] = ( isGrey ? corners.lower1[i] : fourBytes( lower + 2 ) ) >> 8;
    }
    for( int32 channel = 0; channel < channelsE; ++channel )
        blend( corners, 8 * channel, places, countA, samplesA[channel] );
}

ets_Float3DVec vtp_rgbVec( const eim_Image& imageA, const ets_Float2DVec& posA )
{
    const vtp_Texture texture( imageA, "uint32 vtp_rgbVec( const eim_Image& imageA, const ets_Float2DVec& posA )" );
    vtp_Texture::Samples samples;
    texture.sample( posA, {}, 1, samples );
    if( texture.channels() == 1 )
        return { samples[0][0], samples[0][0], samples[0][0] };
    return { samples[0][0], samples[1][0], samples[2][0] };
}

float vtp_floatPixel( const eim_Image& imageA, const ets_Float2DVec& posA )
{
    const vtp_Texture texture( imageA, "float vtp_floatPixel( const eim_Image& imageA, const ets_Float2DVec& posA )" );
    vtp_Texture::Samples samples;
    texture.sample( posA, {}, 1, samples );
    return texture.channels() == 1 ? samples[0][0] : ( samples[0][0] + samples[1][0] + samples[2][0] ) * 0.33333f;
}
