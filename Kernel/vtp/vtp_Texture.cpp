#include "vtp_Texture.h"

#include "eim_ByteImage.h"
#include "eim_Clones.h"
#include "eim_RGBByteImage.h"
#include "eim_Sampling.h"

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
EIM_CLONES static void locate( float positionA, float stepA, int32 sizeA, int32 countA, int32* firstsA,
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

// Each pair holds a pixel and, in its upper half, the next one.
EIM_CLONES static void blend( const uint16* upperA, const uint16* lowerA, const float* columnWeightsA,
                              const float* rowWeightsA, int32 countA, float* outA )
{
    for( int32 i = 0; i < countA; ++i )
    {
        const float upper = eim_blend( float( upperA[i] & 255 ), float( upperA[i] >> 8 ), columnWeightsA[i] );
        const float lower = eim_blend( float( lowerA[i] & 255 ), float( lowerA[i] >> 8 ), columnWeightsA[i] );
        outA[i] = eim_blend( upper, lower, rowWeightsA[i] );
    }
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
    uint16 upper[3][most], lower[3][most];
    locate( positionA.x, stepA.x, widthE, countA, columns, columnWeights );
    locate( positionA.y, stepA.y, heightE, countA, rows, rowWeights );
    const int64 stride = int64( widthE ) * channelsE;
    for( int32 i = 0; i < countA; ++i )
    {
        const uint8* const pixel = dataE + rows[i] * stride + columns[i] * channelsE;
        if( channelsE == 1 )
        {
            upper[0][i] = *reinterpret_cast<const eim_BytePair*>( pixel );
            lower[0][i] = *reinterpret_cast<const eim_BytePair*>( pixel + stride );
            continue;
        }
        for( int32 channel = 0; channel < 3; ++channel )
        {
            upper[channel][i] = uint16( pixel[channel] | pixel[channel + 3] << 8 );
            lower[channel][i] = uint16( pixel[stride + channel] | pixel[stride + channel + 3] << 8 );
        }
    }
    for( int32 channel = 0; channel < channelsE; ++channel )
        blend( upper[channel], lower[channel], columnWeights, rowWeights, countA, samplesA[channel] );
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
