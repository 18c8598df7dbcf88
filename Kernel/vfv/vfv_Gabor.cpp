/*
 * Multiplies a round window of pixels with a Gabor wavelet in integer arithmetic and returns the
 * response with the mean brightness taken out. response() prepares one row of envelope weights for
 * each axis, walks the rows of the window and cuts each to the circle. addPart() then sums a
 * stretch in 32 bits and adds it to 64-bit totals. Floating point returns only at the end, where
 * the units of 1 / 1024 are removed.
 */
#include "vfv_Gabor.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "eim_ByteImage.h"
#include "ert_Clones.h"

namespace
{

// In units of 1 / 1024.
struct Tables
{
    Tables()
    {
        // One loop fills both tables, as the cosine runs a quarter turn, 64 entries, ahead:
        // cosine[192] gets sine[0] = 0.
        for( int32 i = 0; i < 256; ++i )
            sine[i] = cosine[( i + 192 ) & 255] = ebs_round( float( 1024 * std::sin( i * ( 2 * M_PI / 256 ) ) ) );
        for( int32 i = 0; i < 1024; ++i )
        {
            // Entry 512 is the middle with 1024; entry 640 is one unit away and holds 1024 / e,
            // about 377.
            const double distance = ( i - 512 ) / 128.0;
            envelope[i] = ebs_round( float( 1024 * std::exp( -distance * distance ) ) );
        }
    }

    int32 sine[256]; // of a full turn
    int32 cosine[256];
    int32 envelope[1024]; // of 4 times its width to both sides
};

struct Sums
{
    int64 re = 0; // of the wavelet
    int64 im = 0;
    int64 reValue = 0; // of the wavelet times the pixels
    int64 imValue = 0;
    int64 value = 0;
    int64 count = 0;
};

// A part of a row, which is short enough for 32 bits. Phases are counted in 1 / 65536 of a turn.
constexpr int32 longestPart = 4096;
ERT_CLONES void addPart( const Tables& tablesA, const uint8* pixelsA, const int32* weightsA, int32 countA,
                         int32 rowWeightA, uint32 phaseA, uint32 phaseStepA, Sums& sumsA )
{
    int32 re = 0, im = 0, reValue = 0, imValue = 0, value = 0;
    for( int32 i = 0; i < countA; ++i )
    {
        // The phase wraps at 2^32, a whole number of turns, so overflow does no harm. Bits 8 to 15
        // pick one of 256 table entries.
        const int32 angle = int32( ( phaseA + uint32( i ) * phaseStepA ) >> 8 & 255 );
        const int32 weight = rowWeightA * weightsA[i], pixel = pixelsA[i];
        // Each of the three factors is at most 1024, so the product stays within 2^30. Half of
        // 2^20 is added to round, and the result is at most 1024 again.
        const int32 c = ( tablesA.cosine[angle] * weight + 0x80000 ) >> 20;
        const int32 s = ( tablesA.sine[angle] * weight + 0x80000 ) >> 20;
        re += c;
        im += s;
        // At most 1024 * 255 a pixel, so 4096 pixels reach 1069547520, about half of what 32 bits
        // can hold.
        reValue += c * pixel;
        imValue += s * pixel;
        value += pixel;
    }
    sumsA.re += re;
    sumsA.im += im;
    sumsA.reValue += reValue;
    sumsA.imValue += imValue;
    sumsA.value += value;
    sumsA.count += countA;
}

// The envelope along one axis, from the first pixel on.
void setWeights( const Tables& tablesA, float offsetA, float stepA, int32 countA, ebs_IntArr& weightsA )
{
    weightsA.size( countA );
    // Counted in 1 / 256 of a table entry; 128 makes the shift round to the nearest one.
    int32 position = ebs_round( stepA * offsetA ) + 128;
    for( int32& weight : weightsA )
    {
        // Pixels beyond the table take its outermost entries instead of reading outside it.
        weight = tablesA.envelope[512 + std::clamp( position >> 8, -512, 511 )];
        position += ebs_round( stepA );
    }
}

} // namespace

void vfv_Gabor::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

ets_Float2DVec vfv_Gabor::response( const eim_ByteImage& imageA, const ets_Float2DVec& posA, const ets_Float2DVec& kA,
                                    float sigmaA, float logPrecA ) const
{
    static const Tables tables;
    // One over the variance of the envelope. A zero wave vector, NaN or infinity ends here with a
    // response of zero, before anything is divided by it.
    const float sharpness = float( kA.sqrNorm() ) / ( sigmaA * sigmaA );
    if( !( sharpness > 0 ) || !std::isfinite( sharpness ) )
        return {};
    // Solves exp( -sharpness * r^2 / 2 ) = e^-logPrecA for r. With k = 0.6, sigma = 2.5 and a
    // precision of 100, sharpness is 0.0576 and the radius about 12.6 pixels.
    const float sqrRadius = 2 * logPrecA / sharpness, radius = std::sqrt( sqrRadius );
    // Cut to the image, so the row pointers below stay inside it; pixels beyond the border just
    // don't count.
    const ets_IntRect window = ets_IntRect( ebs_round( posA.x - radius ), ebs_round( posA.y - radius ),
                                            ebs_round( posA.x + radius ), ebs_round( posA.y + radius ) )
                                   .intersect( imageA.rect() );
    const int32 width = window.width(), height = window.height();
    const float dx = float( window.vecMin.x ) + 0.5f - posA.x, dy = float( window.vecMin.y ) + 0.5f - posA.y;

    // 32768 is 128 table entries a unit times 256 steps an entry. The root of half the sharpness
    // turns pixels into the units of the table.
    const auto step = float( ebs_round( std::sqrt( sharpness * 0.5f ) * 32768 ) );
    setWeights( tables, dx, step, width, weightsE->columns );
    setWeights( tables, dy, step, height, weightsE->rows );

    constexpr float turn = 10430.378f; // 65536 / 2 pi
    const auto phaseStep = uint32( ebs_round( kA.x * turn ) ), rowPhaseStep = uint32( ebs_round( kA.y * turn ) );
    uint32 phase = uint32( ebs_round( ( kA.x * dx + kA.y * dy ) * turn ) ) + 128;

    // The wavelet ends at a circle, measured in 1 / 64 pixel.
    const int64 x = ebs_round( dx * 64 ), y = ebs_round( dy * 64 );
    // Scaled by 64^2 to match the squared distances below.
    const auto sqrLimit = ebs_saturate<int64>( std::rint( sqrRadius * 4096 ) );
    const auto sqr = []( int64 valueA ) { return valueA * valueA; };
    Sums sums;
    for( int32 row = 0; row < height; ++row, phase += rowPhaseStep )
    {
        // Negative where the row lies outside the circle; then first runs up to end and the row
        // adds nothing.
        const int64 limit = sqrLimit - sqr( y + 64 * row );
        int32 first = 0, end = width;
        while( first < end && sqr( x + 64 * first ) >= limit )
            ++first;
        while( first < end && sqr( x + 64 * ( end - 1 ) ) >= limit )
            --end;
        // Longer rows are split so that the 32-bit sums in addPart() hold. The phase is moved on
        // to where each part starts.
        for( ; first < end; first += longestPart )
            addPart( tables, imageA.row( window.vecMin.y + row ) + window.vecMin.x + first,
                     weightsE->columns.data() + first, std::min( end - first, longestPart ), weightsE->rows[row],
                     phase + uint32( first ) * phaseStep, phaseStep, sums );
    }

    // Divided by 1024 because re and im carry that factor. In an even image of value p, reValue is
    // p * re, and the two terms cancel.
    const float mean = sums.count ? float( sums.value ) / 1024 / float( sums.count ) : 0;
    // The envelope's area is 2 pi / sharpness, so this factor makes responses of small and large
    // wavelets comparable. The imaginary part has its sign turned, as for the conjugate wave.
    return { ( float( sums.reValue ) / 1024 - mean * float( sums.re ) ) * sharpness,
             ( mean * float( sums.im ) - float( sums.imValue ) / 1024 ) * sharpness };
}
