/*
 * Checks how a coloured picture is cut out, scaled and bordered, how its tables of sums are built,
 * and which pictures are refused. The sources are ramps, whose value at a place follows from a
 * formula, or a plain colour, against which the border stands out. A helper runs create() and
 * hands back the result with its origin, so that pixels can be traced to places in the source.
 */
#include "vcf_Image3C.h"

#include "eim_IntImage.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_testing.h"
#include "vcf_lib.h"

using namespace ebs_testing;
using testing::ElementsAre;
using testing::HasSubstr;
using vcf_Image3CTest = Library<vcf_initLib>;

// Its three channels rise by different steps.
static eim_SegmLCByteImage ramps( int32 widthA, int32 heightA )
{
    // Linear ramps keep their formula between pixels when interpolated. At 40 by 30 pixels the
    // largest grey value is 40 + 2 * 39 + 3 * 29 = 205, which still fits a byte.
    eim_SegmLCByteImage image;
    image.size( widthA, heightA );
    for( int32 y = 0; y < heightA; ++y )
        for( int32 x = 0; x < widthA; ++x )
        {
            image.yPlane()->row( y )[x] = uint8( 40 + 2 * x + 3 * y );
            image.uvPlane()->row( y )[x] = { uint8( 200 - x ), uint8( 20 + 4 * y ) };
        }
    return image;
}

struct Made
{
    vcf_Image3C image;
    ets_Float3DVec origin;

    // Rows follow each other without padding. There is no range check, so the position must lie
    // within the image.
    const uint8* pixel( int32 xA, int32 yA ) const { return image.data.data() + 3 * ( yA * image.width + xA ); }
};

static Made make( const eim_Image& sourceA, const ets_IntRect& targetA, float scaleA, float softeningA = 0,
                  int32 levelA = 0, const ets_Int2DVec& cornerA = {} )
{
    Made made;
    ebs_IntArr buffer;
    made.origin =
        made.image.create( sourceA, levelA, cornerA.x, cornerA.y, targetA, scaleA, vcf_YUV0, softeningA, buffer );
    return made;
}

TEST_F( vcf_Image3CTest, ShowsPartsAtAnyScale )
{
    const eim_SegmLCByteImage source = ramps( 40, 30 );
    for( const float scale : { 0.2f, 0.6f, 1.0f, 1.3f, 2.0f, 3.7f } )
    {
        const Made made = make( source, { 5, 4, 35, 28 }, scale );
        EXPECT_NEAR( made.image.width, 30 / scale, 1 );
        EXPECT_NEAR( made.image.height, 24 / scale, 1 );
        EXPECT_EQ( made.image.colorFormat, 3 );
        EXPECT_EQ( made.origin.x, 5 );
        EXPECT_EQ( made.origin.y, 4 );
        for( int32 y = 1; y + 1 < made.image.height; ++y )
            for( int32 x = 1; x + 1 < made.image.width; ++x )
            {
                // A pixel is as wide as the step, so its middle lies half a step further.
                const float shift = 0.5f * scale - 0.5f;
                // At scale 2, pixel 0 spans places 0 and 1 with its middle at 0.5; at scale 0.2
                // the shift is -0.4.
                const float atX = made.origin.x + shift + scale * x, atY = made.origin.y + shift + scale * y;
                if( atX < 5 || atX > 34 || atY < 4 || atY > 27 )
                    continue;
                EXPECT_NEAR( made.pixel( x, y )[0], 40 + 2 * atX + 3 * atY, 1.5f ) << scale << " " << x << " " << y;
                EXPECT_NEAR( made.pixel( x, y )[1], 200 - atX, 1.5f ) << scale;
                EXPECT_NEAR( made.pixel( x, y )[2], 20 + 4 * atY, 1.5f ) << scale;
            }
    }
    // Enlarged pictures begin with their first row.
    EXPECT_EQ( make( source, { 0, 0, 40, 30 }, 0.25f ).pixel( 0, 0 )[2], 20 );
    // The middles of rows 0 and 1 lie at -0.375 and -0.125, both above the middle of the first
    // source row, so its value comes back unmixed.
    EXPECT_EQ( make( source, { 0, 0, 40, 30 }, 0.25f ).pixel( 0, 1 )[2], 20 );
    const Made copy = make( source, { 0, 0, 40, 30 }, 1 );
    vcf_Image3C converted;
    // The assignment must give the same bytes as create() with the whole picture at scale 1.
    converted = source;
    EXPECT_TRUE( std::equal( copy.image.data.begin(), copy.image.data.end(), converted.data.begin() ) );
}

TEST_F( vcf_Image3CTest, HasABorderBeyondThePicture )
{
    eim_SegmLCByteImage source;
    source.size( 40, 30 );
    source.yPlane()->fill( 200 );
    source.uvPlane()->fill( { 10, 20 } );
    Made made = make( source, { -10, 5, 20, 25 }, 0.5f );
    // 30 places in steps of 0.5 make 60 pixels. The first 10 places lie left of the picture, so
    // pixels 0 to 19 are border.
    EXPECT_EQ( made.image.width, 60 );
    EXPECT_EQ( made.origin.x, -10 );
    EXPECT_EQ( made.origin.y, 5 );
    EXPECT_EQ( made.pixel( 19, 7 )[1], 128 );
    EXPECT_EQ( made.pixel( 20, 7 )[1], 10 );
    made = make( source, { -10, 5, 20, 25 }, 0.5f, 0.5f );
    // With softening 0.5 a step outwards halves the difference to 128: 128 + 72 / 2 = 164, then
    // 128 + 72 / 4 = 146.
    EXPECT_EQ( made.pixel( 19, 7 )[0], 164 );
    EXPECT_EQ( made.pixel( 18, 7 )[0], 146 );
    made = make( source, { 60, 70, 80, 100 }, 2, 0.5f );
    EXPECT_EQ( made.image.width, 10 );
    EXPECT_EQ( made.image.height, 15 );
    EXPECT_EQ( made.origin.x, 60 );
    // The part lies wholly outside, so even with softening its 10 * 15 * 3 bytes are plain border.
    EXPECT_EQ( std::count( made.image.data.begin(), made.image.data.end(), 128 ), 450 );

    // The source is a fourth of a picture, from ( 100, 60 ) on.
    made = make( source, { 92, 80, 140, 120 }, 3, 0, 2, { 100, 60 } );
    // The pixel grid has to meet the picture's edge: three steps of 3 lead back from 100 to 91,
    // which takes in the wanted 92. So pixel 3 is the first of the picture.
    EXPECT_EQ( made.image.width, 16 );
    EXPECT_EQ( made.origin.x, 91 ) << "three pixels beside the picture";
    EXPECT_EQ( made.origin.y, 80 );
    EXPECT_EQ( made.pixel( 2, 5 )[0], 128 );
    EXPECT_EQ( made.pixel( 3, 5 )[0], 200 );
}

TEST_F( vcf_Image3CTest, SumsUpItsChannels )
{
    const Made made = make( ramps( 5, 3 ), { 0, 0, 5, 3 }, 1 );
    eim_IntImage sums, squares;
    made.image.buildIntegrals( sums, squares );
    // The tables have one column and one row more than the picture, and four entries per column: (
    // 5 + 1 ) * 4 = 24.
    ASSERT_EQ( sums.width(), 24 );
    ASSERT_EQ( squares.height(), 4 );
    // The first row and the first column are zero: 24 + 4 entries in one run.
    EXPECT_EQ( std::count( sums.row( 0 ), sums.row( 1 ) + 4, 0 ), 28 );
    int32 sum[3] = {}, square[3] = {};
    for( int32 i = 0; i < 15; ++i )
        for( int32 channel = 0; channel < 3; ++channel )
        {
            const int32 value = made.image.data[3 * i + channel];
            sum[channel] += value;
            square[channel] += value * value;
        }
    const auto corner = []( const eim_IntImage& tableA )
    { return std::vector<int32>( tableA.row( 3 ) + 20, tableA.row( 3 ) + 24 ); };
    EXPECT_THAT( corner( sums ), ElementsAre( sum[0], sum[1], sum[2], 0 ) );
    EXPECT_THAT( corner( squares ), ElementsAre( square[0], square[1], square[2], 0 ) );
}

TEST_F( vcf_Image3CTest, TakesColouredPictures )
{
    vcf_Image3C image;
    eim_RGBByteImage colors;
    colors.size( 2, 1 );
    colors[0] = { 1, 2, 3 };
    colors[1] = { 4, 5, 6 };
    image = colors;
    EXPECT_EQ( image.width, 2 );
    EXPECT_EQ( image.colorFormat, vcf_NO_FORMAT );
    EXPECT_THAT( image.data, ElementsAre( 1, 2, 3, 4, 5, 6 ) );

    eim_SegmLCByteImage coarse = ramps( 8, 8 );
    // Both ways in refuse this ratio, with different messages: the assignment names the ratio,
    // create() the image format.
    coarse.log2SizeRatio( 1, UVSampleFast );
    const std::string signature = "ebs_Object& vcf_Image3C::operator=( const ebs_Object& objectA ):\n";
    EXPECT_THAT( raised( [&] { image = coarse; } ),
                 HasSubstr( signature + "eim_SegmLCByteImage::log2SizeRatio != 0" ) );
    EXPECT_THAT( raised( [&] { image = eim_ByteImage(); } ),
                 HasSubstr( signature + "cannot convert class 'eim_ByteImage&' into 'vcf_Image3C&'" ) );
    EXPECT_THAT( raised(
                     [&] {
                         make( coarse, { 0, 0, 8, 8 }, 1 );
                     } ),
                 HasSubstr( "void vcf_Image3C::create( .... ):\nunhandled image format" ) );
    ebs_IntArr buffer;
    EXPECT_THAT( raised(
                     [&] {
                         image.create( ramps( 8, 8 ), 0, 0, 0, { 0, 0, 8, 8 }, 1, vcf_YRGB, 0, buffer );
                     } ),
                 HasSubstr( "unhandled color format" ) );
}
