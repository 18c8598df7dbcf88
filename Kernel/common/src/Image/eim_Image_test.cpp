/*
 * Pins down how the image classes convert, combine, copy, rescale, turn, warp, store and paint
 * their pixels, including what happens to values that do not fit, to empty images and to an image
 * that is its own source. Sources come from imageOf, given a width and the pixels, or from
 * picture, given two sides. Expected failures go through raised, which hands back the message for
 * comparison. Many expected numbers depend on whether a step cuts, rounds or wraps around, so a
 * change of arithmetic shows up here first.
 */
#include "egr_Bitmap.h"
#include "egr_Graphics.h"
#include "eim_AbsPhaseImage.h"
#include "eim_ComplexImage.h"
#include "eim_FloatImage.h"
#include "eim_IntImage.h"
#include "eim_lib.h"
#include "eim_Sampling.hpp"
#include "eim_ShortImage.h"
#include "eim_testing.h"
#include "eim_UVByteImage.h"

using namespace eim_testing;
using ebs_testing::raised;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;

using eim_ImageTest = ebs_testing::Library<eim_init>;

static const ets_Float2DAlt identity( {}, { 1, 0, 0, 1 } );

TEST_F( eim_ImageTest, ConvertByTheirPixels )
{
    const auto floats = imageOf<eim_FloatImage>( 4, { -3.5f, 0.9f, 300, -70000 } );
    // Negative floats become 0 in a byte, while too great ones wrap around: 300 - 256 = 44.
    EXPECT_THAT( eim_ByteImage( floats ), ElementsAre( 0, 0, 44, 0 ) );
    eim_IntImage ints;
    ints = floats;
    EXPECT_THAT( ints, ElementsAre( -3, 0, 300, -70000 ) );
    eim_ShortImage shorts;
    shorts = floats;
    // A short wraps in both directions: -70000 + 65536 = -4464.
    EXPECT_THAT( shorts, ElementsAre( -3, 0, 300, -4464 ) );
    // From whole numbers the low byte is taken, also of negative ones: -3 gives 253 here, where
    // the float -3.5 gave 0.
    EXPECT_THAT( eim_ByteImage( ints ), ElementsAre( 253, 0, 44, 144 ) );
    eim_FloatImage back;
    back = ints;
    EXPECT_THAT( back, ElementsAre( -3, 0, 300, -70000 ) );

    EXPECT_THAT( raised( [&] { back = shorts; } ),
                 HasSubstr( "eim_FloatImage::operator=( const eim_Image& ): attempt" ) );
    // Without the extra parentheses this would declare a function named image instead of
    // constructing one.
    EXPECT_THAT( raised( [&] { eim_ByteImage image( ( eim_UVByteImage() ) ); } ),
                 HasSubstr( "eim_ByteImage::operator=( const eim_Image& imageA ): attempt to copy an unknown type" ) );
    // The cast selects the assignment of the base class, which takes an image of whatever class
    // and must look at its type at run time.
    EXPECT_THAT( raised( [&] { static_cast<eim_Image&>( ints ) = eim_UVByteImage(); } ),
                 HasSubstr( "eim_IntImage::operator=( const eim_Image& imageA ): attempt to copy an unknown type" ) );
    eim_UVByteImage uv;
    EXPECT_THAT( raised( [&] { static_cast<eim_Image&>( uv ) = ints; } ), HasSubstr( "unhandled type \"IntImage\"" ) );
}

TEST_F( eim_ImageTest, CompareByTheirContents )
{
    const eim_ByteImage image = picture( 5, 3 );
    eim_ByteImage other = image;
    EXPECT_TRUE( image == other );
    // A single bit of the last pixel is enough to make the images differ.
    other.row( 2 )[4] ^= 1;
    EXPECT_FALSE( image == other );
    eim_FloatImage floats;
    floats = image;
    EXPECT_FALSE( image == static_cast<const eim_Image&>( floats ) );
    EXPECT_FALSE( static_cast<const ebs_Object&>( image ) == floats );
    // The pixels agree, but one image is 1 wide and 2 high and the other is 2 wide and 1 high.
    EXPECT_FALSE( imageOf<eim_ByteImage>( 1, { 1, 2 } ) == imageOf<eim_ByteImage>( 2, { 1, 2 } ) );
}

TEST_F( eim_ImageTest, AddAndMultiplyPixelByPixel )
{
    auto bytes = imageOf<eim_ByteImage>( 3, { 200, 10, 16 } );
    bytes += imageOf<eim_ByteImage>( 3, { 100, 0, 0 } );
    // The operand is converted before the subtraction: 20.9 becomes 20 and 10 - 20 wraps to 246,
    // while -5 becomes 0 and leaves 16 as it is.
    bytes -= imageOf<eim_FloatImage>( 3, { 0, 20.9f, -5 } );
    EXPECT_THAT( bytes, ElementsAre( 44, 246, 16 ) );
    // A float factor is not cut beforehand, or 0.5 would turn 44 into 0 instead of 22. The last
    // product, about 256.16, is cut to 256 and wraps to 0.
    bytes *= imageOf<eim_FloatImage>( 3, { 0.5f, 1, 16.01f } );
    EXPECT_THAT( bytes, ElementsAre( 22, 246, 0 ) );

    auto ints = imageOf<eim_IntImage>( 3, { 2147483647, 1, 3 } );
    ints += imageOf<eim_IntImage>( 3, { 1, 0, 0 } );
    ints += imageOf<eim_FloatImage>( 3, { 0, 1.9f, 0 } );
    EXPECT_THAT( ints, ElementsAre( -2147483647 - 1, 2, 3 ) );
    ints *= imageOf<eim_FloatImage>( 3, { 0, 1, 1.5f } );
    // 3 * 1.5 = 4.5 is cut to 4; cutting the factor first would give 3.
    EXPECT_THAT( ints, ElementsAre( 0, 2, 4 ) );

    EXPECT_THAT( raised(
                     [&] {
                         // The operands need equally many pixels; 2 against 3 raises instead of
                         // combining the common part.
                         ints += imageOf<eim_IntImage>( 2, { 1, 2 } );
                     } ),
                 HasSubstr( "eim_IntImage::operator+=( const eim_Image& imageA ):\nimageA has 2 pixels" ) );
    EXPECT_THAT( raised( [&] { ints *= eim_ShortImage(); } ), HasSubstr( "attempt to multiply with an unknown type" ) );
    EXPECT_THAT( raised( [] { eim_UVByteImage().operator+=( eim_UVByteImage() ); } ),
                 "ert_NotImplementedError operator+=( const eim_Image& ) not implemented for 'eim_UVByteImage'" );
}

TEST_F( eim_ImageTest, RepeatTheBorderOfASection )
{
    const auto source = imageOf<eim_IntImage>( 2, { 300, 2, 3, 4 } );
    eim_IntImage image;
    // Columns -1 to 2 are read as 0, 0, 1, 1, and the rows likewise, so each of the four pixels
    // fills a 2 x 2 corner.
    image.copy( source, { -1, -1, 3, 3 } );
    EXPECT_THAT( image, ElementsAre( 300, 300, 2, 2, 300, 300, 2, 2, 3, 3, 4, 4, 3, 3, 4, 4 ) );
    // A section wholly to the right still has its own size, 2 x 1, and repeats the last pixel of
    // row 0.
    image.copy( source, { 5, 0, 7, 1 } );
    EXPECT_THAT( image, ElementsAre( 2, 2 ) );
    image.copy( eim_ByteImage(), { 0, 0, 2, 1 } ); // of an image without pixels
    EXPECT_THAT( image, ElementsAre( 0, 0 ) );

    image.size( 3, 2 );
    image.fill( 0 );
    // Pasting keeps the size of the target and drops what falls outside: only the source's lower
    // left pixel, 3, lands at column 2 of row 0.
    image.copy( 2, -1, source );
    EXPECT_THAT( image, ElementsAre( 0, 0, 3, 0, 0, 0 ) );
    image.copy( 3, 0, source ); // outside
    // The section ends exactly at column 0 and so touches nothing; these positions lie at the
    // limit of int32, where a careless sum would overflow.
    image.copy( -2147483647, 0, source, { 0, 0, 2147483647, 1 } );
    image.copy( -2147483647, 0, source, { 8, 0, 0, 1 } );
    EXPECT_THAT( image, ElementsAre( 0, 0, 3, 0, 0, 0 ) );

    eim_ByteImage bytes = picture( 4, 4 );
    const eim_ByteImage before = bytes;
    bytes.copy( 1, 1, bytes ); // from itself
    // A plain forward copy would read pixels it had just written and carry the first one down the
    // diagonal. The last pixel has to be the former one at ( 2, 2 ).
    EXPECT_EQ( bytes.row( 3 )[3], before.row( 2 )[2] );
    // This undoes the shift: the section from ( 1, 1 ) holds the first 3 x 3 pixels of the former
    // image, although the target is resized while it is also the source.
    bytes.copy( bytes, { 1, 1, 4, 4 } );
    EXPECT_THAT( bytes, ElementsAreArray(
                            [&]
                            {
                                eim_ByteImage expected;
                                expected.copy( before, { 0, 0, 3, 3 } );
                                return std::vector<uint8>( expected.begin(), expected.end() );
                            }() ) );
    // Taking a section converts the pixels, as the byte source above shows, but pasting ints into
    // bytes is not implemented.
    EXPECT_THAT( raised( [&] { bytes.copy( 0, 0, source ); } ),
                 HasSubstr( "ert_NotImplementedError void eim_ByteImage::copy" ) );
}

TEST_F( eim_ImageTest, HalveAndStretchWhenRescaled )
{
    // Pairs are averaged while that leaves enough pixels, with halves rounded up: 10 and 13 give
    // 12. What remains is interpolated and cut: 10 and 21 give 15 in the middle. The last number
    // is how many source pixels were used; in the first case the 99 is left over after four pairs.
    const struct
    {
        std::vector<uint8> row;
        int32 width;
        std::vector<uint8> result;
        int32 covered;
    } cases[] = {
        { { 10, 13, 20, 20, 0, 1, 2, 4, 99 }, 4, { 12, 20, 1, 3 }, 8 },
        { { 0, 0, 31, 31, 60, 60, 90, 90, 123, 123 }, 3, { 0, 50, 100 }, 10 }, // 3 1/3 comes out a little less
        { { 10, 21 }, 3, { 10, 15, 21 }, 2 },
        { { 7 }, 3, { 7, 7, 7 }, 1 },
        { { 1, 3, 5, 7, 9 }, 1, { 4 }, 4 },
        { { 1, 2, 3 }, 3, { 1, 2, 3 }, 3 } };
    for( const auto& row : cases )
    {
        const int32 size = int32( row.row.size() );
        eim_ByteImage source( size, 1 ), image;
        std::copy( row.row.begin(), row.row.end(), source.begin() );
        EXPECT_EQ( image.rescale( source, row.width, 1 ).vecMax.x, row.covered );
        EXPECT_THAT( image, ElementsAreArray( row.result ) );
        // Swapping the sides keeps the number of pixels, and the test counts on their values
        // staying in place.
        source.size( 1, size ); // the same upright
        // Here the source is also the target, so the result may not overwrite pixels that are
        // still to be read.
        EXPECT_EQ( source.rescale( source, 1, row.width ).vecMax.y, row.covered );
        EXPECT_THAT( source, ElementsAreArray( row.result ) );
    }

    // Sizes at which the last position comes out beyond the last pixel.
    for( const int32 size : { 8178, 8277 } )
    {
        eim_ByteImage image;
        // One pixel more than half cannot be reached by halving, so the row is interpolated: 8178
        // gives 4090 and 8277 gives 4139.
        image.rescale( eim_ByteImage( size, 1 ), size / 2 + 1, 1 );
        EXPECT_EQ( image.width(), size / 2 + 1 );
    }

    auto ints = imageOf<eim_IntImage>( 2, { -3, 0 } );
    ints.rescale( ints, 1, 1 );
    // Halves go up for negative sums too: -1.5 becomes -1, and below 1.5 becomes 2.
    EXPECT_THAT( ints, ElementsAre( -1 ) );
    auto shorts = imageOf<eim_ShortImage>( 4, { -3, 0, 3, 0 } );
    shorts.rescale( shorts, 2, 1 );
    EXPECT_THAT( shorts, ElementsAre( -1, 2 ) );

    // A section without width gives zeros in the size asked for and is itself returned unchanged,
    // hence the 5.
    EXPECT_EQ( ints.rescale( shorts, { 1, 1, 1, 5 }, 2, 1 ).vecMax.y, 5 );
    EXPECT_THAT( ints, ElementsAre( 0, 0 ) );
    // One side of 0 or less empties the image altogether; the height of 5 is not kept.
    for( const int32 side : { 0, -1 } )
    {
        ints.rescale( ints, side, 5 );
        EXPECT_EQ( ints.size(), 0 );
        EXPECT_EQ( ints.height(), 0 );
    }
}

TEST_F( eim_ImageTest, TurnAsIfTheyRepeated )
{
    const eim_ByteImage source = picture( 7, 3 );
    eim_ByteImage image;
    // The centre lies far outside and is moved to the nearest pixel, which makes no difference at
    // angle 0.
    image.rotate( source, 0, 100, -5 );
    EXPECT_TRUE( image == source );
    // Half a turn about the middle pixel of 7 x 3, with the image as its own source. The float
    // angle is not exactly pi, hence the tolerance of 1.
    image.rotate( image, float( M_PI ), 3, 1 );
    for( int32 i = 0; i < source.size(); ++i ) // every pixel comes from the opposite one
        EXPECT_NEAR( image[i], source[source.size() - 1 - i], 1 ) << i;
    image.rotate( source, float( M_PI / 2 ), 3, 1 ); // far beyond the rows
    // The quarter turn reads the middle row from column 3, at row x - 2 of an image that repeats
    // every 3 rows. Adding 6 keeps the remainder from being negative: x = 0 gives 4 % 3 = 1, the
    // same row as -2.
    for( int32 x = 0; x < 7; ++x )
        EXPECT_NEAR( image.row( 1 )[x], source.row( ( x - 3 + 1 + 6 ) % 3 )[3], 2 ) << x;
}

TEST_F( eim_ImageTest, WarpByMapsWithTheirBorderGoingOn )
{
    const eim_ByteImage source = picture( 6, 4 );
    eim_ByteImage image;
    image.warp( source, identity, 6, 4 );
    EXPECT_TRUE( image == source );

    // The shift moves the picture right by 2, so columns 0 to 2 read source columns -2, -1 and 0,
    // and column 8 reads column 6, which is held at 5.
    image.warp( source, ets_Float2DAlt( { 2, 0 }, { 1, 0, 0, 1 } ), 9, 4 );
    EXPECT_THAT( std::vector<uint8>( image.row( 1 ), image.row( 1 ) + 3 ),
                 ElementsAre( source.row( 1 )[0], source.row( 1 )[0], source.row( 1 )[0] ) );
    EXPECT_EQ( image.row( 1 )[8], source.row( 1 )[5] );

    // An affine map is a vector map too, which goes from the result to the source.
    const ets_Float2DAlt half( {}, { 0.5f, 0, 0, 0.5f } );
    eim_ByteImage small, large;
    // The affine overload maps from the source to the result: pixel ( 2, 1 ) of the result comes
    // from ( 4, 2 ).
    small.warp( source, half, 3, 2 );
    EXPECT_EQ( small.row( 1 )[2], source.row( 2 )[4] );
    // The cast selects the other overload, where the same numbers enlarge: pixel ( 2, 0 ) comes
    // from ( 1, 0 ).
    large.warp( source, static_cast<const ets_VectorMap2D&>( half ), 3, 2 );
    EXPECT_EQ( large.row( 0 )[2], source.row( 0 )[1] );

    eim_ByteImage wide( 40001, 1 );
    wide.fill( 0 );
    wide[40000] = 9;
    // The position read is 40000, more than a signed 16 bit number can hold.
    image.warp( wide, ets_Float2DAlt( { -40000, 0 }, { 1, 0, 0, 1 } ), 1, 1 );
    EXPECT_EQ( image[0], 9 );

    image.warp( eim_ByteImage(), identity, 2, 1 );
    EXPECT_THAT( image, ElementsAre( 0, 0 ) );
    // Without source pixels the two overloads differ: the affine one fills with 0, the vector map
    // with 128.
    image.warp( eim_ByteImage(), static_cast<const ets_VectorMap2D&>( identity ), 2, 1 );
    EXPECT_THAT( image, ElementsAre( 128, 128 ) );
    eim_FloatImage floats;
    floats.warp( source, identity, 2, 1 ); // a source of other pixels
    EXPECT_THAT( floats, ElementsAre( source[0], source[1] ) );
}

TEST_F( eim_ImageTest, WarpManyPixelsAsSingleOnes )
{
    const ets_Float2DAlt turn( { 11, -3 }, { 0.9f, 0.3f, -0.4f, 1.2f } );
    // The affine map leads from source to result, so the positions to read come from its inverse.
    ets_Float2DAlt inverse = turn;
    inverse.invert();
    for( const int32 side : { 1, 2, 50 } )
    {
        const eim_ByteImage source = picture( side, side );
        eim_ByteImage image;
        image.warp( source, turn, 300, 40 );
        for( int32 y = 0; y < image.height(); ++y )
        {
            // The position is advanced by addition along the row instead of being multiplied out
            // for each x. Float sums and products round differently, and the comparison below is
            // exact.
            ets_Float2DVec position( inverse.vec.x + inverse.mat.xy * y, inverse.vec.y + inverse.mat.yy * y );
            for( int32 x = 0; x < image.width(); ++x, position += { inverse.mat.xx, inverse.mat.yx } )
                ASSERT_EQ( image.row( y )[x], eim_pixelAt( source, position.x, position.y ) ) << x << " " << y;
        }
    }
}

TEST_F( eim_ImageTest, Mirror )
{
    auto image = imageOf<eim_FloatImage>( 3, { 1, 2, 3, 4, 5, 6 } );
    // The first call gives 3, 2, 1, 6, 5, 4; swapping the two rows then reverses the whole order.
    image.mirrorX();
    image.mirrorY();
    EXPECT_THAT( image, ElementsAre( 6, 5, 4, 3, 2, 1 ) );
}

TEST_F( eim_ImageTest, HoldComplexValues )
{
    const auto image = imageOf<eim_ComplexImage>( 2, { { 3, 4 }, { 0, 2 } } );
    eim_FloatImage floats;
    floats = image;
    // A complex pixel becomes its magnitude: 3 + 4i gives 5.
    EXPECT_THAT( floats, ElementsAre( 5, 2 ) );
    eim_AbsPhaseImage polar;
    polar = image;
    EXPECT_EQ( polar[1].magnitude, 2 );
    // A full turn is 65536 units, so the quarter turn of 2i is 16384.
    EXPECT_EQ( polar[1].phase.angle, 16384 );
    // The sign of a float is dropped: -3 has magnitude 3 and angle 0, not half a turn.
    polar = imageOf<eim_FloatImage>( 2, { -3, 1 } );
    EXPECT_EQ( polar[0].magnitude, 3 );
    EXPECT_EQ( polar[0].phase.angle, 0 );
    polar = image;
    // Squaring multiplies the magnitudes and doubles the angles. Converted back, ( 3 + 4i )
    // squared is -7 + 24i, up to the rounding of the angle.
    polar *= polar;
    EXPECT_EQ( polar[1].phase.angle, 32768 );
    eim_ComplexImage back;
    back = polar;
    EXPECT_NEAR( back[0].re, -7, 0.01 );
    EXPECT_NEAR( back[0].im, 24, 0.01 );

    eim_ComplexImage product = image;
    // Multiplying by i turns 3 + 4i into -4 + 3i; subtracting 1 and adding i then gives -5 + 4i.
    product *= imageOf<eim_ComplexImage>( 2, { { 0, 1 }, { 0, 1 } } );
    EXPECT_TRUE( product == imageOf<eim_ComplexImage>( 2, { { -4, 3 }, { -2, 0 } } ) );
    product -= imageOf<eim_FloatImage>( 2, { 1, 1 } );
    product += ebs_Complex( 0, 1 );
    EXPECT_TRUE( product == imageOf<eim_ComplexImage>( 2, { { -5, 4 }, { -3, 1 } } ) );

    const auto polarOf = []( float magnitude, int32 angle ) {
        return imageOf<eim_AbsPhaseImage>( 1, { { magnitude, ebs_Phase( angle ) } } );
    };
    // The comparison allows small differences and goes around the full turn: 65534 and 3 are 5
    // units apart, which passes, while 10 units do not.
    EXPECT_TRUE( polarOf( 1, 65534 ) == polarOf( 1.00005f, 3 ) );
    EXPECT_FALSE( polarOf( 1, 0 ) == polarOf( 1, 10 ) );
    EXPECT_THAT( raised( [&] { polar += polar; } ), HasSubstr( "not implemented for 'eim_AbsPhaseImage'" ) );
}

TEST_F( eim_ImageTest, TakePartsOfComplexValues )
{
    const auto image = imageOf<eim_ComplexImage>( 2, { { 3, 4 }, { 2.6f, 0 } } );
    eim_AbsPhaseImage polar;
    polar = image;
    eim_ShortImage shorts;
    // The given range is spread over -32767 to 32767. With these limits that is a plain shift: 5 -
    // 32767 = -32762, and 2.6 ends at -32764 after cutting.
    EXPECT_THAT( shorts.import( image, ebs_MAGNITUDE, 0, 65534 ), ElementsAre( -32762, -32764 ) );
    EXPECT_THAT( shorts.import( image, ebs_MAGNITUDE, -32767, 32767 ), ElementsAre( 5, 2 ) );
    EXPECT_THAT( shorts.import( polar, ebs_MAGNITUDE, -32767, 32767 ), ElementsAre( 5, 3 ) ); // these are rounded
    EXPECT_THAT( eim_ByteImage( image ), ElementsAre( 5, 2 ) );
    // The range 0 to 4 is spread over 0 to 255, so the imaginary part 4 gives the full 255.
    EXPECT_THAT( eim_ByteImage().import( image, ebs_IMAGINARY, 0, 4 ), ElementsAre( 255, 0 ) );
    EXPECT_THAT( eim_ByteImage().import( imageOf<eim_ShortImage>( 3, { -10, 0, 10 } ), -10, 10 ),
                 ElementsAre( 0, 127, 255 ) );

    EXPECT_THAT( raised( [&] { shorts.import( shorts, ebs_REAL, 0, 1 ); } ),
                 HasSubstr( "only complex valued images allowed" ) );
    EXPECT_THAT( raised( [&] { eim_ByteImage().import( image, ebs_CmplConvType( 4 ), 0, 1 ); } ),
                 HasSubstr( "wrong conversion type" ) );
}

TEST_F( eim_ImageTest, RefuseImpossibleSizes )
{
    eim_ByteImage image;
    EXPECT_THAT(
        raised( [&] { image.size( 65536, 65536 ); } ),
        HasSubstr( "void ert_TmplArr<Type>::size( int32 sizeA ):\nFailed to allocate 4294967296 units of 1" ) );
    image.size( -4, 7 );
    EXPECT_EQ( image.width() + image.height() + image.size(), 0 );

    struct Vast
    {
        uint8 bytes[PTRDIFF_MAX / 1000];
    };
    eim_TmplImage<Vast> vast;
    // No pixel is needed for this: the image claims one at a null address, so that the failure
    // below has a former size to clear.
    vast.borrow( nullptr, 1, 1 );
    // The 1500000 pixels fit an int32, but their size in bytes exceeds 64 bits, so the
    // multiplication by the pixel size must be guarded as well.
    EXPECT_THAT( raised( [&] { vast.size( 1500, 1000 ); } ), HasSubstr( "Failed to allocate" ) );
    EXPECT_EQ( vast.width() + vast.height() + vast.size(), 0 ) << "the former pixels are gone";
}

TEST_F( eim_ImageTest, ArePackedByPatches )
{
    const auto packed = []( const eim_ByteImage& image )
    {
        const std::string bytes = ebs_testing::written( image, esm_IO_BINARY );
        eim_ByteImage copy;
        ebs_testing::read( copy, bytes );
        EXPECT_TRUE( copy == image );
        return std::vector<uint8>( bytes.begin() + 19,
                                   bytes.end() ); // behind identity, version, type, sides and length
    };
    // A patch starts with the bits per pixel and its least value, then come the differences from
    // the highest bit down: 0 and 2 in two bits each are 00 10, filled up to 0x20.
    EXPECT_THAT( packed( imageOf<eim_ByteImage>( 2, { 3, 5 } ) ), ElementsAre( 2, 3, 0x20 ) );
    EXPECT_THAT( packed( imageOf<eim_ByteImage>( 3, { 0, 1, 2 } ) ), ElementsAre( 2, 0, 0x18 ) );
    eim_ByteImage sevens( 5, 5 );
    sevens.fill( 7 );
    // Equal pixels need no bits beyond those two bytes, and 5 x 5 pixels make four patches.
    EXPECT_THAT( packed( sevens ), ElementsAre( 0, 7, 0, 7, 0, 7, 0, 7 ) );
    // The shift leaves values below 2^bits, so widths from 0 to 8 bits go through writing and
    // reading; the lambda does the comparing.
    for( int32 bits = 0; bits <= 8; ++bits )
    {
        eim_ByteImage image = picture( 10, 7 );
        for( uint8& pixel : image )
            pixel = uint8( pixel >> ( 8 - bits ) );
        packed( image );
    }
    eim_ByteImage wide( 40000, 1 );
    wide.fill( 1 );
    // One byte for each pixel, although equal pixels would pack well.
    EXPECT_EQ( packed( wide ).size(), 40000u ); // too wide for that
}

TEST_F( eim_ImageTest, ReadOlderByteImages )
{
    const auto read = []( esm_IOType ioType, const std::string& bytes )
    {
        eim_ByteImage image;
        esm_OutMemStream out( ioType );
        // The class identity is written in the format under test, since its form depends on the
        // stream type.
        image.classId().write( out );
        const std::string data( out.data(), out.data() + out.length() );
        ebs_testing::read( image, data + bytes );
        return std::vector<uint8>( image.begin(), image.end() );
    };
    // The lengths are given because the zero bytes would otherwise end the strings early.
    const std::string version( "\x64\0\0\0", 4 );
    EXPECT_THAT( read( esm_IO_BINARY, version + std::string( "\2\0\0\0\1\0\0\0\3\5", 10 ) ), ElementsAre( 3, 5 ) );
    EXPECT_THAT( read( esm_IO_BINARY_V1, version + std::string( "\2\2\0\1\0\3\0\0\0\2\3\x20", 12 ) ),
                 ElementsAre( 3, 5 ) );
}

TEST_F( eim_ImageTest, GoToBitmapsAndBack )
{
    const auto image = imageOf<eim_ByteImage>( 3, { 0, 100, 255 } );
    const struct
    {
        egr_PixelType type;
        uint32 gray; // pixel 1
        // The value after the way back: 100 keeps five bits in 555, 12 * 8 = 96, and one more bit
        // for green in 565, which brings it to 98. The mask knows only 0 and 1, so 100 returns as
        // 255.
        uint8 back;
    } cases[] = { { egr_BIT_MASK, 1, 255 },          { egr_BYTE_GRAY, 100, 100 },
                  { egr_SHORT_555_RGB, 0x318C, 96 }, { egr_SHORT_565_RGB, 0x632C, 98 },
                  { egr_LONG_RGB, 0x646464, 100 },   { egr_LONG_ARGB, 0xFF646464, 100 } };
    for( const auto& row : cases )
    {
        egr_Bitmap bitmap;
        bitmap.size( row.type, 0, 0, 2 );
        image.convertTo( bitmap );
        EXPECT_EQ( bitmap.getPixel( 1, 0 ), row.gray ) << row.type;
        eim_ByteImage back;
        back = bitmap;
        EXPECT_EQ( back[0], 0 );
        EXPECT_EQ( back[1], row.back ) << row.type;
    }
}

// Keeps what was drawn on it and on its clones.
class Recorder : public egr_Graphics
{
public:
    using egr_Graphics::operator=;
    void drawBitmap( int32 xA, int32 yA, int32 widthA, int32 heightA, const egr_Bitmap& bitmapA, int32, int32, int32,
                     int32 ) const override
    {
        std::ostringstream text;
        text << xA << "," << yA << " " << widthA << "x" << heightA << ":";
        for( int32 x = 0; x < bitmapA.width(); ++x )
            text << " " << bitmapA.getPixel( x, 0 );
        drawn.push_back( text.str() );
    }
    // Mutable because surfaces are painted on as const objects.
    mutable std::vector<std::string> drawn;
};

TEST_F( eim_ImageTest, PaintThemselves )
{
    const Recorder surface;
    const eim_ByteImage bytes = imageOf<eim_ByteImage>( 2, { 3, 9 } );
    bytes.paint( surface, ets_Int2DVec( 4, 5 ) );
    // Painted into a rectangle, the row of 2 is stretched to 3, with ( 3 + 9 ) / 2 = 6 in between.
    bytes.paint( surface, ets_IntRect( 1, 2, 4, 3 ) );
    // Floats are spread from their least to their greatest value over 0 to 255, so 0 gives 127;
    // shorts only keep their low byte, 300 - 256 = 44.
    imageOf<eim_FloatImage>( 3, { -1, 0, 1 } ).paint( surface, 0, 0 );
    imageOf<eim_ShortImage>( 2, { 7, 300 } ).paint( surface, 0, 0 );
    // An image without pixels draws nothing: five calls leave four records.
    eim_ShortImage().paint( surface, 0, 0 );
    EXPECT_THAT( surface.drawn,
                 ElementsAre( "4,5 2x1: 3 9", "1,2 3x1: 3 6 9", "0,0 3x1: 0 127 255", "0,0 2x1: 7 44" ) );
}

TEST_F( eim_ImageTest, AreCreatedByTypeAndClass )
{
    eim_ImagePtr image;
    EXPECT_EQ( image.create( eim_INT_IMAGE )->type(), eim_INT_IMAGE );
    // The pointer is the only owner of what it created.
    EXPECT_EQ( image->refCount(), 1 );
    EXPECT_EQ( image.create( eim_FloatImage::record() )->type(), eim_FLOAT_IMAGE );
    EXPECT_THAT( raised( [&] { image.create( eim_UV_BYTE_IMAGE ); } ), HasSubstr( "unhandled type 'UVByteImage'" ) );
    EXPECT_THAT( raised( [&] { image.create( eim_ImageType( 12 ) ); } ), HasSubstr( "undefined image type" ) );
    EXPECT_THAT( raised( [&] { image.create( ets_IntRect::record() ); } ), HasSubstr( "'ets_IntRect' that is not" ) );

    const auto load = [&]( const std::string& text )
    {
        esm_InMemStream in( text.data(), int64( text.size() ), esm_IO_ASCII );
        image.load( in );
    };
    // The class named in the text decides which image is made, here a byte image in place of the
    // former one.
    load( ebs_testing::written( picture( 3, 2 ) ) );
    EXPECT_TRUE( *image == picture( 3, 2 ) );
    EXPECT_THAT( raised( [&] { load( "ets_IntRect vecMin" ); } ), HasSubstr( "unsupported file format" ) );
}
