/*
 * Packs runs of equal bytes behind an escape byte and unpacks them again. The encoder goes over
 * the runs twice, first to find the exact size and then to write, and both passes must follow the
 * same rule for what is packed. The decoder stops when the announced number of bytes is there, so
 * the stream has no end mark, and then compares the sum.
 */
#include "vpi_runLength.h"

#include "vpi_checksum.h"

#include <limits>

// A stream is the number of bytes, the escape byte, the tokens, and the sum of the bytes. A token is a byte or, behind
// the escape byte, the length of a run less one and its value.

static constexpr int32 headerSize = 5;
// The length less one has to fit into one byte.
static constexpr int32 longestRun = 256;

// The escape byte costs three bytes even where it stands alone, so the rarest value is the
// cheapest. Among equal counts the lowest value wins, which makes it 0 for empty input.
static uint8 rarestValue( const ebs_ByteArr& bytesA )
{
    int32 counts[256] = {};
    for( const uint8 byte : bytesA )
        ++counts[byte];
    return uint8( std::min_element( counts, counts + 256 ) - counts );
}

// Calls workA( value, length ) for each run.
template<class Work>
static void forEachRun( const ebs_ByteArr& bytesA, const Work& workA )
{
    const uint8* const end = bytesA.end();
    for( const uint8* run = bytesA.begin(); run < end; )
    {
        // Longer runs are cut: 300 equal bytes come as 256 and 44.
        const uint8* const limit = run + std::min<std::ptrdiff_t>( end - run, longestRun );
        // The first byte equals itself, so a run has at least one byte and the loop moves on.
        const uint8* const next = std::find_if( run, limit, [run]( uint8 byte ) { return byte != *run; } );
        workA( *run, int32( next - run ) );
        run = next;
    }
}

void vpi_rlEncode( const ebs_ByteArr& inA, ebs_ByteArr& outA )
{
    const uint8 escape = rarestValue( inA );
    // A token for a run takes three bytes, so one or two bytes are no longer when written plainly.
    // The escape byte itself must be packed at any length, or the decoder would take it for the
    // start of a run.
    const auto isPacked = [escape]( uint8 valueA, int32 lengthA ) { return lengthA > 2 || valueA == escape; };
    int64 size = headerSize + vpi_sumSize;
    forEachRun( inA, [&]( uint8 valueA, int32 lengthA ) { size += isPacked( valueA, lengthA ) ? 3 : lengthA; } );
    if( size != int32( size ) )
        ert_raiseError( "%s:\nencoding error (size mismatch)",
                        "void vpi_rlEncode( const ebs_ByteArr& inA, ebs_ByteArr& outA )" );

    outA.size( int32( size ) );
    uint8* out = outA.data();
    const int32 inSize = inA.size();
    std::memcpy( out, &inSize, sizeof inSize );
    out[4] = escape;
    out += headerSize;
    const auto put = [&]( uint8 valueA, int32 lengthA )
    {
        if( isPacked( valueA, lengthA ) )
        {
            *out++ = escape;
            *out++ = uint8( lengthA - 1 );
            lengthA = 1;
        }
        // Writes a plain run in full, or the value once behind the escape byte and the length.
        out = std::fill_n( out, lengthA, valueA );
    };
    forEachRun( inA, put );
    vpi_putSum( inA, out );
}

void vpi_rlDecode( const ebs_ByteArr& inA, ebs_ByteArr& outA )
{
    const char* const signature = "void vpi_rlDecode( const ebs_ByteArr& inA, ebs_ByteArr& outA )";
    const auto check = [signature]( bool holdsA )
    {
        if( !holdsA )
            ert_raiseError( "%s:\ndecoding error (input maybe corrupt)", signature );
    };
    const uint8 *in = inA.begin(), *const inEnd = inA.end();
    check( inA.size() >= headerSize );
    uint32 size;
    std::memcpy( &size, in, sizeof size );
    // 256 / 3 is 85.3, rounded up. The bound keeps a short damaged stream from asking for a huge
    // output.
    constexpr int64 mostForOne = 86; // three bytes stand for 256
    check( size <= std::min<int64>( mostForOne * inA.size(), std::numeric_limits<int32>::max() ) );
    const uint8 escape = in[4];
    in += headerSize;

    outA.size( int32( size ) );
    uint8 *out = outA.begin(), *const outEnd = outA.end();
    while( out < outEnd )
    {
        check( in < inEnd );
        const uint8 token = *in++;
        if( token != escape )
        {
            *out++ = token;
            continue;
        }
        // The two bytes must be there before the first is read. It is the length less one, so the
        // room left has to be greater: with 3 bytes left a 2 fits and a 3 does not.
        check( inEnd - in >= 2 && outEnd - out > in[0] );
        out = std::fill_n( out, in[0] + 1, in[1] );
        in += 2;
    }
    if( !vpi_sumFits( outA, in, inEnd ) )
        ert_raiseError( "%s:\nchecksum error", signature );
}

ebs_ByteArr vpi_rlEncode( const ebs_ByteArr& inA )
{
    ebs_ByteArr out;
    vpi_rlEncode( inA, out );
    return out;
}

ebs_ByteArr vpi_rlDecode( const ebs_ByteArr& inA )
{
    ebs_ByteArr out;
    vpi_rlDecode( inA, out );
    return out;
}
