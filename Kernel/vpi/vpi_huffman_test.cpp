/*
 * Checks the Huffman coder in three ways: against streams written out by hand, by packing and
 * unpacking, and with damaged streams that must raise an error. The helpers return results by
 * value, so that a test can nest the calls, and build data in which each value has a chosen count.
 */
#include "vpi_huffman.h"

#include "ebs_testing.h"
#include "vpi_lib.h"

#include <gmock/gmock.h>

using ebs_testing::arrOf;
using ebs_testing::raised;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;

static ebs_ByteArr encoded( const ebs_ByteArr& bytesA )
{
    ebs_ByteArr out;
    vpi_huffmanEncode( bytesA, out );
    return out;
}

static ebs_ByteArr decoded( const ebs_ByteArr& bytesA, int64 limitA = 1 << 20 )
{
    ebs_ByteArr out;
    vpi_huffmanDecode( bytesA, out, limitA );
    return out;
}

// The value v occurs countA( v ) times.
template<class Count>
static ebs_ByteArr mixed( const Count& countA )
{
    ebs_ByteArr bytes;
    // Each round takes one of every value that is not used up yet; counts of 2 for value 1 and 1
    // for value 2 give 1, 2, 1. The first round that takes none ends the loop.
    for( int32 round = 0, left = 1; left; ++round )
    {
        left = 0;
        for( int32 value = 0; value < 256; ++value )
            if( round < countA( value ) )
            {
                bytes.append( uint8( value ) );
                ++left;
            }
    }
    return bytes;
}

TEST( vpi_huffman, WritesItsFormat )
{
    EXPECT_THAT( encoded( {} ), ElementsAre( 0, 0, 0, 0 ) );

    ebs_ByteArr sevens;
    sevens.size( 1000 );
    sevens.fill( 7 );
    // 1000 is 232 + 3 * 256. A single value needs no codes and no sum: the 0 is the number of
    // values less one.
    EXPECT_THAT( encoded( sevens ), ElementsAre( 232, 3, 0, 0, 0, 7 ) );

    // Equal counts: the lower value has bit 0.
    EXPECT_THAT( encoded( arrOf<ebs_ByteArr>( { 9, 5, 5, 9 } ) ),
                 ElementsAre( 4, 0, 0, 0, 1, 5, 9, 3, 0b1001, 28, 0, 0, 0 ) );

    // 1 and 2 are joined first, into inner node 1, which is as frequent as 3 and therefore comes behind it.
    EXPECT_THAT( encoded( arrOf<ebs_ByteArr>( { 1, 2, 3, 3 } ) ),
                 ElementsAre( 4, 0, 0, 0, 2, 3, 1, 1, 2, 0b1101, 0b1101, 9, 0, 0, 0 ) );
}

TEST( vpi_huffman, GivesBackWhatItPacked )
{
    // With the counts 1, 1, 2, 3, 5 and so on each join takes in just one more leaf, so 20 values
    // give a depth of 19. That is beyond the 18 bits up to which the encoder writes three codes at
    // a time, and beyond the decoder's table of 11 bits.
    int32 previous = 0, fibonacci = 1;
    int32 steep[256] = {};
    for( int32 i = 0; i < 20; ++i ) // codes of up to 19 bits
    {
        steep[200 - i] = fibonacci;
        fibonacci += std::exchange( previous, fibonacci );
    }
    for( const ebs_ByteArr& bytes : { ebs_ByteArr(), arrOf<ebs_ByteArr>( { 0 } ), mixed( []( int32 ) { return 3; } ),
                                      mixed( []( int32 value ) { return value * value / 100; } ),
                                      mixed( [&]( int32 value ) { return steep[value]; } ) } )
    {
        const ebs_ByteArr packed = encoded( bytes );
        // The most that can be added: 5 bytes of header, 510 of table, 64 of flags and 4 of sum.
        // The codes take no more than the bytes, since 8 bits for each value would do.
        EXPECT_LE( packed.size(), bytes.size() + 583 );
        EXPECT_THAT( decoded( packed ), ElementsAreArray( bytes ) );
    }
}

TEST( vpi_huffman, RefusesDamagedStreams )
{
    // Most rows change one thing in the stream of 9, 5, 5, 9. The 200 bytes ask for more than the
    // 40 bits behind the tree, and the codes 8 instead of 9 give 9, 5, 5, 5 in another order, with
    // the sum 24 instead of 28.
    const struct
    {
        ebs_ByteArr bytes;
        const char* text;
    } rows[] = {
        { arrOf<ebs_ByteArr>( { 4, 0, 0, 0 } ), "invalid header" },
        { arrOf<ebs_ByteArr>( { 255, 255, 255, 255, 0, 7 } ), "invalid header" }, // more than the caller takes
        { arrOf<ebs_ByteArr>( { 4, 0, 0, 0, 200, 5, 9, 3, 9, 28, 0, 0, 0 } ), "invalid header" },
        { arrOf<ebs_ByteArr>( { 4, 0, 0, 0, 1, 5, 9 } ), "parse error" },
        { arrOf<ebs_ByteArr>( { 4, 0, 0, 0, 1, 5, 1, 1, 9, 28, 0, 0, 0 } ), "invalid header" }, // there is no node 1
        { arrOf<ebs_ByteArr>( { 4, 0, 0, 0, 1, 0, 0, 0, 9, 28, 0, 0, 0 } ), "parse error" },    // a tree without leaves
        { arrOf<ebs_ByteArr>( { 200, 0, 0, 0, 1, 5, 9, 3, 9, 28, 0, 0, 0 } ), "invalid header" }, // more than bits
        { arrOf<ebs_ByteArr>( { 4, 0, 0, 0, 1, 5, 9, 3, 8, 28, 0, 0, 0 } ), "checksum error" },
        { arrOf<ebs_ByteArr>( { 4, 0, 0, 0, 1, 5, 9, 3, 9, 28, 0, 0 } ), "checksum error" } };
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { decoded( row.bytes ); } ), HasSubstr( row.text ) ) << &row - rows;
}
