#include "egc_FFT2D.h"

#include "eim_ByteImage.h"
#include "eim_ComplexImage.h"
#include "eim_FloatImage.h"

#include <cmath>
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
    plan.transposed.resize( size_t( sizeA ) * sizeA );
    plan.size = sizeA;
}

// Column by column, each of which becomes a row. Done twice, the rows are rows again.
void egc_FFT2D::transformColumns( const ebs_Complex* sourceA, ebs_Complex* rowsA, bool reverseA ) const
{
    const auto& [size, twiddles, reversed, transposed] = *planE;
    const int32 half = size / 2;
    for( int32 column = 0; column < size; ++column )
    {
        ebs_Complex* const row = rowsA + int64( column ) * size;
        for( int32 i = 0; i < size; ++i )
        {
            const int32 from = reverseA ? ( i + half ) % size : i; // spectra begin in the middle
            row[reversed[i]] = sourceA[int64( from ) * size + column];
        }
        for( int32 span = 1; span < size; span *= 2 )
            for( int32 first = 0; first < size; first += 2 * span )
                for( int32 i = 0; i < span; ++i )
                {
                    ebs_Complex &a = row[first + i], &b = row[first + i + span];
                    const ebs_Complex& twiddle = twiddles[i * ( half / span )];
                    const float sine = reverseA ? twiddle.im : -twiddle.im;
                    const ebs_Complex turned( b.re * twiddle.re - b.im * sine, b.re * sine + b.im * twiddle.re );
                    b = ebs_Complex( a.re - turned.re, a.im - turned.im );
                    a = ebs_Complex( a.re + turned.re, a.im + turned.im );
                }
        if( !reverseA )
            std::swap_ranges( row, row + half, row + half );
    }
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
    transformColumns( image.data(), planE->transposed.data(), reverseA );
    transformColumns( planE->transposed.data(), image.data(), reverseA );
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
    if( xCenter == 0 || yCenter == 0 )
        return;
    const float average = float( std::accumulate( imageA.begin(), imageA.end(), 0.0 ) / imageA.size() );
    const float radius = float( width / 2 - width / 8 ), steepness = 8.0f / float( xCenter );
    for( int32 y = 0; y < height; ++y )
        for( int32 x = 0; x < width; ++x )
        {
            const float distance = float( std::hypot( x - xCenter, y - yCenter ) );
            const float weight = float( 1 / ( std::exp( double( ( distance - radius ) * steepness ) ) + 1 ) );
            float& pixel = imageA.row( y )[x];
            pixel = weight * pixel + ( 1 - weight ) * average;
        }
}
