/*
 * Computes cosine transforms of 8 values or of 8 x 8 squares, forwards and back, in whole numbers.
 * One pair of templates does the arithmetic for both: with plain int32 it handles one row, with
 * vectors 8 rows at once. For squares, transformBlock turns the data so that rows and then columns
 * pass through the same code.
 */
#include "vpi_dct.h"

#include "ert_Clones.h"

#include <algorithm>
#include <initializer_list>

// A number, or one of each of 8 rows.
using Lanes = int32 __attribute__( ( vector_size( 32 ) ) );
using StoredLanes = int32 __attribute__( ( vector_size( 32 ), aligned( 4 ), may_alias ) ); // in any array
#define INLINE inline __attribute__( ( always_inline ) )                                   // into each clone

// Cosines have 8 bits behind the point.
template<class Number>
static INLINE void forward( const Number* x, Number* y )
{
    // Cosines are symmetric about the middle, so even outputs need only the sums of mirrored
    // values and odd ones only the differences.
    const Number sum07 = x[0] + x[7], sum16 = x[1] + x[6], sum25 = x[2] + x[5], sum34 = x[3] + x[4];
    const Number d07 = x[0] - x[7], d16 = x[1] - x[6], d25 = x[2] - x[5], d34 = x[3] - x[4];
    const Number a = sum07 + sum34, b = sum07 - sum34, c = sum16 + sum25, d = sum16 - sum25;
    // Not scaled, so a flat row of 72 gives 576 and a flat square 8 * 576 = 4608. Elsewhere 128 is
    // added before the shift to round to the nearest.
    y[0] = a + c;
    y[4] = ( 181 * ( a - c ) + 128 ) >> 8;
    y[2] = ( 98 * d + 236 * b + 128 ) >> 8;
    y[6] = ( -236 * d + 98 * b + 128 ) >> 8;
    y[1] = ( 251 * d07 + 213 * d16 + 142 * d25 + 50 * d34 + 128 ) >> 8;
    y[3] = ( 213 * d07 - 50 * d16 - 251 * d25 - 142 * d34 + 128 ) >> 8;
    y[5] = ( 142 * d07 - 251 * d16 + 50 * d25 + 213 * d34 + 128 ) >> 8;
    y[7] = ( 50 * d07 - 142 * d16 + 213 * d25 - 251 * d34 + 128 ) >> 8;
}

// The sum of 8 values becomes their mean.
template<class Number>
static INLINE void inverse( const Number* x, Number* y )
{
    // 32 / 256 is the eighth that makes a mean of a sum; the other factors are 64 times a cosine,
    // cut to whole numbers. A square with only the sum 4600 gives 575 after one pass and 72 after
    // the next.
    const Number sum = 32 * x[0] + 45 * x[4], difference = 32 * x[0] - 45 * x[4];
    const Number f = 59 * x[2] + 24 * x[6], h = 24 * x[2] - 59 * x[6];
    const Number even[] = { sum + f, difference + h, difference - h, sum - f };
    const Number odd[] = { 62 * x[1] + 53 * x[3] + 35 * x[5] + 12 * x[7], 53 * x[1] - 12 * x[3] - 62 * x[5] - 35 * x[7],
                           35 * x[1] - 62 * x[3] + 12 * x[5] + 53 * x[7],
                           12 * x[1] - 35 * x[3] + 53 * x[5] - 62 * x[7] };
    // Mirrored outputs share their even part and differ in the sign of the odd one, so four rounds
    // fill all eight.
    for( int32 i = 0; i < 4; ++i )
    {
        y[i] = ( even[i] + odd[i] + 128 ) >> 8;
        y[7 - i] = ( even[i] - odd[i] + 128 ) >> 8;
    }
}

// Exchanges the halves that lie across the diagonal, for squares of 2, 4 and 8.
static INLINE void transpose( const StoredLanes* sourceA, StoredLanes* targetA )
{
    Lanes rows[8];
    for( int32 i = 0; i < 8; i += 2 )
    {
        // Indices from 0 to 7 pick from the first vector and those from 8 to 15 from the second.
        // The whole source is loaded in this loop before the target is written.
        const Lanes upper = sourceA[i], lower = sourceA[i + 1];
        rows[i] = __builtin_shufflevector( upper, lower, 0, 8, 2, 10, 4, 12, 6, 14 );
        rows[i + 1] = __builtin_shufflevector( upper, lower, 1, 9, 3, 11, 5, 13, 7, 15 );
    }
    for( const int32 i : { 0, 1, 4, 5 } )
    {
        const Lanes upper = rows[i], lower = rows[i + 2];
        rows[i] = __builtin_shufflevector( upper, lower, 0, 1, 8, 9, 4, 5, 12, 13 );
        rows[i + 2] = __builtin_shufflevector( upper, lower, 2, 3, 10, 11, 6, 7, 14, 15 );
    }
    for( int32 i = 0; i < 4; ++i )
    {
        const Lanes upper = rows[i], lower = rows[i + 4];
        targetA[i] = __builtin_shufflevector( upper, lower, 0, 1, 2, 3, 8, 9, 10, 11 );
        targetA[i + 4] = __builtin_shufflevector( upper, lower, 4, 5, 6, 7, 12, 13, 14, 15 );
    }
}

template<class Transform>
static INLINE void transformBlock( const int32* inA, int32* outA, const Transform& transformA )
{
    // After the first turn each vector holds one column, so a transform along the vectors works on
    // 8 rows together. Three turns leave coefficients with their axes swapped: the frequency u
    // across and v down lies at 8 * u + v. The inverse swaps them back, and step tables that
    // depend on column plus row give the same either way.
    Lanes columns[8], results[8];
    transpose( reinterpret_cast<const StoredLanes*>( inA ), columns );
    transformA( columns, results );
    transpose( results, columns );
    transformA( columns, results );
    transpose( results, reinterpret_cast<StoredLanes*>( outA ) );
}

// One dimension only: 8 numbers in and 8 out, by the same arithmetic as the squares.
void vpi_fdct( const int32* inA, int32* outA )
{
    forward( inA, outA );
}
void vpi_idct( const int32* inA, int32* outA )
{
    inverse( inA, outA );
}

ERT_CLONES void vpi_fdct8x8( const int32* inA, int32* outA )
{
    transformBlock( inA, outA, []( const Lanes* x, Lanes* y ) { forward( x, y ); } );
}
ERT_CLONES void vpi_idct8x8( const int32* inA, int32* outA )
{
    transformBlock( inA, outA, []( const Lanes* x, Lanes* y ) { inverse( x, y ); } );
}
ERT_CLONES void vpi_idct8x8( const int32* inA, uint8* outA )
{
    int32 samples[64];
    transformBlock( inA, samples, []( const Lanes* x, Lanes* y ) { inverse( x, y ); } );
    // Coarse coefficients can overshoot the range of a pixel, so samples are limited before 128 is
    // added; without that, 130 would wrap round to 2 instead of ending at 255.
    for( int32 i = 0; i < 64; ++i )
        outA[i] = uint8( std::clamp( samples[i], -128, 127 ) + 128 );
}
