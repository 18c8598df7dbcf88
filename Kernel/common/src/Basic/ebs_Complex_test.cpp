/*
 * Checks phases against known angles and the standard library, the stored forms of small value
 * types, and the gray of colours. The fixture is built on ebs_initLibrary, which fills the tables
 * that phases need.
 */
#include "ebs_Complex.h"

#include "ebs_RGBByte.h"
#include "ebs_testing.h"

#include <cmath>

using namespace ebs_testing;

using ebs_Values = Library<ebs_initLibrary>;

TEST_F( ebs_Values, MeasurePhasesByTables )
{
    // The axes, the four diagonals, and vectors without a usable direction, which must give 0.
    // Negative zero counts as not below zero, so the last one still points a quarter turn up.
    const struct
    {
        float x, y;
        int32 angle;
    } vectors[] = { { 1, 0, 0 },      { 0, 1, 16384 }, { -1, 0, 32768 },    { 0, -1, 49152 },
                    { 0, 0, 0 },      { 1, 1, 8192 },  { -2, 2, 24576 },    { -3, -3, 40960 },
                    { 1, -1, 57344 }, { NAN, 1, 0 },   { 1, -INFINITY, 0 }, { -0.0f, 1, 16384 } };
    for( const auto& vector : vectors )
        EXPECT_EQ( ebs_Phase::atan2( vector.x, vector.y ).angle, vector.angle ) << vector.x << " " << vector.y;

    const double unit = std::acos( -1.0 ) / 32768;
    // 37 has no factor in common with the sector size of 128, so the steps meet every offset
    // within a sector.
    for( int32 angle = 0; angle < 65536; angle += 37 )
    {
        const ebs_Phase phase( angle );
        // A straight line misses the curve by at most about half the squared offset: 64 units are
        // 0.00614 radians, which makes 1.9e-5.
        ASSERT_NEAR( phase.sin(), std::sin( angle * unit ), 2e-5 ) << angle;
        ASSERT_NEAR( phase.cos(), std::cos( angle * unit ), 2e-5 ) << angle;
        const ebs_Phase back( ebs_Complex( ebs_AbsPhase( 2, phase ) ) );
        // As int16, a difference across the full turn stays small: 1 - 65535 gives 2.
        ASSERT_LE( std::abs( int16( ( back - phase ).angle ) ), 2 ) << angle;
    }
    // 64 is the centre of the first sector, where the offset is 0 and the table's value must come
    // out exactly.
    EXPECT_EQ( ebs_Phase( 64 ).sin(), float( std::sin( 64 * unit ) ) );
    EXPECT_EQ( ebs_Complex( 3, 4 ).abs(), 5 );
}

// The value as text, and read back from that and from the binary form.
template<class Value>
static std::string storedBothWays( const Value& valueA )
{
    std::string texts;
    for( const esm_IOType ioType : { esm_IO_ASCII, esm_IO_BINARY } )
    {
        esm_OutMemStream out( ioType ), text( esm_IO_ASCII );
        valueA.write( out );
        esm_InMemStream in( out.data(), out.length(), ioType );
        Value back;
        back.read( in );
        // Binary data must be used up, else the reader took fewer bytes than were written.
        EXPECT_TRUE( ioType == esm_IO_ASCII || in.eof() );
        back.write( text );
        texts += std::string( text.data(), text.data() + text.length() ) + "|";
    }
    return texts;
}

TEST_F( ebs_Values, StoreThemselves )
{
    EXPECT_EQ( storedBothWays( ebs_Phase( 49152 ) ), "-0.5PI |-0.5PI |" );
    EXPECT_EQ( storedBothWays( ebs_Phase( 32768 ) ), "-1PI |-1PI |" );
    EXPECT_EQ( storedBothWays( ebs_Complex( 1.5f, -2 ) ), "( 1.5 + i-2 )|( 1.5 + i-2 )|" );
    EXPECT_EQ( storedBothWays( ebs_RGBByte{ 1, 2, 255 } ), "[r = 1, g = 2, b = 255]|[r = 1, g = 2, b = 255]|" );
    EXPECT_EQ( storedBothWays( ebs_UVByte{ 7, 200 } ), "[u = 7, v = 200]|[u = 7, v = 200]|" );

    // write() never gives more than one half turn, but larger angles must be readable too.
    esm_InMemStream in( "1.5PI", 5, esm_IO_ASCII );
    ebs_Phase phase;
    phase.read( in );
    EXPECT_EQ( phase.angle, 49152 );
}

TEST_F( ebs_Values, TurnColoursToGray )
{
    // The grays of the pure colours, 76, 150 and 29, add up to the 255 of white.
    EXPECT_EQ( ( ebs_RGBByte{ 255, 255, 255 }.gray() ), 255 );
    EXPECT_EQ( ( ebs_RGBByte{ 255, 0, 0 }.gray() ), 76 );
    EXPECT_EQ( ( ebs_RGBByte{ 0, 255, 0 }.gray() ), 150 );
    EXPECT_EQ( ( ebs_RGBByte{ 0, 0, 255 }.gray() ), 29 );
}
