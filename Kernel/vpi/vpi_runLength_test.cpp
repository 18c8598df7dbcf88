/*
 * Checks the run-length coder against streams written out by hand, by packing and unpacking, and
 * with damaged streams. The data cover no bytes at all, a run longer than one token can hold, and
 * an escape byte that occurs in the input.
 */
#include "vpi_runLength.h"

#include "ebs_testing.h"

#include <gmock/gmock.h>

using ebs_testing::arrOf;
using ebs_testing::raised;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;

TEST( vpi_runLength, WritesItsFormat )
{
    EXPECT_THAT( vpi_rlEncode( arrOf<ebs_ByteArr>( { 'a', 'b', 'c' } ) ),
                 ElementsAre( 3, 0, 0, 0, 0, 'a', 'b', 'c', 38, 1, 0, 0 ) );

    ebs_ByteArr run;
    run.size( 300 );
    run.fill( 1 );
    // 300 is 44 + 256, for the size as for the sum. The run is split into 256 and 44, written as
    // 255 and 43.
    EXPECT_THAT( vpi_rlEncode( run ), ElementsAre( 44, 1, 0, 0, 0, 0, 255, 1, 0, 43, 1, 44, 1, 0, 0 ) );

    ebs_ByteArr all; // one of each, so that even the escape byte occurs
    for( int32 i = 0; i < 256; ++i )
        all.append( uint8( i ) );
    const ebs_ByteArr packed = vpi_rlEncode( all );
    // Header and sum take 9 bytes, the single escape byte 3, and the other values one each.
    EXPECT_EQ( packed.size(), 9 + 3 + 255 );
    EXPECT_THAT( std::vector<uint8>( packed.begin() + 4, packed.begin() + 9 ), ElementsAre( 0, 0, 0, 0, 1 ) );

    for( const ebs_ByteArr& bytes : { ebs_ByteArr(), run, all } )
        EXPECT_THAT( vpi_rlDecode( vpi_rlEncode( bytes ) ), ElementsAreArray( bytes ) );
}

TEST( vpi_runLength, RefusesDamagedStreams )
{
    // The second row announces 2^31 - 1 bytes, where 8 bytes of input allow at most 86 * 8 = 688.
    const struct
    {
        ebs_ByteArr bytes;
        const char* text;
    } rows[] = {
        { arrOf<ebs_ByteArr>( { 3, 0, 0 } ), "decoding error" },
        { arrOf<ebs_ByteArr>( { 255, 255, 255, 127, 0, 0, 255, 1 } ), "decoding error" }, // too much for 8 bytes
        { arrOf<ebs_ByteArr>( { 3, 0, 0, 0, 0, 'a', 'b' } ), "decoding error" },
        { arrOf<ebs_ByteArr>( { 3, 0, 0, 0, 0, 'a', 0, 1 } ), "decoding error" },
        { arrOf<ebs_ByteArr>( { 3, 0, 0, 0, 0, 0, 3, 1, 4, 0, 0, 0 } ), "decoding error" }, // a run of 4
        { arrOf<ebs_ByteArr>( { 3, 0, 0, 0, 0, 0, 2, 1, 4, 0, 0, 0 } ), "checksum error" },
        { arrOf<ebs_ByteArr>( { 3, 0, 0, 0, 0, 0, 2, 1, 3, 0, 0 } ), "checksum error" } };
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { vpi_rlDecode( row.bytes ); } ), HasSubstr( row.text ) ) << &row - rows;
}
