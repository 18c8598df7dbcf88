#include "egc_FFT2D.h"

#include "eim_ByteImage.h"
#include "eim_ComplexImage.h"
#include "eim_FloatImage.h"
#include "ert_Clones.h"
#include "ets_FloatVec.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>

static const char* const signature =
    "void egc_FFT2D::imageTrafo( const eim_Image& inImageA, eim_Image& outImageA, bool reverseA ) const";

void egc_FFT2D::init( int32 sizeA ) const
{
    Plan& plan = *planE;
    if( plan.size == sizeA )
        return;
    plan.twiddles.resize( sizeA / 2 );
    for( int32 i = 0; i < sizeA / 2; ++i )
    {
        const double angle = 2 * M_PI * i / sizeA;
        plan.twiddles[i] = ebs_Complex( float( std::cos( angle ) ), float( std::sin( angle ) ) );
    }
    plan.reversed.assign( sizeA, 0 );
    for( int32 i = 1; i < sizeA; ++i )
        plan.reversed[i] = plan.reversed[i / 2] / 2 + ( i % 2 ? sizeA / 2 : 0 );
    plan.rows.resize( size_t( sizeA ) * sizeA );
    plan.size = sizeA;
}

// One step for all columns: a row of first values and the row of those that belong to them.
ERT_CLONES static void combine( ebs_Complex* __restrict firstA, ebs_Complex* __restrict secondA, int32 countA,
                                float cosineA, float sineA )
{
    for( int32 i = 0; i < countA; ++i )
    {
        const ebs_Complex first = firstA[i], second = secondA[i];
        const float re = second.re * cosineA - second.im * sineA, im = second.re * sineA + second.im * cosineA;
        firstA[i].re = first.re + re;
        firstA[i].im = first.im + im;
        secondA[i].re = first.re - re;
        secondA[i].im = first.im - im;
    }
}

// Each column becomes a row, from shiftA on and around. Goes by blocks, which stay in the cache.
static void transpose( const ebs_Complex* rowsA, ebs_Complex* imageA, int32 sizeA, int32 shiftA )
{
    constexpr int32 block = 8;
    for( int32 y = 0; y < sizeA; y += block )
        for( int32 x = 0; x < sizeA; x += block )
            for( int32 i = x; i < x + block; ++i )
                for( int32 k = y; k < y + block; ++k )
                    imageA[i * sizeA + ( ( k + shiftA ) & ( sizeA - 1 ) )] = rowsA[k * sizeA + i];
}

// Transforms the columns and makes them rows. Done twice, the rows are rows again.
void egc_FFT2D::transformColumns( ebs_Complex* imageA, bool reverseA ) const
{
    auto& [size, twiddles, reversed, rows] = *planE;
    const int32 half = size / 2; // where spectra begin
    for( int32 y = 0; y < size; ++y )
        std::copy_n( imageA + ( reverseA ? y ^ half : y ) * size, size, &rows[reversed[y] * size] );
    for( int32 span = 1; span < size; span *= 2 )
        for( int32 y = 0; y < size; y += 2 * span )
            for( int32 i = 0; i < span; ++i )
            {
                const ebs_Complex& twiddle = twiddles[i * ( half / span )];
                combine( &rows[( y + i ) * size], &rows[( y + i + span ) * size], size, twiddle.re,
                         reverseA ? twiddle.im : -twiddle.im );
            }
    transpose( rows.data(), imageA, size, reverseA ? 0 : half );
}

static bool isHandled( const eim_Image& imageA )
{
    return imageA.type() == eim_BYTE_IMAGE || imageA.type() == eim_FLOAT_IMAGE || imageA.type() == eim_COMPLEX_IMAGE ||
           imageA.type() == eim_ABS_PHASE_IMAGE;
}

void egc_FFT2D::imageTrafo( const eim_Image& inImageA, eim_Image& outImageA, bool reverseA ) const
{
    const int32 size = inImageA.width();
    if( !isHandled( inImageA ) || !isHandled( outImageA ) )
        ert_raiseError( "%s: unhandled image type", signature );
    if( size != inImageA.height() || size < 8 || ( size & ( size - 1 ) ) != 0 )
        ert_raiseError( "%s: cannot transform %i x %i pixels", signature, size, inImageA.height() );
    init( size );

    eim_ComplexImage image;
    image = inImageA;
    transformColumns( image.data(), reverseA );
    transformColumns( image.data(), reverseA );
    const float scale = reverseA ? 1 : 1 / ( float( size ) * float( size ) );
    for( ebs_Complex& value : image )
        value = ebs_Complex( value.re * scale, value.im * scale );

    auto* const bytes = ebs_as<eim_ByteImage>( &outImageA );
    if( !bytes )
    {
        outImageA = image;
        return;
    }
    bytes->size( size, size );
    std::transform( image.begin(), image.end(), bytes->begin(),
                    []( const ebs_Complex& valueA ) { return uint8( ebs_toUInt32( valueA.abs() + 0.5f ) ); } );
}

void egc_softWindow( eim_FloatImage& imageA )
{
    const int32 width = imageA.width(), height = imageA.height();
    const int32 xCenter = width / 2, yCenter = height / 2;
    const bool isPlain = std::adjacent_find( imageA.begin(), imageA.end(), std::not_equal_to<float>() ) == imageA.end();
    if( xCenter == 0 || isPlain ) // which rounding must not change
        return;
    const float average = float( std::accumulate( imageA.begin(), imageA.end(), 0.0 ) / imageA.size() );
    const float radius = float( width / 2 - width / 8 ), steepness = 8.0f / float( xCenter );
    std::vector<float> weights( size_t( xCenter ) + 1 ); // by the columns from the centre; four pixels share each
    for( int32 dy = 0; dy <= yCenter; ++dy )
    {
        for( int32 dx = 0; dx <= xCenter; ++dx )
        {
            const float distance = float( std::hypot( dx, dy ) );
            weights[dx] = float( 1 / ( std::exp( double( ( distance - radius ) * steepness ) ) + 1 ) );
        }
        for( int32 y = yCenter - dy; y <= std::min( yCenter + dy, height - 1 ); y += std::max( 2 * dy, 1 ) )
            for( int32 x = 0; x < width; ++x )
            {
                const float weight = weights[std::abs( x - xCenter )];
                float& pixel = imageA.row( y )[x];
                pixel = weight * pixel + ( 1 - weight ) * average;
            }
    }
}

void egc_appendRing( const eim_FloatImage& spectrumA, float fMinA, float fMaxA, ets_FloatVec& vecA )
{
    const auto radius = [&]( float frequencyA ) { return float( frequencyA * ( spectrumA.width() / 2 ) / M_PI ); };
    const float min = radius( fMinA ), max = radius( fMaxA );
    egc_eachFrequency( spectrumA,
                       [&]( float distanceA, float magnitudeA )
                       {
                           if( min <= distanceA && distanceA < max )
                               vecA.append( magnitudeA );
                       } );
}
