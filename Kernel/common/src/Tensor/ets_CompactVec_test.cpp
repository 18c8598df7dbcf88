/*
 * Checks packed vectors and matrices through their public functions and their text form: rounding
 * and storage size, products over the whole range of widths, and the mapping of a row that starts
 * at a later column. Expected errors are caught as text and searched for a part of their message.
 */
#include "ets_CompactVec.h"
#include "ets_lib.h"
#include "ets_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using ets_testing::vecOf;

using ets_CompactVecTest = ebs_testing::Library<ets_initLibrary>;

static ets_FloatVec wave( int32 sizeA, float stepA )
{
    ets_FloatVec vec;
    for( int32 i = 0; i < sizeA; ++i )
        vec.append( std::sin( float( i ) * stepA ) );
    return vec;
}

TEST_F( ets_CompactVecTest, Quantises )
{
    // 0.5 * 127 = 63.5 is rounded to 64, hence 64 / 127.
    const ets_FloatVec decoded( ets_CompactVec( vecOf( { 1, -1, 0.5f } ), 8 ) );
    EXPECT_TRUE( decoded.nearlyEqual( vecOf( { 1, -1, 64 / 127.0f } ) ) );
    // Packing with two bits yields only -1, 0 and 1. 0.4 / 0.6 is nearer to 1 than to 0, so it
    // comes back as 0.6.
    EXPECT_TRUE(
        ets_FloatVec( ets_CompactVec( vecOf( { 0.4f, -0.6f } ), 2 ) ).nearlyEqual( vecOf( { 0.6f, -0.6f } ) ) );
    // Without a largest number the factor is 0, and the zeros must come back exactly.
    EXPECT_TRUE( ets_FloatVec( ets_CompactVec( vecOf( { 0, 0 } ), 5 ) ).isEqual( vecOf( { 0, 0 } ) ) );
    const struct
    {
        int32 size, bits;
        // Words are size * bits / 16, rounded down, plus one: 17 * 3 = 51 bits give 3 + 1 = 4, and
        // 16 * 4 = 64 bits give 5, the last being spare.
        const char* words;
    } rows[] = { { 17, 16, "size = 18 " }, { 17, 3, "size = 4 " }, { 16, 4, "size = 5 " }, { 0, 7, "size = 1 " } };
    for( const auto& row : rows )
        EXPECT_NE( written( ets_CompactVec( wave( row.size, 1 ), row.bits ) )
                       .find( std::string( "ebs_ShortArr " ) + row.words ),
                   std::string::npos );
    EXPECT_NE( raised( [] { ets_CompactVec( vecOf( { 1 } ), 17 ); } ).find( "not supported" ), std::string::npos );
}

TEST_F( ets_CompactVecTest, MultipliesCodesOfAnyWidth )
{
    // Up to 16 codes are decoded wholly from the padded copy; 300 codes use both that and decoding
    // in place, at every width.
    for( const int32 size : { 1, 15, 16, 300 } )
        for( int32 bits = 2; bits <= 16; ++bits )
        {
            // The second width runs against the first, from 16 down to 2, so the factors must also
            // fit together across widths.
            const ets_CompactVec first( wave( size, 0.7f ), bits ), second( wave( size, 0.3f ), 18 - bits );
            // The reference is built from the decoded numbers, so the tolerance covers arithmetic
            // rounding and not the loss from coarse codes.
            const ets_FloatVec firstFloats( first ), secondFloats( second );
            double product = 0;
            for( int32 i = 0; i < size; ++i )
                product += double( firstFloats[i] ) * secondFloats[i];
            EXPECT_NEAR( first * second, product, 1e-4 ) << size << " codes of " << bits << " bits";
            EXPECT_NEAR( first.dot( secondFloats.data() ), product, 1e-4 );
        }
    EXPECT_NE( raised( [] { ets_CompactVec( wave( 3, 1 ), 8 ) * ets_CompactVec( wave( 4, 1 ), 8 ); } )
                   .find( "Vectors have different size" ),
               std::string::npos );
}

TEST_F( ets_CompactVecTest, MapsFromItsColumns )
{
    ets_CompactMat mat;
    // Two 16-bit codes need 2 + 1 = 3 words. With a factor of 1 they stand for 2 and 10
    // themselves.
    const std::string text = "ets_CompactMat 1.00 width = 5 height = 1 vec arr = ebs_ObjectArr size = 1 "
                             "ets_CompactVec 1.00 size = 2 bits = 16 bwd factor = 1 data arr = ebs_ShortArr size = 3 "
                             "( 2, 10, 0 ) offs arr = ebs_IntArr size = 1 ";
    read( mat, text + "( 3 )" );
    // The row begins at column 3: 2 * 4 + 10 * 5 = 58.
    EXPECT_EQ( mat.ets_VectorMap::map( vecOf( { 1, 2, 3, 4, 5 } ) )[0], 58 );
    EXPECT_NE( raised(
                   [&] {
                       mat.ets_VectorMap::map( vecOf( { 1, 2, 3, 4 } ) );
                   } )
                   .find( "inVecA has wrong size 4 - it should be 5" ),
               std::string::npos );
    const ets_FloatMat dense( mat );
    EXPECT_TRUE( dense[0].isEqual( vecOf( { 0, 0, 0, 2, 10 } ) ) );
    // From column 4 on, two numbers would need a width of 6.
    EXPECT_NE( raised( [&] { read( mat, text + "( 4 )" ); } ).find( "does not fit" ), std::string::npos );
}
