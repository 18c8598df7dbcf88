#include "ets_FloatVec.h"
#include "vin_testing.h"

#include <gmock/gmock.h>

using ebs_testing::arrOf;
using ebs_testing::raised;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;
using vin_testing::imageOf;

using vin_ImageTest = ebs_testing::Library<vin_initLib>;

static constexpr float infinite = std::numeric_limits<float>::infinity();

template<class Image>
static void expectSections( const Image& imageA ) // of two rows from 0 to 23 and from 30 to 53
{
    Image section;
    imageA.getSubImage( { 22, 0 }, { 2, 2 }, section );
    EXPECT_THAT( section, ElementsAre( 22, 23, 52, 53 ) );
    // Positions 0, 2 and 4 of those that begin at column 4.
    imageA.getSubImage( { 4, 0 }, { 2, 1 }, { 3, 2 }, 4, section );
    EXPECT_EQ( section.width(), 12 );
    EXPECT_THAT( section, ElementsAreArray( { 4,  5,  6,  7,  12, 13, 14, 15, 20, 21, 22, 23,
                                              34, 35, 36, 37, 42, 43, 44, 45, 50, 51, 52, 53 } ) );
    const std::string name = Image::record().name();
    EXPECT_THAT( raised(
                     [&] {
                         imageA.getSubImage( { 23, 0 }, { 2, 2 }, section );
                     } ),
                 HasSubstr( "void " + name + "::getSubImage( const vin_Offset& offsetA, const vin_ImageSize& sizeA, " +
                            name + "& imageA ) const:\noffset (23,0) and area (2,2) does not fit into image (24,2)" ) );
    EXPECT_THAT( raised(
                     [&] {
                         imageA.getSubImage( { 5, 0 }, { 2, 1 }, { 3, 2 }, 4, section );
                     } ),
                 HasSubstr( "offset (5,0) and area (20,2) does not fit into image (24,2)" ) );
    EXPECT_FALSE( imageA.fits( { INT32_MAX, 0 }, { 2, 2 } ) );
}

TEST_F( vin_ImageTest, CutsSections )
{
    vin_Image floats( { 24, 2 } );
    vin_Int8Image numbers;
    numbers.init( 24, 2, 0, -3 );
    for( int32 i = 0; i < floats.size(); ++i )
        floats[i] = numbers[i] = int8( i < 24 ? i : i + 6 );
    expectSections( floats );
    expectSections( numbers );
    vin_Int8Image section;
    numbers.getSubImage( {}, { 1, 1 }, section );
    EXPECT_EQ( section.exp(), -3 );
}

TEST_F( vin_ImageTest, QuantizesFloats )
{
    const struct
    {
        std::vector<float> values;
        int32 exp;
        std::vector<int32> pixels;
    } rows[] = { { { 127, -1 }, 0, { 127, -1 } },     { { 1, 0 }, -6, { 64, 0 } },
                 { { 200, -3 }, 1, { 100, -2 } }, // ties to even
                 { { 5, -128 }, 1, { 2, -64 } },      { { 0, 0 }, 0, { 0, 0 } },
                 { { 1e-44f, 0 }, -153, { 112, 0 } }, // 7 * 2^-149, which is no normal number
                 { { infinite, 0 }, 122, { 127, 0 } } };
    for( const auto& row : rows )
    {
        vin_Int8Image image;
        image.quantize( imageOf( 2, row.values ) );
        EXPECT_EQ( image.exp(), row.exp ) << row.values[0];
        EXPECT_THAT( image, ElementsAreArray( row.pixels ) ) << row.values[0];
    }

    vin_Int8Image image;
    image.quantize( imageOf( 3, { 2.5, 3.5, -200, 300, NAN, -0.5 } ), 0 );
    EXPECT_THAT( image, ElementsAre( 2, 4, -128, 127, -128, 0 ) );
    ets_FloatVec vec;
    imageOf( 2, { 64, -128 }, -7 ).copyToVec( vec );
    EXPECT_THAT( vec, ElementsAre( 0.5f, -1 ) );
}

TEST_F( vin_ImageTest, Calculates )
{
    vin_Image image = imageOf( 3, { 1, 2, 3, 4, 5, NAN } );
    const vin_Image kernel = imageOf( 2, { 1, 10, 100, 1000 } );
    EXPECT_EQ( image.correlate( { 0, 0 }, kernel ), 5421 );
    EXPECT_EQ( kernel.dotProduct( image ), 4321 );
    EXPECT_EQ( image.maxValue( { 0, 0 }, { 2, 1 }, { 2, 2 } ), 4 );
    EXPECT_TRUE( image.hasNaN() );

    image.init( 2, 2, 3 );
    image += kernel;
    EXPECT_THAT( image, ElementsAre( 4, 13, 103, 1003 ) );
    image -= kernel;
    EXPECT_THAT( image, ElementsAre( 3, 3, 3, 3 ) );
    EXPECT_THAT( raised( [&] { image -= vin_Image( { 3, 1 } ); } ), HasSubstr( "images differ in size (4 vs. 3)" ) );

    EXPECT_EQ( vin_ImageArr().maxValue(), 0 );
    const auto images = arrOf<vin_ImageArr>( { kernel, imageOf( 1, { -2 } ) } );
    EXPECT_EQ( images.minValue(), -2 );
    EXPECT_EQ( images.maxValue(), 1000 );
    const eim_FloatImage plain( kernel );
    EXPECT_FALSE( kernel == static_cast<const ebs_Object&>( plain ) ) << "another class";
    EXPECT_FALSE( images.hasNaN() );
}

TEST_F( vin_ImageTest, ReadsArraysOfOtherImages )
{
    vin_Int8ImageArr images;
    images.fromString( "vin_Int8ImageArr 1.00 { NULL vin_Image 1.00 width = 1 height = 1 1 }" );
    ASSERT_EQ( images.size(), 2 );
    EXPECT_EQ( images[0].size(), 0 );
    EXPECT_EQ( images[1], imageOf( 1, { 64 }, -6 ) );
}

TEST_F( vin_ImageTest, RefusesAreasBeyondMemory )
{
    for( const char* const sides :
         { "w = -1", "w = 70000 h = 70000", "w = 2147483647 h = 2147483647", "w = 0 h = 759000000" } )
        EXPECT_NE( raised( [&] { vin_ImageSize().fromString( ebs_String( "vin_ImageSize 1.00 { %s }", sides ) ); } ),
                   "nothing" )
            << sides;
}
