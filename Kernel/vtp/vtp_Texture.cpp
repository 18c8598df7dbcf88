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

// The first of the two pixels around each position, and the weight of the second.
ERT_CLONES static void locate( float positionA, float stepA, int32 sizeA, int32 countA, int32* firstsA,
                               float* __restrict weightsA )
{
    const float max = float( sizeA ) - 0.51f;
    for( int32 i = 0; i < countA; ++i )
    {
        const float position = std::min( max, std::max( 0.51f, positionA + float( i ) * stepA ) ) - 0.5f;
        firstsA[i] = int32( position );
        weightsA[i] = position - float( firstsA[i] );
    }
}

// Neighbours in two rows, with a byte for each channel.
struct Corners
{
    uint32 upper1[vtp_Texture::most], upper2[vtp_Texture::most];
    uint32 lower1[vtp_Texture::most], lower2[vtp_Texture::most];
};

ERT_CLONES static void blend( const Corners& cornersA, int32 shiftA, const float* columnWeightsA,
                              const float* rowWeightsA, int32 countA, float* __restrict outA )
{
    const auto channel = [shiftA]( uint32 pixelA ) { return float( int32( pixelA >> shiftA & 255 ) ); };
    for( int32 i = 0; i < countA; ++i )
        outA[i] =
            eim_blend( eim_blend( channel( cornersA.upper1[i] ), channel( cornersA.upper2[i] ), columnWeightsA[i] ),
                       eim_blend( channel( cornersA.lower1[i] ), channel( cornersA.lower2[i] ), columnWeightsA[i] ),
                       rowWeightsA[i] );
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
    int32 columns[most], rows[most];
    float columnWeights[most], rowWeights[most];
    Corners corners;
    locate( positionA.x, stepA.x, widthE, countA, columns, columnWeights );
    locate( positionA.y, stepA.y, heightE, countA, rows, rowWeights );
    const int64 stride = int64( widthE ) * channelsE;
    for( int32 i = 0; i < countA; ++i )
    {
        const uint8 *const upper = dataE + rows[i] * stride + columns[i] * channelsE, *const lower = upper + stride;
        const bool isGrey = channelsE == 1;
        corners.upper1[i] = isGrey ? upper[0] : fourBytes( upper );
        corners.upper2[i] = isGrey ? upper[1] : fourBytes( upper + 2 ) >> 8;
        corners.lower1[i] = isGrey ? lower[0] : fourBytes( lower );
        corners.lower2[i] = isGrey ? lower[1] : fourBytes( lower + 2 ) >> 8;
    }
    for( int32 channel = 0; channel < channelsE; ++channel )
        blend( corners, 8 * channel, columnWeights, rowWeights, countA, samplesA[channel] );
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
