/*
 * Tests how bitmaps are turned into picture files and back. Most tests go round in memory:
 * bitmapOf makes a bitmap with a known pattern, written gives the bytes of a file, and readFrom
 * makes a bitmap of such bytes. The helpers bmp and tiff put files together number by number, for
 * layouts that need checking apart from the writers, such as 4-bit pixels, a gap before the pixels
 * or big-endian numbers. Refusals are recognised by the text of the error or of the warning on
 * stderr. The last test feeds shortened and altered files to the readers.
 */
#include "ebs_testing.h"
#include "egr_BitmapObj.h"
#include "egr_lib.h"
#include "egr_PictureFiles.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::HasSubstr;

using egr_PictureFiles = ebs_testing::Library<egr_init>;

// The pattern differs from pixel to pixel and from channel to channel, so that swapped rows,
// columns or colours show up. Pixel (1, 0) is 37 * 0x010203 = 0x254A6F; a grey bitmap keeps the
// low byte of it, 0x6F. The upper byte stays 0, also for egr_LONG_ARGB.
static egr_BitmapObj bitmapOf( egr_PixelType typeA, int32 widthA, int32 heightA, int32 alignmentA = 2 )
{
    egr_BitmapObj bitmap;
    bitmap.egr_Bitmap::size( typeA, widthA, heightA, alignmentA );
    // Clears the bytes that pad the rows as well, which setPixel does not reach.
    std::fill( bitmap.begin(), bitmap.end(), 0 );
    for( int32 y = 0; y < heightA; ++y )
        for( int32 x = 0; x < widthA; ++x )
            bitmap.setPixel( x, y, uint32( 37 * x + 59 * y + 3 * x * y ) * 0x010203 & 0xFFFFFF );
    return bitmap;
}

static std::string written( const egr_BitmapObj& bitmapA, esm_IOType ioTypeA )
{
    return ebs_testing::written( bitmapA, ioTypeA );
}

static egr_BitmapObj readFrom( const std::string& bytesA, esm_IOType ioTypeA )
{
    egr_BitmapObj bitmap;
    // The length is passed along, since the bytes of a picture may contain zeros.
    esm_InMemStream in( bytesA.data(), int64( bytesA.size() ), ioTypeA );
    bitmap.read( in );
    return bitmap;
}

// Numbers as the files hold them.
static std::string little( uint32 valueA, int32 bytesA = 4 )
{
    std::string text;
    // Lowest byte first, the cast cutting off the rest: 0x0102 in two bytes gives 02 01.
    for( int32 i = 0; i < bytesA; ++i )
        text += char( valueA >> 8 * i );
    return text;
}

// Writes and reads back both kinds of bitmap in six formats. Widths 1 to 4 go through the possible
// remainders of a row length divided by four, which matters where rows are padded; width 0 comes
// with height 0 and stands for the empty bitmap.
TEST_F( egr_PictureFiles, KeepGreyAndColoredBitmaps )
{
    for( const esm_IOType ioType : { esm_IO_BMP, esm_IO_TIFF, esm_IO_PGM, esm_IO_PPM, esm_IO_BINARY, esm_IO_ASCII } )
        for( const egr_PixelType type : { egr_BYTE_GRAY, egr_LONG_RGB } )
            for( const int32 width : { 1, 2, 3, 4, 0 } )
            {
                // PGM holds grey pixels alone and PPM coloured ones alone; the refusal of the
                // other kind has a test of its own below.
                if( ( ioType == esm_IO_PGM && type != egr_BYTE_GRAY ) ||
                    ( ioType == esm_IO_PPM && type != egr_LONG_RGB ) )
                    continue;
                const egr_BitmapObj bitmap = bitmapOf( type, width, width ? 5 : 0 );
                const egr_BitmapObj back = readFrom( written( bitmap, ioType ), ioType );
                // The cast selects the comparison that ebs_Object declares.
                EXPECT_TRUE( static_cast<const ebs_Object&>( back ) == bitmap )
                    << ioType << " " << type << " " << width;
            }
}

// Pins the exact lengths and some bytes, which a round trip would not notice if writer and reader
// were wrong in the same way.
TEST_F( egr_PictureFiles, HaveTheSizesOfTheirFormats )
{
    const egr_BitmapObj gray = bitmapOf( egr_BYTE_GRAY, 3, 2 ), colors = bitmapOf( egr_LONG_RGB, 1, 4 );
    // 8 bytes of header, 2 for the number of entries, 9 entries of 12 and 4 for the next directory
    // make 122; then come 3 * 2 pixels.
    EXPECT_EQ( written( gray, esm_IO_TIFF ).size(), 122u + 6 );
    // A tenth entry makes it 134. Four pixels of three bytes follow, then three 16-bit numbers
    // with the bits per sample.
    EXPECT_EQ( written( colors, esm_IO_TIFF ).size(), 134u + 12 + 6 );
    // 54 bytes of headers and 256 palette entries of four bytes make 1078; each of the two rows of
    // 3 bytes is padded to 4.
    EXPECT_EQ( written( gray, esm_IO_BMP ).size(), 1078u + 8 );
    // The file's size stands at byte 2. A pixel of 3 bytes is padded to a row of 4, and there are
    // four rows.
    EXPECT_EQ( written( colors, esm_IO_BMP ).substr( 2, 4 ), little( 54 + 4 * 4 ) );
    EXPECT_EQ( written( gray, esm_IO_PGM ), "P5\n#\n3 2\n255\n" + std::string( "\0\x6F\xDE\xB1\x29\xA1", 6 ) );
    EXPECT_EQ( written( colors, esm_IO_PPM ).substr( 0, 13 ), "P6\n#\n1 4\n255\n" );

    // A 32-bit bitmap loses its alpha byte and gives the same 24-bit file as egr_LONG_RGB.
    const std::string alpha = written( bitmapOf( egr_LONG_ARGB, 3, 2 ), esm_IO_BMP );
    EXPECT_EQ( alpha, written( bitmapOf( egr_LONG_RGB, 3, 2 ), esm_IO_BMP ) );

    egr_BitmapObj red = bitmapOf( egr_LONG_RGB, 1, 1 );
    red.setPixel( 0, 0, 0xFF0000 );
    esm_OutMemStream out( esm_IO_BMP );
    egr_Bmp::write8Bit( out, red );
    const egr_BitmapObj back = readFrom( std::string( out.data(), out.data() + out.length() ), esm_IO_BMP );
    EXPECT_EQ( back.pixelType(), egr_BYTE_GRAY );
    // Pure red becomes 76, not the 85 that the plain mean in egr_compose would give: this
    // conversion weights the channels.
    EXPECT_EQ( back.getPixel( 0, 0 ), 76u );
}

// Each row pairs a pixel type with an io type that cannot take it, and a part of the error that
// has to come.
TEST_F( egr_PictureFiles, AreRefusedWhereTheFormatHasNoSuchPixels )
{
    const struct
    {
        egr_PixelType type;
        // Not an esm_IOType, so that a bare number such as 9 can stand in the table; it is cast
        // when used.
        int32 ioType;
        const char* text;
    } cases[] = { { egr_LONG_RGB, esm_IO_PGM, "ERROR.Attempting to write non-greyscale bitmap" },
                  { egr_LONG_ARGB, esm_IO_PPM, "ERROR.Attempting to write improper bitmap" },
                  { egr_LONG_ARGB, esm_IO_TIFF, "egr_Tiff::write: pixel type 'egr_LONG_ARGB' not implemented" },
                  { egr_BIT_MASK, esm_IO_BMP, "'egr_BIT_MASK' is not yet implemented" },
                  { egr_LONG_RGB, esm_IO_JPEG, "not implemented for given io type" },
                  { egr_LONG_RGB, 9, "Creation of LZW image types is diabled" },
                  { egr_LONG_RGB, esm_IO_GIF, "GIF format is not supported yet " },
                  { egr_LONG_RGB, esm_IO_PNG, "PNG format" },
                  { egr_LONG_RGB, esm_IO_PCX, "unsupported io type" } };
    for( const auto& row : cases )
    {
        EXPECT_THAT( raised( [&] { written( bitmapOf( row.type, 2, 2 ), esm_IOType( row.ioType ) ); } ),
                     HasSubstr( row.text ) );
    }
    // The second argument asks for LZW compression, which is refused for a bitmap that could be
    // written without it.
    esm_OutMemStream out( esm_IO_TIFF );
    EXPECT_THAT( raised( [&] { bitmapOf( egr_BYTE_GRAY, 2, 2 ).writeTiff( out, true ); } ),
                 HasSubstr( "bool lzwCmprA ) const:\nCreation of LZW image types is diabled" ) );
    for( const int32 ioType : { 8, 9, 10, 11, 14 } )
        EXPECT_THAT( raised( [&] { readFrom( "GIF89a", esm_IOType( ioType ) ); } ),
                     HasSubstr( "not implemented for" ) );
}

// Builds a BMP from its parts: 14 bytes of file header, 40 of picture header, the palette, a gap
// and the pixels. The pixels have to be passed with their rows already padded to four bytes. A
// negative height, which means that the upper row comes first, goes through uint32 unchanged in
// its bits.
static std::string bmp( int32 widthA, int32 heightA, int32 bitsA, const std::vector<uint32>& paletteA,
                        const std::string& pixelsA, uint32 gapA = 0, uint32 compressionA = 0 )
{
    // The file's size is left 0, and so are the last 20 bytes of the header, among them the number
    // of palette colours. The offset of the pixels counts the gap: three colours and a gap of 6
    // give 54 + 12 + 6 = 72.
    std::string file = "BM" + little( 0 ) + little( 0 ) + little( uint32( 54 + 4 * paletteA.size() + gapA ) ) +
                       little( 40 ) + little( uint32( widthA ) ) + little( uint32( heightA ) ) + little( 1, 2 ) +
                       little( bitsA, 2 ) + little( compressionA ) + std::string( 20, 0 );
    for( const uint32 color : paletteA )
        file += little( color );
    return file + std::string( gapA, 'x' ) + pixelsA;
}

TEST_F( egr_PictureFiles, ReadsBmpsOfOtherPrograms )
{
    // The fourth byte of a palette entry is no part of the colour: 0xFF000001 has to be read as 1.
    const std::vector<uint32> colors = { 0xFF000001, 0x00AABBCC, 7 };
    const struct
    {
        int32 height, bits;
        std::string pixels;
        uint32 gap;
    } cases[] = { { 2, 8, std::string( "\1\2\0\0\0\1\xFF\0", 8 ), 0 },  // fewer colours than eight bits tell
                  { -2, 8, std::string( "\0\1\xFF\0\1\2\0\0", 8 ), 6 }, // upper row first, and a gap before the pixels
                  { 2, 4, std::string( "\x12\0\0\0\x01\xF0\0\0", 8 ), 0 } };
    for( const auto& row : cases )
    {
        const egr_BitmapObj bitmap =
            readFrom( bmp( 3, row.height, row.bits, colors, row.pixels, row.gap ), esm_IO_BMP );
        // All three files hold this picture. In the first, the lower row comes first with the
        // indices 1, 2, 0, then the upper one with 0, 1, 255. The index 255 lies beyond the three
        // colours and gives 0, as does 15 in the 4-bit file.
        const uint32 expected[2][3] = { { 1, 0xAABBCC, 0 }, { 0xAABBCC, 7, 1 } };
        for( int32 y = 0; y < 2; ++y )
            for( int32 x = 0; x < 3; ++x )
                EXPECT_EQ( bitmap.getPixel( x, y ), expected[y][x] ) << row.bits << " " << x << " " << y;
    }
    // Nine pixels of one bit need a second byte. 0x41 is 01000001, so pixel 0 has colour 5 and
    // pixel 1 colour 6; pixel 8 is the top bit of 0x80.
    const egr_BitmapObj bits = readFrom( bmp( 9, 1, 1, { 5, 6 }, std::string( "\x41\x80\0\0", 4 ) ), esm_IO_BMP );
    EXPECT_EQ( bits.getPixel( 0, 0 ), 5u );
    EXPECT_EQ( bits.getPixel( 1, 0 ), 6u );
    EXPECT_EQ( bits.getPixel( 8, 0 ), 6u );
}

TEST_F( egr_PictureFiles, WarnsOfBmpsThatAreNotUnderstood )
{
    const struct
    {
        std::string file;
        const char* text;
    } cases[] = { { bmp( 1, 1, 8, {}, "1234", 0, 1 ), "compressed bitmaps are not supported" },
                  { bmp( 1, 1, 16, {}, "1234" ), "wrong color depth (16)" },
                  { "MB" + bmp( 1, 1, 8, {}, "1234" ).substr( 2 ), "wrong magic number" } };
    for( const auto& row : cases )
    {
        // Has to be paired with GetCapturedStderr before the next row, as only one capture can run
        // at a time.
        testing::internal::CaptureStderr();
        // The bitmap is new and empty, so a width of 0 shows that the reader has left it alone.
        EXPECT_EQ( readFrom( row.file, esm_IO_BMP ).width(), 0 );
        EXPECT_THAT( testing::internal::GetCapturedStderr(), HasSubstr( row.text ) );
    }
}

// The header mixes a small p, comments, a tab and a line end of two bytes; the pixels have to
// begin right at the a.
TEST_F( egr_PictureFiles, ReadsHeadersOfPgmsAsTheyCome )
{
    const egr_BitmapObj bitmap = readFrom( "p5 # a comment\n 3\n# another\n2\t255\r\nabcdef", esm_IO_PGM );
    EXPECT_EQ( bitmap.height(), 2 );
    EXPECT_EQ( bitmap.getPixel( 0, 0 ), uint32( 'a' ) );
    EXPECT_EQ( bitmap.getPixel( 2, 1 ), uint32( 'f' ) );

    // In turn: the kind written as text, a letter where a number should be, three bytes where 3 *
    // 2 are needed, and sizes beyond int32, which have to fail by the check of the length and not
    // by an attempt to allocate.
    const struct
    {
        const char* file;
        const char* text;
    } cases[] = {
        { "P2 3 2 255 a", "not implemented for io type esm_IO_PGM" },
        { "P5 3 x2 255 a", "egr_Pgm::read( esm_InStream& inA, egr_Bitmap& bitmapA ) const ): Corrupt PGM header" },
        { "P5 3 2 255 abc", "elements are announced" },
        { "P5 99999999999 99999999999 255 abc", "elements are announced" } };
    for( const auto& row : cases )
        EXPECT_THAT( raised( [&] { readFrom( row.file, esm_IO_PGM ); } ), HasSubstr( row.text ) );
}

// A TIFF of 2 x 3 grey pixels in two strips, with one entry replaced.
static std::string tiff( bool isBigEndianA, uint32 tagA = 0, uint32 typeA = 0, uint32 countA = 0, uint32 valueA = 0 )
{
    // Turns the little-endian bytes round for a big-endian file, so that both come from the same
    // table.
    const auto number = [=]( uint32 value, int32 bytes )
    {
        std::string text = little( value, bytes );
        if( isBigEndianA )
            std::reverse( text.begin(), text.end() );
        return text;
    };
    // Tag, type, count and value. Two LONGs take eight bytes and don't fit into an entry, so the
    // value 8 of the strip offsets is the place where they stand.
    uint32 entries[][4] = { { 256, 3, 1, 2 }, { 257, 3, 1, 3 }, { 258, 3, 1, 8 }, { 259, 3, 1, 1 },
                            { 262, 3, 1, 1 }, { 273, 4, 2, 8 }, { 278, 3, 1, 2 }, { 279, 4, 2, 8 } };
    // The directory begins at 22: 8 bytes of header, 8 of strip offsets and 6 pixels come before
    // it.
    std::string file = ( isBigEndianA ? "MM" : "II" ) + number( 42, 2 ) + number( 22, 4 );
    file += number( 18, 4 ) + number( 16, 4 ) + "efabcd"; // the lower strip comes first in the file, at 16
    file[18] = 'a', file[19] = 'b', file[20] = 'c', file[21] = 'd', file[16] = 'e', file[17] = 'f';
    file += number( uint32( std::size( entries ) ), 2 );
    for( auto& entry : entries )
    {
        // The default tag 0 matches no entry and leaves the file as it is.
        if( entry[0] == tagA )
            entry[1] = typeA, entry[2] = countA, entry[3] = valueA;
        // A single SHORT fills the first two bytes of the value field. This matters in big-endian
        // files, where a four-byte number would have its low half at the end.
        const bool isShort = entry[1] == 3 && entry[2] == 1;
        file += number( entry[0], 2 ) + number( entry[1], 2 ) + number( entry[2], 4 ) +
                ( isShort ? number( entry[3], 2 ) + number( 0, 2 ) : number( entry[3], 4 ) );
    }
    return file + number( 0, 4 );
}

TEST_F( egr_PictureFiles, ReadsTiffsOfOtherPrograms )
{
    // The strips are stored in reverse, so the letters come out in order only if the strip offsets
    // are followed.
    for( const bool isBigEndian : { false, true } )
    {
        const egr_BitmapObj bitmap = readFrom( tiff( isBigEndian ), esm_IO_TIFF );
        ASSERT_EQ( bitmap.pixelType(), egr_BYTE_GRAY );
        std::string pixels;
        for( int32 i = 0; i < 6; ++i )
            pixels += char( bitmap.getPixel( i % 2, i / 2 ) );
        EXPECT_EQ( pixels, "abcdef" );
    }
    // One strip for all rows: the greatest number, none, or no entry.
    for( const uint32 rows : { 0xFFFFFFFFu, 0u } )
        EXPECT_EQ( readFrom( tiff( false, 278, 4, 1, rows ), esm_IO_TIFF ).getPixel( 0, 0 ), uint32( 'a' ) );

    // Each row replaces one entry of a good file. With one strip offset, for example, two rows per
    // strip cannot reach the third row; a count of 0x7FFFFFFF has to be refused before memory is
    // taken for that many numbers.
    const struct
    {
        uint32 tag, type, count, value;
        const char* text;
    } cases[] = { { 273, 3, 1, 16, "only LONG is supported for strip offset array, type was 3" },
                  { 273, 4, 1, 16, "1 strips cannot hold 3 rows" },
                  { 273, 4, 2, 4000, "offset points to unresolvable position" },
                  { 273, 4, 0x7FFFFFFF, 8, "offset points to unresolvable position" },
                  { 259, 3, 1, 5, "image is compressed using compression type 5" },
                  { 262, 3, 1, 0, "interpretation type (0) not implemented" },
                  { 262, 3, 1, 3, "wrong number of palette entries (0)" },
                  { 258, 3, 1, 4, "different color depth, 4 != 8" },
                  { 256, 4, 1, 0x80000000, "cannot hold a picture" },
                  { 257, 4, 1, 60000, "cannot hold a picture" } };
    for( const auto& row : cases )
        EXPECT_THAT( raised( [&] { readFrom( tiff( false, row.tag, row.type, row.count, row.value ), esm_IO_TIFF ); } ),
                     HasSubstr( row.text ) );
}

// Expects nothing of the results: an error, a warning or a wrong picture will do, as long as the
// readers neither crash nor hang.
TEST_F( egr_PictureFiles, SurviveDamage )
{
    const struct
    {
        esm_IOType ioType;
        std::string file;
    } files[] = { { esm_IO_BMP, written( bitmapOf( egr_LONG_RGB, 5, 4 ), esm_IO_BMP ) },
                  { esm_IO_BMP, bmp( 3, 2, 4, { 1, 2, 3 }, "12345678" ) },
                  { esm_IO_TIFF, written( bitmapOf( egr_LONG_RGB, 5, 4 ), esm_IO_TIFF ) },
                  { esm_IO_TIFF, tiff( true ) },
                  { esm_IO_PGM, written( bitmapOf( egr_BYTE_GRAY, 5, 4 ), esm_IO_PGM ) },
                  { esm_IO_PPM, written( bitmapOf( egr_LONG_RGB, 5, 4 ), esm_IO_PPM ) } };
    testing::internal::CaptureStderr(); // warnings
    for( const auto& row : files )
    {
        // Every length short of the whole file, the empty one included.
        for( size_t size = 0; size < row.file.size(); ++size )
            raised( [&] { readFrom( row.file.substr( 0, size ), row.ioType ); } );
        // A fixed start makes the same damage in every run, so a failure can be repeated.
        uint32 random = 1;
        for( int32 i = 0; i < 3000; ++i )
        {
            random = random * 1664525 + 1013904223;
            std::string bad = row.file;
            // Values at the edges of a signed and an unsigned byte, and one that varies; they take
            // turns with i.
            const int8 extremes[] = { 0, 127, -128, -1, int8( random >> 24 ) };
            // Changes one byte among the first 160, where headers and directories lie, rather than
            // spending the tries on pixels.
            bad[( random >> 4 ) % std::min<size_t>( bad.size(), 160 )] = extremes[i % std::size( extremes )];
            raised( [&] { readFrom( bad, row.ioType ); } );
        }
    }
    testing::internal::GetCapturedStderr();
}
