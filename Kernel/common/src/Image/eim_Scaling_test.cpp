/*
 * Compares the scaling functions with results worked out the plain way, by a loop over the pixels
 * or by hand on pictures of a few. In the first two tests an ASSERT on the sizes comes before the
 * loops, which could otherwise read beyond a result that is too small. Rounding, edges and empty
 * images are checked along with the means, so a change in how these are treated shows up here.
 */
#include "eim_lib.h"
#include "eim_Scaling.h"
#include "eim_testing.h"

using namespace eim_testing;
using testing::ElementsAre;

TEST( eim_Scaling, HalvesInPlaceAndFromAnyPixelOn )
{
    // Both sizes are odd, so offset 0 loses the last column and row and offset 1 the first: 1301 /
    // 2 and 1300 / 2 both give 650, and 7 / 2 and 6 / 2 both give 3.
    const eim_ByteImage source = picture( 1301, 7 );
    for( const int32 offset : { 0, 1 } )
    {
        eim_ByteImage image = source;
        eim_halve( image, offset, offset );
        ASSERT_EQ( image.width(), 650 );
        ASSERT_EQ( image.height(), 3 );
        int32 wrong = 0;
        for( int32 y = 0; y < 3; ++y )
            for( int32 x = 0; x < 650; ++x )
            {
                const uint8 *const upper = source.row( 2 * y + offset ) + 2 * x + offset, *const lower = upper + 1301;
                wrong += image.row( y )[x] != ( upper[0] + upper[1] + lower[0] + lower[1] + 2 ) / 4;
            }
        EXPECT_EQ( wrong, 0 );
    }
}

TEST( eim_Scaling, ResamplesWithinTheImage )
{
    // A column counts if the next position still lies below the width: at 1.5 that holds up to
    // column 25, as 26 * 1.5 = 39 is below 40 and 27 * 1.5 = 40.5 is not, which makes 26. There
    // are 19 rows, as 20 * 1.5 is 30 already.
    const struct
    {
        float factor;
        int32 width, height;
    } cases[] = { { 1, 39, 29 }, { 1.5f, 26, 19 }, { 2, 19, 14 }, { 1.3f, 30, 23 }, { 0.5f, 79, 59 } };
    const eim_ByteImage source = picture( 40, 30 );
    eim_ByteImage image;
    ebs_ShortArr row;
    for( const auto& size : cases )
    {
        eim_resample( source, size.factor, image, row, 3, 2, 128 );
        ASSERT_EQ( image.width(), size.width + 6 ) << size.factor;
        ASSERT_EQ( image.height(), size.height + 4 ) << size.factor;
        for( int32 y = 0; y < size.height; ++y )
            for( int32 x = 0; x < size.width; ++x )
            {
                const float atX = x * size.factor, atY = y * size.factor;
                const int32 left = int32( atX ), top = int32( atY );
                // Matters at a factor of 0.5, where column 78 lies at 39 and has no right
                // neighbour.
                const int32 right = std::min( left + 1, 39 ), bottom = std::min( top + 1, 29 );
                const float fx = atX - left, fy = atY - top;
                const float expected =
                    ( source.row( top )[left] * ( 1 - fx ) + source.row( top )[right] * fx ) * ( 1 - fy ) +
                    ( source.row( bottom )[left] * ( 1 - fx ) + source.row( bottom )[right] * fx ) * fy;
                EXPECT_NEAR( image.row( y + 2 )[x + 3], expected, 1.1 ) << size.factor << " " << x << " " << y;
            }
        for( const int32 index : { 0, image.width() * 2 + 2, image.size() - image.width() * 2 - 1, image.size() - 1 } )
            EXPECT_EQ( image[index], 128 );
    }
    eim_resampleWhole( source, 1, image, row );
    EXPECT_TRUE( image == source );
    eim_resampleWhole( source, 1.5, image, row );
    EXPECT_EQ( image.width() * 100 + image.height(), 2620 );
    EXPECT_EQ( image[26 * 18 + 18], source.row( 27 )[27] );
    eim_resample( eim_ByteImage(), 1, image, row );
    EXPECT_EQ( image.size(), 0 );
    eim_resample( eim_ByteImage( 0, 4 ), 1, image, row, 1, 0, 7 ); // of an image without columns the border is left
    EXPECT_THAT( image, ElementsAre( 7, 7, 7, 7, 7, 7 ) );
}

TEST( eim_Scaling, DoublesAndTakesBack )
{
    const auto source = imageOf<eim_ByteImage>( 2, { 10, 21, 40, 60 } );
    eim_ByteImage image = source;
    eim_double( image );
    ASSERT_EQ( image.width(), 4 );
    // The source's pixels keep the even columns and rows, so they can be taken out again
    // unchanged. Means round halves up: 10 and 21 give 16, and all four, 131 / 4, give 33.
    EXPECT_THAT( image, ElementsAre( 10, 16, 21, 21, 25, 33, 41, 41, 40, 50, 60, 60, 40, 50, 60, 60 ) );
    eim_undouble( image );
    EXPECT_TRUE( image == source );
    eim_ByteImage none;
    eim_double( none );
    EXPECT_EQ( none.size(), 0 );
}

TEST( eim_Scaling, BordersFadeToGrey )
{
    // Two channels; the picture is 3 pixels wide and 2 high.
    constexpr int32 width = 6, height = 5;
    const auto bordered = [&]( int32 pictureWidthA, float shareA )
    {
        std::vector<uint8> pixels( 2 * width * height, 1 );
        for( int32 y = 2; y < 4; ++y )
            for( int32 x = 1; x < 4; ++x )
            {
                pixels[size_t( 2 * ( y * width + x ) )] = 200;
                pixels[size_t( 2 * ( y * width + x ) + 1 )] = uint8( 40 * x );
            }
        eim_softenBorder( pixels.data(), width, height, 2, { 1, 2, 1 + pictureWidthA, 4 }, shareA );
        return pixels;
    };
    const std::vector<uint8> pixels = bordered( 3, 0.5f );
    const auto at = [&]( int32 xA, int32 yA, int32 channelA )
    { return int32( pixels[size_t( 2 * ( yA * width + xA ) + channelA )] ); };
    for( const int32 x : { 1, 2, 3 } )
    {
        // Half of the distance from 128 remains per line: 200 becomes 164, then 146.
        EXPECT_EQ( at( x, 1, 0 ), 164 );
        EXPECT_EQ( at( x, 0, 0 ), 146 );
        EXPECT_EQ( at( x, 4, 0 ), 164 );
    }
    EXPECT_EQ( at( 1, 4, 1 ), 84 ) << "from the pixel above, which is 40";
    EXPECT_EQ( at( 2, 4, 1 ), 104 ) << "from its neighbours, 40 and 120";
    EXPECT_EQ( at( 4, 0, 0 ), 137 ) << "from the pixel to the left, at the edge";
    // The rows above and below are done before the columns at the sides, so column 4 continues
    // column 3 with its border: the mean of 164 above and 200 below is 182, and half its distance
    // from 128 leaves 155.
    EXPECT_EQ( at( 4, 2, 0 ), ( 2 * 128 + 164 + 200 ) / 4 );
    EXPECT_EQ( at( 5, 4, 0 ), 137 );
    EXPECT_EQ( at( 0, 3, 1 ), ( 2 * 128 + 40 + 84 ) / 4 );
    for( const std::vector<uint8>& flat : { bordered( 3, 0 ), bordered( 1, 0.5f ) } )
        EXPECT_EQ( std::count( flat.begin(), flat.end(), 1 ), 2 * ( width * height - 6 ) );
}

TEST( eim_Scaling, SumsUpImages )
{
    eim_IntImage sums, squares;
    eim_integrate( imageOf<eim_ByteImage>( 2, { 1, 2, 3, 255 } ), sums, squares );
    EXPECT_THAT( sums, ElementsAre( 0, 0, 0, 0, 1, 3, 0, 4, 261 ) );
    EXPECT_THAT( squares, ElementsAre( 0, 0, 0, 0, 1, 5, 0, 10, 65039 ) );

    const eim_ByteImage whole = picture( 20, 9 ); // four rows at a time, of which the last one goes on
    eim_IntImage part, partSquares;
    eim_integrate( whole, sums, squares );
    part.copy( sums, { 0, 3, 21, 8 } );
    partSquares.copy( squares, { 0, 3, 21, 8 } );
    // Row 1 of the part is row 4 of the table and has the sums of image rows 0 to 3. The rows
    // after it are spoilt, so they match only if image rows 4 to 6 are summed up into them.
    std::fill( part.row( 2 ), part.end(), -1 );
    eim_integrateRows( whole, 4, 3, part, partSquares, 1 );
    for( int32 y = 0; y < 5; ++y )
        for( int32 x = 0; x < 21; ++x )
            EXPECT_EQ( part.row( y )[x], sums.row( y + 3 )[x] ) << x << " " << y;

    eim_ByteImage white( 600, 400 ); // its squares don't fit, but those of a part do
    white.fill( 255 );
    eim_integrate( white, sums, squares );
    // The whole comes to 240000 * 65025, far beyond 32 bits, while the part's 650250000 fits.
    EXPECT_EQ( squares.row( 400 )[600] - squares.row( 300 )[600] - squares.row( 400 )[500] + squares.row( 300 )[500],
               100 * 100 * 255 * 255 );
    eim_integrate( white, squares );
    EXPECT_TRUE( sums == squares );
}
