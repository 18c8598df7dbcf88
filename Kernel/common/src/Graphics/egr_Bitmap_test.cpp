/*
 * Checks bitmaps by building small ones, changing them and comparing the result as numbers or as
 * text. bitmapOf makes a cleared bitmap from a list of pixels, and drawn turns grey pixels into
 * letters, so that an expected picture can be read in the source. Conversions run through tables
 * with one pixel per case, and refusals are told by the text of the error raised. The cases also
 * fix the rounding and the clipping that the drawing code has to keep.
 */
#include "ebs_testing.h"
#include "egr_BitmapObj.h"
#include "egr_Graphics.h"
#include "egr_lib.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::ElementsAre;
using testing::HasSubstr;

using egr_Bitmaps = ebs_testing::Library<egr_init>;

// Pixels are listed row by row from the top left. A list that is shorter than the bitmap leaves
// the rest at zero, and rows are padded to four bytes.
static egr_Bitmap bitmapOf( egr_PixelType typeA, int32 widthA, int32 heightA,
                            std::initializer_list<uint32> pixelsA = {} )
{
    egr_Bitmap bitmap;
    bitmap.size( typeA, widthA, heightA, 2 );
    // Sizing leaves the bytes as they are, so without this the pixels not listed and the padding
    // would be arbitrary.
    std::fill( bitmap.begin(), bitmap.end(), 0 );
    int32 i = 0;
    for( const uint32 pixel : pixelsA )
    {
        bitmap.setPixel( i % widthA, i / widthA, pixel );
        ++i;
    }
    return bitmap;
}

// Zero becomes a dot and any other value its character, one line for each row. The tests therefore
// draw with letters as grey levels.
static std::string drawn( const egr_Bitmap& bitmapA )
{
    std::string text;
    for( int32 y = 0; y < bitmapA.height(); ++y )
    {
        for( int32 x = 0; x < bitmapA.width(); ++x )
            text += bitmapA.getPixel( x, y ) ? char( bitmapA.getPixel( x, y ) ) : '.';
        text += "\n";
    }
    return text;
}

TEST_F( egr_Bitmaps, PackTheirRows )
{
    // The row is rounded up to whole bytes and then to the alignment: 9 single bits take 2 bytes,
    // which exponent 2 pads to 4, and 3 pixels of 4 bytes take 12, which exponent 4 pads to 16.
    const struct
    {
        egr_PixelType type;
        int32 width, exponent, bytes;
    } cases[] = { { egr_BYTE_GRAY, 3, 2, 4 }, { egr_BYTE_GRAY, 3, 0, 3 },     { egr_BIT_MASK, 9, 2, 4 },
                  { egr_BIT_MASK, 9, 0, 2 },  { egr_SHORT_565_RGB, 3, 2, 8 }, { egr_LONG_RGB, 3, 4, 16 } };
    egr_Bitmap bitmap;
    for( const auto& row : cases )
    {
        bitmap.size( row.type, row.width, 7, row.exponent );
        EXPECT_EQ( bitmap.bytesPerRow(), row.bytes );
        EXPECT_EQ( bitmap.size(), 7 * row.bytes );
    }
    EXPECT_THAT( raised( [&] { bitmap.size( egr_LONG_RGB, 1, 1, 29 ); } ), HasSubstr( "alignment exponent" ) );
    // 65536 x 65536 pixels of 4 bytes are 2^34 bytes, more than an int32 size can hold, so this
    // has to fail instead of wrapping round to a small number.
    EXPECT_THAT( raised( [&] { bitmap.size( egr_LONG_RGB, 65536, 65536, 2 ); } ), HasSubstr( "Failed to allocate" ) );
    EXPECT_THAT( raised( [&] { bitmap.size( egr_PixelType( 6 ), 1, 1, 2 ); } ),
                 HasSubstr( "invalid type number '6'" ) );
    // The last size that succeeded was 3 pixels wide; the three refused calls must not have
    // changed the layout.
    EXPECT_EQ( bitmap.width(), 3 ); // as it was
    EXPECT_THAT( raised( [] { egr_pixelType( "egr_bit_mask" ); } ), HasSubstr( "invalid string 'egr_bit_mask'" ) );
}

TEST_F( egr_Bitmaps, StoreNoRowsWithoutPixels )
{
    egr_BitmapObj bitmap;
    // Without padding a width of 0 gives rows of 0 bytes. The height must not make the written
    // form grow, whatever its number.
    bitmap.size( egr_BYTE_GRAY, 0, 2000000000, 0 );
    EXPECT_LT( ebs_testing::written( bitmap ).size(), 200u );
}

TEST_F( egr_Bitmaps, ConvertWhenImported )
{
    // Composing a single bit puts the threshold above 128, unlike the import of grey levels below,
    // where 3 already gives 1.
    EXPECT_EQ( egr_compose( egr_BIT_MASK, 128, 128, 128, 0 ), 0u );
    EXPECT_EQ( egr_compose( egr_BIT_MASK, 129, 128, 128, 0 ), 1u );
    // The colour cases show that low bits are dropped and not restored: 0x081008 becomes red 1,
    // green 4 and blue 1, thus 0x0881, and a full 5-bit channel comes back as 0xF8 and not as
    // 0xFF. With alpha, 0x12 is repeated in the three colours.
    const struct
    {
        egr_PixelType from, to;
        bool alpha;
        uint32 pixel, result; // a result of 99 is a refusal
    } cases[] = { { egr_BYTE_GRAY, egr_BIT_MASK, false, 3, 1 },
                  { egr_LONG_RGB, egr_BIT_MASK, false, 0xFF000000, 0 },
                  { egr_LONG_ARGB, egr_BIT_MASK, false, 1, 99 },
                  { egr_LONG_ARGB, egr_BIT_MASK, true, 0x00FFFFFF, 0 },
                  { egr_LONG_ARGB, egr_BIT_MASK, true, 0x01000000, 1 },
                  { egr_BIT_MASK, egr_SHORT_565_RGB, false, 1, 0xFFFFFFFF }, // with its sign
                  { egr_LONG_RGB, egr_SHORT_565_RGB, false, 0x081008, 0x0881 },
                  { egr_SHORT_555_RGB, egr_LONG_RGB, false, 0x7FFF, 0xF8F8F8 },
                  { egr_SHORT_565_RGB, egr_LONG_RGB, false, 0xFFFF, 0xF8FCF8 },
                  { egr_LONG_ARGB, egr_LONG_RGB, false, 0x12345678, 0x12345678 },
                  { egr_LONG_ARGB, egr_LONG_RGB, true, 0x12345678, 0x121212 },
                  { egr_LONG_RGB, egr_BYTE_GRAY, false, 0, 99 },
                  { egr_SHORT_555_RGB, egr_SHORT_565_RGB, false, 0, 99 } };
    for( const auto& row : cases )
    {
        egr_Bitmap bitmap = bitmapOf( row.from, 1, 1, { row.pixel } );
        // The bitmap is its own source here, so the import must read the old pixels before it
        // gives them up.
        const std::string text = raised( [&] { bitmap.import( bitmap, row.to, 2, row.alpha ); } );
        EXPECT_EQ( text == "nothing", row.result != 99 ) << text;
        if( text == "nothing" )
        {
            EXPECT_EQ( bitmap.getPixel( 0, 0 ), row.result ) << row.from << " " << row.to;
        }
    }
}

TEST_F( egr_Bitmaps, DrawWithinThemselves )
{
    egr_Bitmap bitmap = bitmapOf( egr_BYTE_GRAY, 8, 5 );
    // The line rises by a third for each column: 0, 0.33, 0.67 and 1 are rounded to rows 0, 0, 1
    // and 1.
    bitmap.drawLine( 0, 0, 3, 1, 'a' );
    // Given from bottom to top and starting below the bitmap; only rows 2 to 4 can be seen.
    bitmap.drawLine( 7, 9, 7, 2, 'b' );
    bitmap.drawRect( 4, 3, 99, 99, 'c' );
    bitmap.fillRect( -5, 3, 7, 1, 'd' );
    bitmap.drawPixel( 2, 4, 'e' );
    bitmap.drawPixel( 2, 5, 'e' );
    // At the limits of int32 the far edges only come out right when they are added up in 64 bits.
    // Neither call may leave a pixel.
    const int32 least = std::numeric_limits<int32>::min(), most = std::numeric_limits<int32>::max();
    bitmap.fillRect( least, 0, -9, 5, 'x' );
    bitmap.drawRect( most, 0, most, 5, 'x' );
    EXPECT_EQ( drawn( bitmap ), "aa......\n"
                                "..aa....\n"
                                ".......b\n"
                                "dd..cccc\n"
                                "..e.c..b\n" );
    // Target and source share row 1, which must be read before it is overwritten.
    bitmap.move( 0, 0, 4, 2, 1, 1 ); // over itself
    // Of the two columns moved only the left one stays within the bitmap, and it lands in column
    // 7.
    bitmap.move( 6, 2, 2, 3, 1, -1 );
    EXPECT_EQ( drawn( bitmap ), "aa......\n"
                                ".aa.....\n"
                                "...aa..c\n"
                                "dd..ccc.\n"
                                "..e.c..b\n" );

    bitmap = bitmapOf( egr_BYTE_GRAY, 16, 7 );
    bitmap.drawOval( 0, 0, 8, 7, 'o' );
    bitmap.fillOval( 9, 1, 6, 4, 'f' );
    EXPECT_EQ( drawn( bitmap ), "..oooo..........\n"
                                ".o....o...ffff..\n"
                                "o......o.ffffff.\n"
                                "o......o.ffffff.\n"
                                "o......o..ffff..\n"
                                ".o....o.........\n"
                                "..oooo..........\n" );

    egr_Bitmap bits = bitmapOf( egr_BIT_MASK, 8, 1 );
    testing::internal::CaptureStderr();
    bits.fillRect( 0, 0, 8, 1, 1 );
    // The warning alone is not enough: the pixels must be untouched as well.
    EXPECT_EQ( bits[0], 0 );
    EXPECT_THAT( testing::internal::GetCapturedStderr(), HasSubstr( "drawing on 1 bit bitmaps not supported" ) );
}

TEST_F( egr_Bitmaps, DrawOtherBitmaps )
{
    const egr_Bitmap source = bitmapOf( egr_BYTE_GRAY, 3, 2, { 'a', 'b', 'c', 'd', 'e', 'f' } );
    egr_Bitmap bitmap = bitmapOf( egr_BYTE_GRAY, 6, 4 );
    // The target begins outside the bitmap, so only the lower right part of the source, e and f,
    // is seen.
    bitmap.drawBitmap( -1, -1, 3, 2, source, 0, 0, 3, 2 );
    // Two columns stretched over four repeat each of them twice, while the rows keep their height.
    bitmap.drawBitmap( 2, 1, 4, 2, source, 0, 0, 2, 2 );
    bitmap.drawBitmap( 4, 3, 3, 2, source, 0, 0, 3, 2 );
    EXPECT_EQ( drawn( bitmap ), "ef....\n"
                                "..aabb\n"
                                "..ddee\n"
                                "....ab\n" );

    // Grey 128 sets the bit here because its upper bit counts. 0x0421 holds 1 in each channel, and
    // as green gains a bit it becomes 2 there, thus 0x0841.
    const struct
    {
        egr_PixelType from, to;
        uint32 pixel, result;
    } cases[] = { { egr_BYTE_GRAY, egr_BIT_MASK, 128, 1 },
                  { egr_BYTE_GRAY, egr_LONG_ARGB, 7, 0xFF070707 },
                  { egr_BIT_MASK, egr_BYTE_GRAY, 1, 255 },
                  { egr_BIT_MASK, egr_LONG_ARGB, 1, 0xFF000000 },
                  { egr_SHORT_555_RGB, egr_SHORT_565_RGB, 0x0421, 0x0841 },
                  { egr_LONG_ARGB, egr_LONG_ARGB, 0x01020304, 0xFF020304 },
                  { egr_LONG_ARGB, egr_BIT_MASK, 0x80000000, 1 } };
    for( const auto& row : cases )
    {
        egr_Bitmap target = bitmapOf( row.to, 2, 1 );
        // One pixel is stretched over two, as equal sizes and types would be copied bytewise and
        // the alpha of 0x01020304 would not become 0xFF.
        target.drawBitmap( 0, 0, 2, 1, bitmapOf( row.from, 1, 1, { row.pixel } ), 0, 0, 1, 1 );
        EXPECT_EQ( target.getPixel( 1, 0 ), row.result ) << row.from << " " << row.to;
    }
    EXPECT_THAT( raised( [&] { bitmap.drawBitmap( 0, 0, 2, 1, bitmapOf( egr_LONG_RGB, 1, 1 ), 0, 0, 1, 1 ); } ),
                 HasSubstr( "Cannot convert from egr_LONG_RGB to egr_BYTE_GRAY" ) );
}

TEST_F( egr_Bitmaps, BlendOtherBitmaps )
{
    // Stretches two pixels over three and returns four, the last of which lies outside the target
    // and must stay 0.
    const auto blended = []( egr_PixelType type, uint32 first, uint32 last )
    {
        egr_Bitmap bitmap = bitmapOf( type, 4, 1 );
        bitmap.drawBitmapSmooth( 0, 0, 3, 1, bitmapOf( type, 2, 1, { first, last } ), 0, 0, 2, 1 );
        return std::vector<uint32>{ bitmap.getPixel( 0, 0 ), bitmap.getPixel( 1, 0 ), bitmap.getPixel( 2, 0 ),
                                    bitmap.getPixel( 3, 0 ) };
    };
    // Grey reaches the last source pixel: 10, 15.5 cut to 15, and 21.
    EXPECT_THAT( blended( egr_BYTE_GRAY, 10, 21 ), ElementsAre( 10, 15, 21, 0 ) );
    // Colours advance by a third of the distance: red goes from 0x10 over 0x12 to 0x14 and does
    // not reach 0x16.
    EXPECT_THAT( blended( egr_LONG_RGB, 0x100000, 0x160009 ), ElementsAre( 0x100000, 0x120003, 0x140006, 0 ) );
    EXPECT_THAT( blended( egr_LONG_ARGB, 0, 0x90000000 ), ElementsAre( 0, 0x30000000, 0x60000000, 0 ) );
    // Thirds of 5 are 1.67 and 3.33, which this type rounds to 2 and 3.
    EXPECT_THAT( blended( egr_SHORT_565_RGB, 0, 5 ), ElementsAre( 0, 2, 3, 0 ) );
    // Nothing is drawn for this type, so the target stays clear.
    EXPECT_THAT( blended( egr_SHORT_555_RGB, 1, 5 ), ElementsAre( 0, 0, 0, 0 ) );
    EXPECT_THAT( blended( egr_BIT_MASK, 1, 0 ), ElementsAre( 1, 1, 0, 0 ) );
}

TEST_F( egr_Bitmaps, SurfacesAreSharedAsSuch )
{
    egr_GraphicsPtr graphics;
    const ebs_ObjectPtr bitmap = ebs_ObjectPtr().create( egr_BitmapObj::record() );
    // A bitmap object is no surface, and the assignment must say so rather than yield a pointer of
    // the wrong class.
    EXPECT_THAT( raised( [&] { graphics = bitmap; } ),
                 HasSubstr( "cannot convert class 'egr_BitmapObj*' to 'egr_Graphics*'" ) );
    ebs_ObjectPtr surface;
    surface.adopt( new egr_Graphics );
    graphics = surface;
    // One reference for each of the two pointers.
    EXPECT_EQ( surface->refCount(), 2 );
}
