/*
 * Multiplies arrays of numbers element by element and adds up the products, for one row or for
 * many rows against one vector. The versions for many rows keep a SIMD lane for each row and add
 * in the order of realProduct(), so that rounding comes out alike. multiply() works on the layout
 * that set() has made, which saves the shuffles that Columns needs on each call. fastProducts()
 * keeps four partial sums for each row instead and joins them near the end, which changes the
 * rounding.
 */
#include "ebs_DotProduct.h"

template<class Integer>
static int32 integerProduct( const Integer* vec1A, const Integer* vec2A, int32 sizeA )
{
    int32 sum = 0;
    for( int32 i = 0; i < sizeA; ++i )
        sum += vec1A[i] * vec2A[i];
    return sum;
}

int32 ebs_dotProduct( const int8* vec1A, const int8* vec2A, int32 sizeA )
{
    return integerProduct( vec1A, vec2A, sizeA );
}
int32 ebs_dotProduct( const int16* vec1A, const int16* vec2A, int32 sizeA )
{
    return integerProduct( vec1A, vec2A, sizeA );
}

// The order of the additions: in blocks of eight, the first two products together and then one by one.
template<class Real>
static Real realProduct( const Real* vec1A, const Real* vec2A, int32 sizeA )
{
    Real sum = 0;
    int32 i = 0;
    // Written as a difference because i + 8 could overflow near the largest int32. Of 10 elements,
    // 0 to 7 make a block and 8 and 9 are left to the last loop.
    for( ; sizeA - i > 7; i += 8 )
    {
        // The right side is added up before it meets sum. Rounding depends on that, so
        // rowProducts() and multiplyGroups() have to change along with this.
        sum += vec1A[i + 1] * vec2A[i + 1] + vec1A[i] * vec2A[i];
        for( int32 k = i + 2; k < i + 8; ++k )
            sum += vec1A[k] * vec2A[k];
    }
    for( ; i < sizeA; ++i )
        sum += vec1A[i] * vec2A[i];
    return sum;
}

float ebs_dotProduct( const float* vec1A, const float* vec2A, int32 sizeA )
{
    return realProduct( vec1A, vec2A, sizeA );
}
double ebs_dotProduct( const double* vec1A, const double* vec2A, int32 sizeA )
{
    return realProduct( vec1A, vec2A, sizeA );
}

// A lane for each of four rows.
using Lanes = float __attribute__( ( vector_size( 16 ) ) );

static Lanes load( const float* dataA )
{
    // Copying the bytes lets dataA stand at any float; reading through a pointer to Lanes would
    // need 16-byte alignment.
    Lanes lanes;
    __builtin_memcpy( &lanes, dataA, sizeof lanes );
    return lanes;
}

// The products of four columns, turned so that each column is one value.
struct Columns
{
    // Lane r of column[c] becomes rowsA[r][columnA + c] * vecA[columnA + c], so each row must
    // reach at least to columnA + 3.
    Columns( const float* const* rowsA, const float* vecA, int32 columnA )
    {
        const Lanes vec = load( vecA + columnA );
        const Lanes row0 = load( rowsA[0] + columnA ) * vec, row1 = load( rowsA[1] + columnA ) * vec;
        const Lanes row2 = load( rowsA[2] + columnA ) * vec, row3 = load( rowsA[3] + columnA ) * vec;
        // Pairs first: low01 holds row0[0], row1[0], row0[1], row1[1]. Joined with low23 it gives
        // column[0] the first product of all four rows.
        const Lanes low01 = __builtin_shufflevector( row0, row1, 0, 4, 1, 5 );
        const Lanes high01 = __builtin_shufflevector( row0, row1, 2, 6, 3, 7 );
        const Lanes low23 = __builtin_shufflevector( row2, row3, 0, 4, 1, 5 );
        const Lanes high23 = __builtin_shufflevector( row2, row3, 2, 6, 3, 7 );
        column[0] = __builtin_shufflevector( low01, low23, 0, 1, 4, 5 );
        column[1] = __builtin_shufflevector( low01, low23, 2, 3, 6, 7 );
        column[2] = __builtin_shufflevector( high01, high23, 0, 1, 4, 5 );
        column[3] = __builtin_shufflevector( high01, high23, 2, 3, 6, 7 );
    }
    Lanes column[4];
};

// Additions wait for one another; those of another group of four rows fill the gaps.
template<int32 groups>
static void rowProducts( const float* const* rowsA, const float* vecA, int32 sizeA, float* productsA )
{
    // Lane r of sums[g] belongs to row 4 * g + r, so the copy at the end puts the products in the
    // order of the rows.
    Lanes sums[groups] = {};
    int32 i = 0;
    for( ; sizeA - i > 7; i += 8 )
        for( int32 group = 0; group < groups; ++group )
        {
            const Columns left( rowsA + 4 * group, vecA, i ), right( rowsA + 4 * group, vecA, i + 4 );
            Lanes& sum = sums[group];
            sum += left.column[1] + left.column[0];
            sum += left.column[2];
            sum += left.column[3];
            for( const Lanes& column : right.column )
                sum += column;
        }
    for( ; i < sizeA; ++i )
        for( int32 row = 0; row < 4 * groups; ++row )
            sums[row / 4][row % 4] += rowsA[row][i] * vecA[i];
    __builtin_memcpy( productsA, sums, sizeof sums );
}

void ebs_dotProducts( const float* const* rowsA, int32 rowCountA, const float* vecA, int32 sizeA, float* productsA )
{
    // Of 15 rows, eight go first, then four, and the last three singly.
    int32 row = 0;
    for( ; row + 8 <= rowCountA; row += 8 )
        rowProducts<2>( rowsA + row, vecA, sizeA, productsA + row );
    for( ; row + 4 <= rowCountA; row += 4 )
        rowProducts<1>( rowsA + row, vecA, sizeA, productsA + row );
    for( ; row < rowCountA; ++row )
        productsA[row] = ebs_dotProduct( rowsA[row], vecA, sizeA );
}

void ebs_TurnedRows::set( const float* const* rowsA, int32 rowCountA, int32 sizeA )
{
    sizeE = sizeA;
    // Rounded up: 5 rows make two groups, and the three spare lanes of the second keep the zeros
    // of the fill below.
    groupsE = ( rowCountA + 3 ) / 4;
    columnsE.size( groupsE * sizeA );
    std::fill( columnsE.begin(), columnsE.end(), std::array<float, 4>() );
    for( int32 row = 0; row < rowCountA; ++row )
        for( int32 i = 0; i < sizeA; ++i )
            columnsE[row / 4 * sizeA + i][row % 4] = rowsA[row][i];
}

template<int32 groups>
void ebs_TurnedRows::multiplyGroups( int32 groupA, const float* vecA, int32 pieceSizeA, int64 pieceStepA,
                                     float* productsA ) const
{
    const int64 size = sizeE;
    const auto* const columns = columnsE.data() + groupA * size;
    // vecA is captured by reference because the loop below moves it from piece to piece; a copy
    // would stay at the first.
    const auto product = [=, &vecA]( int64 inGroupA, int64 columnA )
    { return load( columns[inGroupA * size + columnA].data() ) * vecA[columnA]; };
    Lanes sums[groups] = {};
    int64 i = 0;
    // The index i counts on across pieces, so vecA moves by the gap alone: with pieces of 8 that
    // begin 11 apart it grows by 3, and vecA[8] is then the element at 11. If pieceSizeA were no
    // multiple of eight, a block would straddle a gap.
    for( int64 pieceEnd = pieceSizeA; size - i > 7; pieceEnd += pieceSizeA, vecA += pieceStepA - pieceSizeA )
        for( const int64 end = std::min( pieceEnd, size - 7 ); i < end; i += 8 )
        {
            for( int32 group = 0; group < groups; ++group )
                sums[group] += product( group, i + 1 ) + product( group, i );
            for( int64 k = i + 2; k < i + 8; ++k )
                for( int32 group = 0; group < groups; ++group )
                    sums[group] += product( group, k );
        }
    for( ; i < size; ++i )
        for( int32 group = 0; group < groups; ++group )
            sums[group] += product( group, i );
    __builtin_memcpy( productsA + 4 * groupA, sums, sizeof sums );
}

void ebs_TurnedRows::multiply( const float* vecA, int32 pieceSizeA, int64 pieceStepA, float* productsA ) const
{
    // Seven groups go as four, two and one. Whole groups are written, so productsA needs room for
    // productCount() values even if there are fewer rows.
    int32 group = 0;
    for( ; group + 4 <= groupsE; group += 4 )
        multiplyGroups<4>( group, vecA, pieceSizeA, pieceStepA, productsA );
    for( ; group + 2 <= groupsE; group += 2 )
        multiplyGroups<2>( group, vecA, pieceSizeA, pieceStepA, productsA );
    if( group < groupsE )
        multiplyGroups<1>( group, vecA, pieceSizeA, pieceStepA, productsA );
}

// The sum of the lanes of each.
static Lanes sumsOf( const Lanes* lanesA )
{
    // Lanes 0 and 2 of each input meet, as do 1 and 3, and both halves are added last: 1, 2, 3, 4
    // gives 4 + 6 = 10.
    const Lanes sums01 = __builtin_shufflevector( lanesA[0], lanesA[1], 0, 4, 1, 5 ) +
                         __builtin_shufflevector( lanesA[0], lanesA[1], 2, 6, 3, 7 );
    const Lanes sums23 = __builtin_shufflevector( lanesA[2], lanesA[3], 0, 4, 1, 5 ) +
                         __builtin_shufflevector( lanesA[2], lanesA[3], 2, 6, 3, 7 );
    return __builtin_shufflevector( sums01, sums23, 0, 1, 4, 5 ) +
           __builtin_shufflevector( sums01, sums23, 2, 3, 6, 7 );
}

template<int32 rows>
static void fastProducts( const float* const* rowsA, const float* vecA, int32 sizeA, float* productsA )
{
    // The number of rows must be a multiple of four, as sumsOf() takes four sums at a time.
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
    // The rest is added to the products in place, so it has to follow the copy above.
    for( int32 i = whole; i < sizeA; ++i )
        for( int32 row = 0; row < rows; ++row )
            productsA[row] += rowsA[row][i] * vecA[i];
}

void ebs_fastDotProducts( const float* const* rowsA, int32 rowCountA, const float* vecA, int32 sizeA, float* productsA )
{
    int32 row = 0;
    for( ; row + 8 <= rowCountA; row += 8 )
        fastProducts<8>( rowsA + row, vecA, sizeA, productsA + row );
    for( ; row + 4 <= rowCountA; row += 4 )
        fastProducts<4>( rowsA + row, vecA, sizeA, productsA + row );
    // These rows are added in the fixed order, so the last bits of a row may depend on its place
    // among the others.
    for( ; row < rowCountA; ++row )
        productsA[row] = ebs_dotProduct( rowsA[row], vecA, sizeA );
}
