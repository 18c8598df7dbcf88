#include "vpi_huffman.h"

#include "vpi_checksum.h"

#include <limits>

// A stream is the number of bytes, the number of values less one, the tree, the codes, and the sum of the bytes. The
// tree is a table of two entries for each inner node, the root first, and a bit for each entry that is a value.

static constexpr int32 headerSize = 5;

namespace
{

struct Entry
{
    uint8 value; // or the number of the inner node
    bool isLeaf;
};

struct Code
{
    uint64 bits; // from the root on, the first one lowest
    int32 length;
};

// The counts bound the depth: 2^31 bytes give no code longer than 45 bits.
class Encoder
{
public:
    explicit Encoder( const ebs_ByteArr& inA )
    {
        for( int32 i = 0; i < inA.size(); ++i ) // runs of one value would wait for its own count
            ++countsE[i & 3][inA.data()[i]];
        for( int32 value = 0; value < 256; ++value )
        {
            for( int32 i = 1; i < 4; ++i )
                countsE[0][value] += countsE[i][value];
            if( countsE[0][value] )
                leavesE[leafCountE++] = uint64( countsE[0][value] ) << 8 | uint64( value );
        }
    }
    int32 valueCount() const { return leafCountE; }
    uint8 firstValue() const { return uint8( leavesE[0] ); }
    int32 entryCount() const { return 2 * leafCountE - 2; }
    int64 codeBits() const
    {
        int64 bits = 0;
        for( int32 value = 0; value < 256; ++value )
            bits += int64( countsE[0][value] ) * codesE[value].length;
        return bits;
    }

    // Joins the two nodes that occur least, again and again. New nodes come in the order of their counts, so that the
    // next one is the first of the leaves or of the new nodes; leaves go before equal ones.
    void buildTree()
    {
        std::sort( leavesE, leavesE + leafCountE );
        int64 sums[256];
        int32 leaf = 0, joined = 0;
        const int32 innerCount = leafCountE - 1;
        for( int32 node = 0; node < innerCount; ++node )
        {
            sums[node] = 0;
            for( int32 bit = 0; bit < 2; ++bit )
            {
                const bool isLeaf =
                    leaf < leafCountE && ( joined == node || int64( leavesE[leaf] >> 8 ) <= sums[joined] );
                sums[node] += isLeaf ? int64( leavesE[leaf] >> 8 ) : sums[joined];
                entriesE[2 * ( innerCount - 1 - node ) + bit] = {
                    isLeaf ? uint8( leavesE[leaf++] ) : uint8( innerCount - 1 - joined++ ), isLeaf };
            }
        }
        Code nodeCodes[256] = {};
        for( int32 i = 0; i < entryCount(); ++i )
        {
            const Code& parent = nodeCodes[i / 2];
            const Code code = { parent.bits | uint64( i & 1 ) << parent.length, parent.length + 1 };
            ( entriesE[i].isLeaf ? codesE : nodeCodes )[entriesE[i].value] = code;
        }
    }

    uint8* writeTree( uint8* outA ) const
    {
        uint8* const flags = outA + entryCount();
        const int32 flagBytes = ( entryCount() + 7 ) / 8;
        std::fill_n( flags, flagBytes, uint8( 0 ) );
        for( int32 i = 0; i < entryCount(); ++i )
        {
            outA[i] = entriesE[i].value;
            flags[i / 8] = uint8( flags[i / 8] | entriesE[i].isLeaf << i % 8 );
        }
        return flags + flagBytes;
    }

    // Writes up to 7 bytes behind the last code.
    uint8* writeCodes( const ebs_ByteArr& inA, uint8* outA ) const
    {
        int32 longest = 0;
        for( const Code& code : codesE )
            longest = std::max( longest, code.length );
        return longest <= 18 ? writeGroups<3>( inA, outA ) : writeGroups<1>( inA, outA );
    }

private:
    // So many codes at a time; with up to 7 bits of the ones before they take less than a word.
    template<int32 groupSize>
    uint8* writeGroups( const ebs_ByteArr& inA, uint8* outA ) const
    {
        uint64 pending = 0;
        int32 count = 0;
        const uint8 *in = inA.begin(), *const end = inA.end();
        while( in < end )
        {
            for( int32 i = 0; i < groupSize && in < end; ++i, ++in )
            {
                pending |= codesE[*in].bits << count;
                count += codesE[*in].length;
            }
            std::memcpy( outA, &pending, sizeof pending );
            outA += count / 8;
            pending >>= count & ~7;
            count %= 8;
        }
        return outA + ( count > 0 );
    }

    uint32 countsE[4][256] = {};
    uint64 leavesE[256]; // the count above the value
    int32 leafCountE = 0;
    Entry entriesE[510];
    Code codesE[256] = {};
};

class Decoder
{
public:
    Decoder( const ebs_ByteArr& inA, int32 codesA ) : inE( inA ), bitE( int64( codesA ) * 8 ) {}

    // False when an entry leads out of the tree.
    bool readTree( int32 nodeCountA )
    {
        const uint8* const table = inE.data() + headerSize;
        const uint8* const flags = table + 2 * nodeCountA;
        for( int32 i = 0; i < 2 * nodeCountA; ++i )
        {
            entriesE[i] = { table[i], ( flags[i / 8] >> i % 8 & 1 ) != 0 };
            if( !entriesE[i].isLeaf && entriesE[i].value >= nodeCountA )
                return false;
        }
        fillSteps( 0, 0, 0 );
        pairSteps();
        return true;
    }

    // False when the codes end early.
    bool readCodes( ebs_ByteArr& outA )
    {
        uint8 *out = outA.begin(), *const outEnd = outA.end();
        while( out < outEnd )
        {
            uint64 bits = nextBits();
            const int64 last = bitE + knownBits - stepBits;
            Step step = stepsE[bits % stepCount];
            while( step.count && bitE <= last && outEnd - out > 1 )
            {
                std::copy_n( step.values, 2, out );
                out += step.count;
                bitE += step.length;
                bits >>= step.length;
                step = stepsE[bits % stepCount];
            }
            const bool isLastOrLong = !step.count || outEnd - out == 1;
            if( isLastOrLong && out < outEnd && !readCode( *out++ ) )
                return false;
        }
        return bitE <= int64( inE.size() ) * 8;
    }
    int32 position() const { return int32( ( bitE + 7 ) / 8 ); }

private:
    static constexpr int32 knownBits = 57; // of a word that begins anywhere in a byte
    static constexpr int32 stepBits = 11;
    static constexpr int32 stepCount = 1 << stepBits;
    struct Step // what the next bits begin with: the codes of two values, of one, or a part of a code
    {
        uint8 values[2];
        uint8 count;
        uint8 length;
    };

    void fillSteps( int32 nodeA, int32 codeA, int32 depthA )
    {
        for( int32 bit = 0; bit < 2; ++bit )
        {
            const Entry& entry = entriesE[2 * nodeA + bit];
            const int32 code = codeA | bit << depthA, depth = depthA + 1;
            if( !entry.isLeaf && depth < stepBits )
                fillSteps( entry.value, code, depth );
            else
                for( int32 i = code; i < stepCount; i += 1 << depth )
                    stepsE[i] = { { entry.value }, entry.isLeaf, uint8( depth ) };
        }
    }

    // Adds the second values. Those of smaller numbers, which the bits behind a code are, must still be missing.
    void pairSteps()
    {
        for( int32 i = stepCount - 1; i >= 0; --i )
        {
            Step& step = stepsE[i];
            const Step next = stepsE[i >> step.length];
            if( !step.count || !next.count || step.length + next.length > stepBits )
                continue;
            step.values[1] = next.values[0];
            step.count = 2;
            step.length = uint8( step.length + next.length );
        }
    }

    bool readCode( uint8& valueA )
    {
        Entry entry = { 0, false };
        while( !entry.isLeaf )
        {
            if( bitE / 8 >= inE.size() )
                return false;
            entry = entriesE[2 * entry.value + ( inE.data()[bitE / 8] >> bitE % 8 & 1 )];
            ++bitE;
        }
        valueA = entry.value;
        return true;
    }

    uint64 nextBits() const // with zeros behind the end
    {
        uint64 word = 0;
        const int64 byte = bitE / 8;
        if( byte < inE.size() )
            std::memcpy( &word, inE.data() + byte, size_t( std::min<int64>( sizeof word, inE.size() - byte ) ) );
        return word >> bitE % 8;
    }

    const ebs_ByteArr& inE;
    int64 bitE;
    Entry entriesE[510];
    Step stepsE[stepCount];
};

} // namespace

void vpi_huffmanEncode( const ebs_ByteArr& inA, ebs_ByteArr& outA )
{
    const uint32 size = uint32( inA.size() );
    Encoder encoder( inA );
    const int32 valueCount = encoder.valueCount();
    if( valueCount < 2 )
    {
        outA.size( valueCount ? 6 : 4 );
        std::memcpy( outA.data(), &size, sizeof size );
        if( valueCount )
        {
            outA[4] = 0;
            outA[5] = encoder.firstValue();
        }
        return;
    }

    encoder.buildTree();
    constexpr int32 overrun = 7;
    const int64 codeBytes = ( encoder.codeBits() + 7 ) / 8;
    const int64 outSize =
        headerSize + encoder.entryCount() + ( encoder.entryCount() + 7 ) / 8 + codeBytes + vpi_sumSize;
    if( outSize + overrun > std::numeric_limits<int32>::max() )
        ert_raiseError( "%s:\nencoding error", "void vpi_huffmanEncode( const ebs_ByteArr& inA, ebs_ByteArr& outA )" );
    outA.size( int32( outSize + overrun ) );
    std::memcpy( outA.data(), &size, sizeof size );
    outA[4] = uint8( valueCount - 1 );
    vpi_putSum( inA, encoder.writeCodes( inA, encoder.writeTree( outA.data() + headerSize ) ) );
    outA.size( int32( outSize ) );
}

void vpi_huffmanDecode( const ebs_ByteArr& inA, ebs_ByteArr& outA, int64 limitA )
{
    const auto fail = []( const char* textA )
    {
        ert_raiseError( "%s:\n%s", "void vpi_huffmanDecode( const ebs_ByteArr& inA, ebs_ByteArr& outA, int64 limitA )",
                        textA );
    };
    uint32 size = 0;
    if( inA.size() >= 4 )
        std::memcpy( &size, inA.data(), sizeof size );
    const bool isWhole = inA.size() >= 6 || ( inA.size() == 4 && size == 0 );
    if( !isWhole || size > std::min<int64>( limitA, std::numeric_limits<int32>::max() ) )
        fail( "invalid header" );
    if( size == 0 )
    {
        outA.size( 0 );
        return;
    }

    const int32 nodeCount = inA.data()[4];
    if( nodeCount == 0 )
    {
        outA.size( int32( size ) );
        outA.fill( inA.data()[5] );
        return;
    }
    const int32 codes = headerSize + 2 * nodeCount + ( 2 * nodeCount + 7 ) / 8;
    if( inA.size() < headerSize + 2 * nodeCount )
        fail( "invalid header" );
    if( inA.size() < codes )
        fail( "parse error" );
    Decoder decoder( inA, codes );
    if( !decoder.readTree( nodeCount ) || size > 8 * int64( inA.size() - codes ) )
        fail( "invalid header" );
    outA.size( int32( size ) );
    if( !decoder.readCodes( outA ) )
        fail( "parse error" );
    if( !vpi_sumFits( outA, inA.begin() + decoder.position(), inA.end() ) )
        fail( "checksum error" );
}
