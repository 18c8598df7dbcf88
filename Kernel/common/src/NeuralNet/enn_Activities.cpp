#include "enn_Activities.h"

#include "ebs_DotProduct.h"

using Lanes = float __attribute__( ( vector_size( 16 ) ) );

static Lanes load( const float* dataA )
{
    Lanes lanes;
    __builtin_memcpy( &lanes, dataA, sizeof lanes );
    return lanes;
}

// The sum of the lanes of each.
static Lanes sumsOf( const Lanes* lanesA )
{
    const Lanes sums01 = __builtin_shufflevector( lanesA[0], lanesA[1], 0, 4, 1, 5 ) +
                         __builtin_shufflevector( lanesA[0], lanesA[1], 2, 6, 3, 7 );
    const Lanes sums23 = __builtin_shufflevector( lanesA[2], lanesA[3], 0, 4, 1, 5 ) +
                         __builtin_shufflevector( lanesA[2], lanesA[3], 2, 6, 3, 7 );
    return __builtin_shufflevector( sums01, sums23, 0, 1, 4, 5 ) +
           __builtin_shufflevector( sums01, sums23, 2, 3, 6, 7 );
}

template<int32 rows>
static void products( const float* const* rowsA, const float* vecA, int32 sizeA, float* productsA )
{
    Lanes sums[rows] = {};
    const int32 whole = sizeA & ~3;
    for( int32 i = 0; i < whole; i += 4 )
    {
        const Lanes vec = load( vecA + i );
        for( int32 row = 0; row < rows; ++row )
            sums[row] += load( rowsA[row] + i ) * vec;
    }
    for( int32 row = 0; row < rows; row += 4 )
    {
        const Lanes sum = sumsOf( sums + row );
        __builtin_memcpy( productsA + row, &sum, sizeof sum );
    }
    for( int32 i = whole; i < sizeA; ++i )
        for( int32 row = 0; row < rows; ++row )
            productsA[row] += rowsA[row][i] * vecA[i];
}

void enn_products( const float* const* rowsA, int32 rowCountA, const float* vecA, int32 sizeA, float* productsA )
{
    int32 row = 0;
    for( ; row + 8 <= rowCountA; row += 8 )
        products<8>( rowsA + row, vecA, sizeA, productsA + row );
    for( ; row + 4 <= rowCountA; row += 4 )
        products<4>( rowsA + row, vecA, sizeA, productsA + row );
    for( ; row < rowCountA; ++row )
        productsA[row] = ebs_dotProduct( rowsA[row], vecA, sizeA );
}
