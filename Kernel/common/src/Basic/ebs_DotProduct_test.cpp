/*
 * Checks the order of additions in a single product, the agreement of the versions for many rows
 * with it, and the integer sums. The order shows through rounding, with values whose sum depends
 * on which of them meet first.
 */
#include "ebs_DotProduct.h"

#include <gtest/gtest.h>
#include <vector>

TEST( ebs_DotProduct, AddsInItsOrder )
{
    // 1 is lost beside 1e8: what remains tells which products met first.
    const std::vector<float> ones( 16, 1 );
    // In the second row, 1 is already in the sum when 1e8 and -1e8 cancel each other at the start
    // of the next block, so it survives. In the others 1e8 joins the sum by itself and swallows
    // the 1.
    const struct
    {
        std::vector<float> values;
        float sum;
    } rows[] = { { { 1, 1e8f, -1e8f }, 0 },
                 { { 0, 0, 0, 0, 0, 0, 0, 1, 1e8f, -1e8f, 0, 0, 0, 0, 0, 0 }, 1 }, // two of a block meet first
                 { { 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 1e8f, -1e8f, 0, 0, 0, 0 }, 0 },
                 { { 0, 0, 0, 0, 0, 0, 0, 1, 1e8f, -1e8f }, 0 } }; // no block
    for( const auto& row : rows )
        EXPECT_EQ( ebs_dotProduct( row.values.data(), ones.data(), int32( row.values.size() ) ), row.sum );
}

TEST( ebs_DotProduct, GivesManyRowsTheSameBits )
{
    // 29 is 3 * 8 + 4 + 1, so the largest size enters the loops for eight, four and single rows.
    const int32 most = 29;
    std::vector<float> matrix( most * most ), vec( most );
    uint32 random = 1;
    // Unsigned overflow drives the sequence. Read as int32 and divided, it gives values of both
    // signs up to about 7.2, the same in each run.
    const auto next = [&] { return float( int32( random = random * 1664525 + 1013904223 ) ) / 3e8f; };
    for( float& value : matrix )
        value = next();
    for( float& value : vec )
        value = next();
    std::vector<const float*> rows;
    for( int32 row = 0; row < most; ++row )
        rows.push_back( &matrix[row * most] );
    for( int32 size = 0; size <= most; ++size )
    {
        std::vector<float> products( most ), fastProducts( most );
        ebs_dotProducts( rows.data(), size, vec.data(), size, products.data() );
        ebs_fastDotProducts( rows.data(), size, vec.data(), size, fastProducts.data() );
        ebs_TurnedRows turned;
        turned.set( rows.data(), size, size );
        std::vector<float> turnedProducts( size_t( turned.productCount() ) );
        turned.multiply( vec.data(), turnedProducts.data() );
        for( int32 row = 0; row < size; ++row )
        {
            ASSERT_EQ( products[row], ebs_dotProduct( rows[row], vec.data(), size ) ) << size;
            ASSERT_EQ( turnedProducts[row], products[row] ) << size;
            ASSERT_NEAR( fastProducts[row], products[row], 2e-4 ) << size;
        }
        if( size % 8 != 0 )
            continue;
        std::vector<float> pieces( 2 * most ), pieceProducts( turnedProducts.size() );
        // Element 8 goes to place 11, which leaves three zeros between one piece and the next.
        for( int32 i = 0; i < size; ++i )
            pieces[i / 8 * 11 + i % 8] = vec[i];
        turned.multiply( pieces.data(), 8, 11, pieceProducts.data() );
        ASSERT_EQ( pieceProducts, turnedProducts ) << size;
    }
}

TEST( ebs_DotProduct, WrapsIntegersAround )
{
    // 19 * 2^30 leaves 3 * 2^30 modulo 2^32, which is -2^30 as an int32.
    const std::vector<int16> shorts( 19, -32768 );
    EXPECT_EQ( ebs_dotProduct( shorts.data(), shorts.data(), 19 ), int32( 19u << 30 ) );
    const std::vector<int8> bytes( 19, -128 );
    EXPECT_EQ( ebs_dotProduct( bytes.data(), bytes.data(), 19 ), 19 * 128 * 128 );
    const double halves[] = { 0.5, -3 };
    EXPECT_EQ( ebs_dotProduct( halves, halves, 2 ), 9.25 );
}
