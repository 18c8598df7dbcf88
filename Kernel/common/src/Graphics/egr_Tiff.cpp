/*
 * Reads and writes uncompressed TIFF files. Reader loads the stream into memory up to the end of
 * the picture and collects the directory, after which egr_Tiff::read asks it for values by tag.
 * Samples, colours, sizes and strips are checked before the bitmap is sized, and each row is
 * checked against the file as it is fetched. Writing works out all offsets beforehand, since the
 * directory goes out before the pixels, and needs no seeking in the stream.
 */
#include "ebs_ByteArr.h"
#include "egr_Bitmap.h"
#include "egr_PictureFiles.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <cstring>
#include <map>
#include <vector>

namespace
{

enum Tag : uint16
{
    IMAGE_WIDTH = 256,
    IMAGE_LENGTH = 257,
    BITS_PER_SAMPLE = 258,
    COMPRESSION = 259,
    PHOTOMETRIC = 262,
    STRIP_OFFSETS = 273,
    SAMPLES_PER_PIXEL = 277,
    ROWS_PER_STRIP = 278,
    STRIP_BYTE_COUNTS = 279,
    PLANAR_CONFIGURATION = 284,
    COLOR_MAP = 320,
    END_OF_DATA = 37502 // our own: where the picture ends, so that more may follow in the stream
};

// The types that values can be read in, with two and four bytes for each number.
enum egr_TiffType : uint16
{
    SHORT = 3,
    LONG = 4
};

// egr_Tiff::read accepts the range from the first to the last of these, so they have to stay
// without gaps.
enum Photometric : uint32
{
    BLACK_IS_ZERO = 1,
    RGB = 2,
    PALETTE = 3
};

struct egr_TiffEntry
{
    uint16 type = 0;
    uint32 count = 0;
    uint32 valueOffset = 0; // where the value stands in the file, or its offset if it takes more than four bytes
};

// The header is the byte order, the number 42 and the offset of the directory; an entry is tag and
// type with two bytes each, count and value with four.
constexpr uint32 headerSize = 8, entrySize = 12;

// A file in memory and the places that its directory names.
class Reader
{
public:
    // The byte order has to be known before shortAt or longAt is used, so it is taken from the
    // first byte alone.
    explicit Reader( esm_InStream& inA ) : inE( inA )
    {
        readTo( headerSize );
        const uint8 order = bytesE[0];
        isBigEndianE = order == 'M';
        if( ( order != 'I' && order != 'M' ) || shortAt( 2 ) != 42 )
            ert_raiseError( "egr_Tiff::readHeader: wrong magic number, file is not in TIFF format" );
        readDirectory( longAt( 4 ) );
    }

    // The first number of an entry, or missingA without one. Taking element 0 is possible even for
    // a count of 0, since values returns at least one number.
    uint32 value( Tag tagA, uint32 missingA ) const { return has( tagA ) ? values( tagA )[0] : missingA; }
    bool has( Tag tagA ) const { return entriesE.count( tagA ); }
    // The tag has to be present: ask has first, as at throws otherwise.
    egr_TiffType typeOf( Tag tagA ) const { return egr_TiffType( entriesE.at( tagA ).type ); }

    // All numbers of an entry, widened to 32 bits. A count of 0 gives a single 0.
    std::vector<uint32> values( Tag tagA ) const
    {
        const egr_TiffEntry& entry = entriesE.at( tagA );
        const uint32 size = entry.type == SHORT ? 2 : 4;
        if( entry.type != SHORT && entry.type != LONG )
            ert_raiseError( "int32 egr_Tiff::getTypeLength( egr_TiffType typeA ): unhandled data type (%d) detected, "
                            "detected type length may be wrong",
                            entry.type );
        // In 64 bits, as a count from the file can be up to 2^32 - 1.
        const int64 bytes = int64( entry.count ) * size;
        // Up to four bytes stand in the entry itself; beyond that, the entry holds their offset.
        // Two SHORTs are in place, two LONGs are elsewhere.
        const uint32 offset = bytes > 4 ? longAt( entry.valueOffset ) : entry.valueOffset;
        // Checks the whole range before the vector is made, so a false count cannot ask for more
        // memory than the file's size justifies.
        at( offset, std::max<int64>( bytes, 1 ) );
        std::vector<uint32> values( std::max( entry.count, 1u ) );
        for( size_t i = 0; i < entry.count; ++i )
            values[i] = size == 2 ? shortAt( uint32( offset + 2 * i ) ) : longAt( uint32( offset + 4 * i ) );
        return values;
    }

    // The one way to the bytes for offsets from the file. The sum is formed in 64 bits and cannot
    // wrap round. The pointer is meant for use once the constructor is done, as readTo may move
    // the bytes while they grow.
    const uint8* at( uint32 offsetA, int64 sizeA ) const
    {
        if( offsetA + sizeA > bytesE.size() )
            ert_raiseError(
                "void egr_Tiff::memSeek( int32 offsetA ): offset points to unresolvable position:\n    offset "
                "                = %u\n    size of the file       = %d\n",
                offsetA, bytesE.size() );
        return bytesE.data() + offsetA;
    }
    int32 size() const { return bytesE.size(); }

private:
    uint32 shortAt( uint32 offsetA ) const
    {
        const uint8* const bytes = at( offsetA, 2 );
        return isBigEndianE ? bytes[0] << 8 | bytes[1] : bytes[1] << 8 | bytes[0];
    }
    uint32 longAt( uint32 offsetA ) const
    {
        // Checks all four bytes at once, so that offsetA + 2 below cannot wrap round at the upper
        // end of uint32.
        at( offsetA, 4 );
        const uint32 first = shortAt( offsetA ), second = shortAt( offsetA + 2 );
        return isBigEndianE ? first << 16 | second : second << 16 | first;
    }

    // Makes sure that the bytes before endA are in memory. It reads on from where it stopped, so
    // that places in bytesE equal offsets in the file; an end that has been reached already
    // changes nothing.
    void readTo( int64 endA )
    {
        const int32 old = bytesE.size();
        if( endA <= old )
            return;
        // Asked before the array grows, so that an offset beyond the stream fails without taking
        // memory.
        inE.covers( endA - old, 1 );
        if( endA != int32( endA ) )
            inE.parseError( "the file is too large" );
        bytesE.size( int32( endA ), true );
        if( inE.readBytes( bytesE.data() + old, endA - old ) != endA - old )
            inE.parseError( "the file ends early" );
    }

    // Loads the directory in steps, as its length is known only after its first two bytes. What
    // lies before it in the file is loaded along with it.
    void readDirectory( uint32 offsetA )
    {
        if( offsetA < headerSize )
            inE.parseError( "the directory of the file would begin at byte %u", offsetA );
        readTo( int64( offsetA ) + 2 );
        // Cannot overflow: readTo has refused offsets beyond int32, and 65535 entries of 12 bytes
        // add less than a million.
        const uint32 count = shortAt( offsetA ), first = offsetA + 2, next = first + count * entrySize;
        readTo( int64( next ) + 4 );
        // Notes where each value stands without looking at it, so unknown tags and types do no
        // harm unless asked for. If a tag comes twice, the later entry counts.
        for( uint32 entry = first; entry < next; entry += entrySize )
            entriesE[shortAt( entry )] = { uint16( shortAt( entry + 2 ) ), longAt( entry + 4 ), entry + 8 };
        if( const uint32 another = longAt( next ) )
            ert_raiseError(
                "void egr_Tiff::read( esm_InStream& inA, egr_Bitmap& bitmapA ): stream contains more than one "
                "image file directory (%d) and is most probably messed up",
                int32( another ) );
        // With our own tag, reading stops at the end of the picture and the stream stays usable
        // for what follows. Other files don't tell their end, so all the rest is taken.
        readTo( has( END_OF_DATA ) ? longAt( entriesE[END_OF_DATA].valueOffset ) : bytesE.size() + inE.bytesLeft() );
    }

    esm_InStream& inE;
    ebs_ByteArr bytesE;
    bool isBigEndianE = false;
    std::map<uint16, egr_TiffEntry> entriesE;
};

// Lets through one or three samples of eight bits, uncompressed and, if there are three, with the
// colours of a pixel side by side.
void checkSamples( const Reader& readerA )
{
    // Without the entry, a pixel has one bit, which the check below refuses.
    const std::vector<uint32> bits =
        readerA.has( BITS_PER_SAMPLE ) ? readerA.values( BITS_PER_SAMPLE ) : std::vector<uint32>{ 1 };
    if( bits.size() != 1 && bits.size() != 3 )
        ert_raiseError( "egr_Tiff::parseEntry: unhandled number of bits per sample entries (%d)",
                        int32( bits.size() ) );
    if( bits.size() == 1 && bits[0] != 8 )
        ert_raiseError( "egr_Tiff::parseEntry: image has different color depth, %d != %d", int32( bits[0] ), 8 );
    for( size_t i = 0; i < bits.size(); ++i )
        if( bits[i] != 8 )
            ert_raiseError( "egr_Tiff::parseEntry: different color depth in components of 24-bit bitmap, component: %d "
                            "has color depth: %d instead of %d",
                            int32( i ), int32( bits[i] ), 8 );
    const uint32 compression = readerA.value( COMPRESSION, 1 );
    if( compression != 1 )
        ert_raiseError( "egr_Tiff::parseEntry: image is compressed using compression type %d", int32( compression ) );
    if( bits.size() == 3 && readerA.value( PLANAR_CONFIGURATION, 1 ) != 1 )
        ert_raiseError( "egr_Tiff::parseEntry: the colors of the image are stored one after the other" );
}

// The file holds 256 reds, then the greens, then the blues, with 16 bits each. The upper eight
// bits are kept: a red of 0x1234 gives 0x12. A missing table is reported as one with 0 entries.
std::vector<uint32> readPalette( const Reader& readerA )
{
    const std::vector<uint32> values = readerA.has( COLOR_MAP ) ? readerA.values( COLOR_MAP ) : std::vector<uint32>();
    if( values.size() != 3 * 256 )
        ert_raiseError( "egr_Tiff::parseEntry: wrong number of palette entries (%d)", int32( values.size() ) );
    std::vector<uint32> palette( 256 );
    for( int32 i = 0; i < 256; ++i )
        palette[i] = values[i] >> 8 << 16 | values[256 + i] >> 8 << 8 | values[512 + i] >> 8;
    return palette;
}

} // namespace

const ebs_ClassId& egr_Tiff::classId()
{
    return ebs_classIdRecord( 0x2003 );
}

void egr_Tiff::read( esm_InStream& inA, egr_Bitmap& bitmapA )
{
    const Reader reader( inA );
    checkSamples( reader );
    // A missing entry counts as 0, which is refused like any other kind outside the enum.
    const uint32 photometric = reader.value( PHOTOMETRIC, 0 );
    if( photometric < BLACK_IS_ZERO || photometric > PALETTE )
        ert_raiseError( "egr_Tiff::parseEntry: TIFF photometric interpretation type (%d) not implemented",
                        int32( photometric ) );
    const std::vector<uint32> palette = photometric == PALETTE ? readPalette( reader ) : std::vector<uint32>();

    const uint32 width = reader.value( IMAGE_WIDTH, 0 ), height = reader.value( IMAGE_LENGTH, 0 );
    const uint64 rowSize = uint64( width ) * ( photometric == RGB ? 3 : 1 );
    // The second condition catches what the first lets through: a width of 0 with an enormous
    // height, or a product so large that it wraps round in 64 bits. It also keeps both sides
    // within int32 for the casts below.
    if( rowSize * height > uint64( reader.size() ) || std::max( width, height ) > uint32( reader.size() ) )
        inA.parseError( "%i bytes cannot hold a picture of %u x %u pixels", reader.size(), width, height );
    if( !reader.has( STRIP_OFFSETS ) || reader.typeOf( STRIP_OFFSETS ) != LONG )
        ert_raiseError( "parseEntry: only LONG is supported for strip offset array, type was %d",
                        reader.has( STRIP_OFFSETS ) ? reader.typeOf( STRIP_OFFSETS ) : 0 );
    const std::vector<uint32> strips = reader.values( STRIP_OFFSETS );
    // None or 0 means one strip for all rows. The minimum of 1 avoids a division by zero below for
    // a picture without rows.
    const uint32 stated = reader.value( ROWS_PER_STRIP, 0 );
    const uint32 rowsPerStrip = stated ? stated : std::max( height, 1u );
    // The quotient is the index of the last strip: 3 rows with 2 to a strip end in strip 1, so two
    // offsets are needed.
    if( height && ( height - 1 ) / rowsPerStrip >= strips.size() )
        inA.parseError( "%i strips cannot hold %u rows", int32( strips.size() ), height );

    bitmapA.size( photometric == BLACK_IS_ZERO ? egr_BYTE_GRAY : egr_LONG_RGB, int32( width ), int32( height ), 2 );
    std::fill( bitmapA.begin(), bitmapA.end(), 0 ); // also what pads the rows
    for( uint32 y = 0; y < height; ++y )
    {
        // The strip's beginning plus the rows before this one in it. With two rows to a strip and
        // offsets 18 and 16, rows of two bytes begin at 18, 20 and 16.
        const uint64 offset = strips[y / rowsPerStrip] + y % rowsPerStrip * rowSize;
        // A sum beyond 32 bits is held at the greatest uint32, which at refuses; a plain cast
        // could wrap round to a place inside the file.
        const uint8* const row = reader.at( uint32( std::min<uint64>( offset, ~0u ) ), int64( rowSize ) );
        if( photometric == BLACK_IS_ZERO )
            std::copy_n( row, width, bitmapA.row( int32( y ) ) );
        else
            for( uint32 x = 0; x < width; ++x )
                bitmapA.row<uint32>( int32( y ) )[x] =
                    photometric == PALETTE ? palette[row[x]] : row[3 * x] << 16 | row[3 * x + 1] << 8 | row[3 * x + 2];
    }
}

void egr_Tiff::write( esm_OutStream& outA, const egr_Bitmap& bitmapA )
{
    const egr_PixelType pixelType = bitmapA.pixelType();
    if( pixelType != egr_BYTE_GRAY && pixelType != egr_LONG_RGB )
        ert_raiseNotImplementedError( "egr_Tiff::write: pixel type '%s' not implemented",
                                      egr_string( pixelType ).text() );
    const bool isGray = pixelType == egr_BYTE_GRAY;
    const uint32 width = uint32( bitmapA.width() ), height = uint32( bitmapA.height() ), samples = isGray ? 1 : 3;
    // Has to equal the number of calls of entry below, because the offsets of the pixels follow
    // from it. Grey files go without SAMPLES_PER_PIXEL.
    const uint32 entries = isGray ? 9 : 10;
    // A grey bitmap of 3 x 2 has its pixels at 8 + 2 + 9 * 12 + 4 = 122, and they end at 128.
    const uint32 data = headerSize + 2 + entries * entrySize + 4, behind = data + samples * width * height;

    outA.write( "II" );
    outA.write( uint16( 42 ) );
    outA.write( headerSize ); // where the directory begins
    outA.write( uint16( entries ) );
    // Writes the value with four bytes for a SHORT too; in little-endian order its two bytes come
    // first, where a reader looks for them.
    const auto entry = [&outA]( Tag tagA, egr_TiffType typeA, uint32 valueA, uint32 countA = 1 )
    {
        outA.write( uint16( tagA ) );
        outA.write( uint16( typeA ) );
        outA.write( countA );
        outA.write( valueA );
    };
    // The format wants the entries in ascending order of their tags.
    entry( IMAGE_WIDTH, LONG, width );
    entry( IMAGE_LENGTH, LONG, height );
    // Three SHORTs take six bytes and don't fit into the entry, so coloured files store them
    // behind the pixels and give the offset here.
    entry( BITS_PER_SAMPLE, SHORT, isGray ? 8 : behind, samples );
    entry( COMPRESSION, SHORT, 1 );
    entry( PHOTOMETRIC, SHORT, isGray ? BLACK_IS_ZERO : RGB );
    entry( STRIP_OFFSETS, LONG, data );
    if( !isGray )
        entry( SAMPLES_PER_PIXEL, SHORT, samples );
    entry( ROWS_PER_STRIP, LONG, height );
    entry( STRIP_BYTE_COUNTS, LONG, behind - data );
    // Coloured files end six bytes later, after the three sample sizes. Reader uses this value to
    // know where to stop.
    entry( END_OF_DATA, LONG, isGray ? behind : behind + 6 );
    outA.write( uint32( 0 ) ); // no further directory

    // Its size is that of a row without padding. Grey rows use just the size and are written from
    // the bitmap.
    std::vector<uint8> row( samples * width );
    for( uint32 y = 0; y < height; ++y )
    {
        for( uint32 x = 0; !isGray && x < width; ++x )
            for( uint32 sample = 0; sample < 3; ++sample )
                row[3 * x + sample] = uint8( bitmapA.row<uint32>( int32( y ) )[x] >> ( 16 - 8 * sample ) );
        outA.writeBytes( isGray ? bitmapA.row( int32( y ) ) : row.data(), int64( row.size() ) );
    }
    // The bits per sample that the entry above points to; they have to come directly after the
    // pixels.
    for( uint32 sample = 0; !isGray && sample < 3; ++sample )
        outA.write( uint16( 8 ) );
}
