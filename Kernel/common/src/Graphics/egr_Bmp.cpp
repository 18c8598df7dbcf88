/*
 * Reads and writes uncompressed BMP files. Reading takes the header, refuses what is not supported
 * with a warning, takes the palette and then fills the bitmap row by row; the order matters, as
 * the stream is only read forwards. Files with a full grey palette become grey bitmaps and all
 * others egr_LONG_RGB. Writing goes through one function for both depths, which puts out the same
 * header fields, a grey palette if needed, and the rows from bottom to top.
 */
#include "ebs_RGBByte.h"
#include "egr_Bitmap.h"
#include "egr_PictureFiles.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <vector>

namespace
{

// The sum of the fields of Header as they stand in the file, 14 bytes before the info header and
// 40 in it. It is not the size of the struct, which the compiler may pad.
constexpr int32 headerSize = 54;
constexpr int32 infoSize = 40;

// The defaults describe a file as it is written, and reading overwrites them. One list of fields
// serves both directions, so its order is the order in the file, and each field's type sets how
// many bytes it takes.
struct Header
{
    // Calls workA with each field in turn.
    template<class Work>
    void fields( const Work& workA )
    {
        workA( magic );
        workA( fileSize );
        workA( reserved );
        workA( dataOffset );
        workA( size );
        workA( width );
        workA( height );
        workA( planes );
        workA( bitsPerPixel );
        workA( compression );
        for( uint32& other : others )
            workA( other );
    }
    uint16 magic = 0x4D42; // BM
    uint32 fileSize = 0;
    uint32 reserved = 0;
    uint32 dataOffset = headerSize;
    uint32 size = infoSize;
    int32 width = 0;
    int32 height = 0; // negative when the upper row comes first
    uint16 planes = 1;
    uint16 bitsPerPixel = 24;
    uint32 compression = 0;
    uint32 others[5] = {}; // image size, resolutions, colours
};

// Rows take up a multiple of four bytes.
int64 bytesPerRow( int64 widthA, int32 bitsPerPixelA )
{
    // Three pixels of 24 bits are 72 bits: 103 / 32 gives 3 words, thus 12 bytes. The 64-bit width
    // keeps the product from overflowing.
    return ( widthA * bitsPerPixelA + 31 ) / 32 * 4;
}

// Whether the file is one of those that are read; what is wrong goes out as a warning.
bool isReadable( const Header& headerA )
{
    const char* const signature = "void egr_Bmp::read( esm_InStream& inA, egr_Bitmap& bitmapA )";
    // The default header supplies the expected number. Only the first fault found is reported.
    if( headerA.magic != Header().magic )
        ert_printMessage( "%s: wrong magic number, file is not bmp type", signature );
    else if( headerA.size != infoSize )
        ert_printMessage( "%s: wrong size of info header (%d != %d)", signature, int32( headerA.size ), infoSize );
    else if( headerA.planes != 1 )
        ert_printMessage( "%s: more than one color plane (%d)", signature, headerA.planes );
    else if( headerA.compression )
        ert_printMessage( "%s: compressed bitmaps are not supported", signature );
    else
        return true;
    return false;
}

// The colours that stand between the headers and the pixels, as 0x00RRGGBB; those that are missing are black.
std::vector<uint32> readPalette( esm_InStream& inA, const Header& headerA )
{
    // Negative when the offset points into the headers; the clamp below then yields no colours and
    // nothing is skipped.
    const int64 room = int64( headerA.dataOffset ) - headerSize;
    // With an offset of 1078 the room is 1024 bytes, enough for 256 colours at 8 bits. At 4 bits
    // only 16 are taken.
    const int32 count =
        headerA.bitsPerPixel <= 8 ? int32( std::clamp<int64>( room / 4, 0, 1 << headerA.bitsPerPixel ) ) : 0;
    std::vector<uint32> palette( count );
    for( uint32& color : palette )
    {
        inA.read( color );
        // The fourth byte of an entry is no part of the colour and would disturb the comparison in
        // isGray.
        color &= 0xFFFFFF;
    }
    // Skips what is left so that the stream stands at the first pixel. The test for the end stops
    // a huge offset from looping on.
    for( int64 i = 4LL * count; i < room && !inA.eof(); ++i )
        inA.get();
    return palette;
}

// The order of the levels does not matter, since pixels are looked up in the palette and not taken
// as levels. Smaller palettes do not count, so a black and white picture of single bits becomes
// egr_LONG_RGB.
bool isGray( const std::vector<uint32>& paletteA )
{
    return paletteA.size() == 256 && std::all_of( paletteA.begin(), paletteA.end(),
                                                  []( uint32 color ) { return color == ( color & 255 ) * 0x010101; } );
}

uint32 colorAt( const uint8* rowA, int32 xA, int32 bitsPerPixelA, const std::vector<uint32>& paletteA )
{
    // Blue comes first in the file, which gives 0xRRGGBB.
    if( bitsPerPixelA == 24 )
        return rowA[3 * xA] | rowA[3 * xA + 1] << 8 | rowA[3 * xA + 2] << 16;
    const int32 perByte = 8 / bitsPerPixelA; // the leftmost pixel stands in the upper bits
    // At 4 bits pixel 2 is in byte 1 shifted by 4, and pixel 3 is in the same byte shifted by 0.
    const uint32 index =
        rowA[xA / perByte] >> ( perByte - 1 - xA % perByte ) * bitsPerPixelA & ( ( 1 << bitsPerPixelA ) - 1 );
    // A file may hold indices beyond its palette; they are black.
    return index < paletteA.size() ? paletteA[index] : 0;
}

} // namespace

const ebs_ClassId& egr_Bmp::classId()
{
    return ebs_classIdRecord( 0x2002 );
}

void egr_Bmp::read( esm_InStream& inA, egr_Bitmap& bitmapA )
{
    Header header;
    header.fields( [&inA]( auto& field ) { inA.read( field ); } );
    if( !isReadable( header ) )
        return;
    const std::vector<uint32> palette = readPalette( inA, header );
    const int32 bits = header.bitsPerPixel;
    // Has to come before any pixel is looked up: colorAt divides by the pixels per byte, which
    // would be 0 for a depth such as 16. The bitmap is still unchanged on return.
    if( bits != 1 && bits != 4 && bits != 8 && bits != 24 )
    {
        ert_printMessage(
            "esm_InStream& egr_Bmp::read24Bit( esm_InStream& inA, egr_Bitmap& bitmapA ): wrong color depth "
            "(%d)",
            bits );
        return;
    }
    const bool isTopDown = header.height < 0;
    // In 64 bits, because the lowest int32 has no positive counterpart; the check below then
    // refuses that height.
    const int64 height = std::abs( int64( header.height ) ), rowSize = bytesPerRow( header.width, bits );
    if( header.width < 0 || height != int32( height ) )
        inA.parseError( "a picture cannot have %i x %i pixels", header.width, header.height );
    // A width of 0 gives empty rows, which count as one byte here.
    inA.covers( height, std::max<int64>( rowSize, 1 ) );

    bitmapA.size( isGray( palette ) ? egr_BYTE_GRAY : egr_LONG_RGB, header.width, int32( height ), 2 );
    std::fill( bitmapA.begin(), bitmapA.end(), 0 ); // also what pads the rows
    std::vector<uint8> row( rowSize );
    for( int32 y = 0; y < bitmapA.height(); ++y )
    {
        if( inA.readBytes( row.data(), rowSize ) != rowSize )
            inA.parseError( "the picture ends early" );
        for( int32 x = 0; x < header.width; ++x ) // grey levels take the low byte
            bitmapA.setPixel( x, isTopDown ? y : bitmapA.height() - 1 - y, colorAt( row.data(), x, bits, palette ) );
    }
}

// A grey level or three colours for each pixel.
static void writeFile( esm_OutStream& outA, const egr_Bitmap& bitmapA, bool isGrayA )
{
    const egr_PixelType type = bitmapA.pixelType();
    if( type == egr_BIT_MASK )
        ert_raiseNotImplementedError( "esm_OutStream& egr_Bmp::write%iBit( esm_OutStream& outA, const egr_Bitmap& "
                                      "bitmapA ): pixel type '%s' is not yet implemented",
                                      isGrayA ? 8 : 24, egr_string( type ).text() );
    const int32 paletteSize = isGrayA ? 256 : 0;
    Header header;
    header.width = bitmapA.width();
    header.height = bitmapA.height();
    header.bitsPerPixel = isGrayA ? 8 : 24;
    // The pixels follow the palette, at 54 + 1024 = 1078 for grey levels and at 54 for colours.
    header.dataOffset = headerSize + 4 * paletteSize;
    const int64 rowSize = bytesPerRow( header.width, header.bitsPerPixel );
    header.fileSize = uint32( header.dataOffset + rowSize * header.height );
    header.fields( [&outA]( auto& field ) { outA.write( field ); } );
    // Each index stands for its own grey level, so pixels can be written as levels, and reading
    // recognises the file as grey.
    for( int32 i = 0; i < paletteSize; ++i )
        outA.write( uint32( i * 0x010101 ) );

    // Starts as zeros, and the bytes that pad the row are never set afterwards, so they go out as
    // zeros.
    std::vector<uint8> row( rowSize );
    // A positive height in the header promises the lowest row first.
    for( int32 y = header.height; y--; )
    {
        for( int32 x = 0; x < header.width; ++x )
        {
            ebs_RGBByte color;
            uint8 alpha;
            // The alpha channel is dropped, as neither depth has room for it.
            egr_decompose( type, bitmapA.getPixel( x, y ), color.r, color.g, color.b, alpha );
            if( isGrayA )
                row[x] = color.gray();
            else
            {
                row[3 * x] = color.b;
                row[3 * x + 1] = color.g;
                row[3 * x + 2] = color.r;
            }
        }
        outA.writeBytes( row.data(), rowSize );
    }
}

void egr_Bmp::write( esm_OutStream& outA, const egr_Bitmap& bitmapA )
{
    writeFile( outA, bitmapA, bitmapA.pixelType() == egr_BYTE_GRAY );
}

// Colours are reduced to their grey level.
void egr_Bmp::write8Bit( esm_OutStream& outA, const egr_Bitmap& bitmapA )
{
    writeFile( outA, bitmapA, true );
}

void egr_Bmp::write24Bit( esm_OutStream& outA, const egr_Bitmap& bitmapA )
{
    writeFile( outA, bitmapA, false );
}
