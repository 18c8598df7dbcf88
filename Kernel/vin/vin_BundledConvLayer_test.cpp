/*
 * Checks the convolution layers against sums computed by plain loops over the same images. pattern
 * and kernelsFor make the input, product computes one expected sum, and Convolution carries the
 * shape between them. Two tests run a float layer, then its convertToInt8 on the quantized image,
 * and expect the same sums clamped to a byte. The others cover rounding by exponents and the
 * refusal of data that do not match.
 */
#include "vin_BundledConvLayer.h"
#include "vin_testing.h"

#include <gmock/gmock.h>

using ebs_testing::arrOf;
using ebs_testing::raised;
using ebs_testing::written;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;
using vin_testing::imageOf;
using vin_testing::layerOf;
using vin_testing::resultOf;

using vin_BundledConvLayerTest = ebs_testing::Library<vin_initLib>;

// Small whole numbers, which both kinds of layers add without rounding.
static vin_Image pattern( int32 widthA, int32 heightA, uint32 seedA )
{
    vin_Image image( { widthA, heightA } );
    // The top three bits give 0 to 7, so the values run from -4 to 3, which bytes at exponent 0
    // hold exactly.
    for( float& value : image )
        value = float( int32( ( seedA = seedA * 1664525 + 1013904223 ) >> 29 ) - 4 );
    return image;
}

// size counts the positions of a kernel, steps the windows; spacing leads from one position to the
// next, step from one window to the next. Across, a position is fBundle numbers wide, so columns
// need that factor.
struct Convolution
{
    int32 fBundle, rBundle;
    vin_ImageSize size;
    ets_Int2DVec spacing, step;
    vin_ImageSize steps;
};

// The expected sum of one window, without the layers' code. columnA counts numbers, not positions:
// with fBundle 3 and spacing 2 across, position i begins 6 * i numbers to its right.
static float product( const vin_Image& imageA, const vin_Image& kernelA, const Convolution& shapeA, int32 columnA,
                      int32 rowA )
{
    float sum = 0;
    for( int32 j = 0; j < shapeA.size.h; ++j )
        for( int32 i = 0; i < shapeA.size.w; ++i )
            for( int32 c = 0; c < shapeA.fBundle; ++c )
                sum += kernelA.row( j )[i * shapeA.fBundle + c] *
                       imageA.row( rowA + j * shapeA.spacing.y )[columnA + i * shapeA.spacing.x * shapeA.fBundle + c];
    return sum;
}

static vin_ImageArr kernelsFor( const Convolution& shapeA )
{
    vin_ImageArr kernels;
    for( int32 i = 0; i < shapeA.rBundle; ++i )
        kernels.append( pattern( shapeA.size.w * shapeA.fBundle, shapeA.size.h, 7 * i ) );
    return kernels;
}

// Numbers of kernels and of values in a row that leave rests; kernels with gaps; windows that overlap and do not.
TEST_F( vin_BundledConvLayerTest, MultipliesWindows )
{
    // In groups of four, as vin_Int8Kernels packs them, 1, 5, 16, 29, 8 and 9 kernels make 1, 2,
    // 4, 8, 2 and 3 groups, so its blocks of four, two and one group would all occur.
    const Convolution shapes[] = {
        { 1, 1, { 1, 1 }, { 1, 1 }, { 1, 1 }, { 3, 1 } },  { 3, 5, { 3, 2 }, { 1, 1 }, { 1, 1 }, { 4, 3 } },
        { 2, 16, { 2, 2 }, { 2, 2 }, { 1, 2 }, { 3, 2 } }, { 3, 29, { 2, 3 }, { 3, 1 }, { 2, 1 }, { 2, 2 } },
        { 4, 8, { 3, 3 }, { 1, 2 }, { 3, 1 }, { 2, 2 } },  { 4, 9, { 2, 3 }, { 1, 2 }, { 1, 1 }, { 3, 2 } } };
    for( const Convolution& shape : shapes )
    {
        const vin_ImageArr kernels = kernelsFor( shape );
        const vin_ImageSize area( shape.steps.w * shape.rBundle, shape.steps.h );
        const auto layer = layerOf<vin_BundledConvLayer>(
            "f bundle =", shape.fBundle, "r bundle =", shape.rBundle, "kernel size =", shape.size,
            "kernel spacing =", shape.spacing, "step =", shape.step, "r size =", shape.steps, "r area =", area,
            "weight image arr =", kernels, "r exp =", 0 );
        const vin_Image image = pattern( 40, 12, 5 );

        std::vector<float> sums, clipped;
        // By row, window and kernel, as the results of one window stand side by side. Column 2 and
        // row 1 are the offset given to fwdMap below.
        for( int32 y = 0; y < shape.steps.h; ++y )
            for( int32 x = 0; x < shape.steps.w; ++x )
                for( const vin_Image& kernel : kernels )
                    sums.push_back(
                        product( image, kernel, shape, 2 + x * shape.step.x * shape.fBundle, 1 + y * shape.step.y ) );
        // At the result exponent 0 a byte holds the sum itself, up to its limits.
        for( const float sum : sums )
            clipped.push_back( std::clamp( sum, -128.0f, 127.0f ) );

        vin_Image result( area );
        layer.fwdMap( { 2, 1 }, {}, image, result );
        EXPECT_THAT( result, ElementsAreArray( sums ) );

        vin_Int8Image image8, result8;
        image8.quantize( image, 0 );
        result8.size( area );
        ebs_ObjectStack stack;
        const ebs_ObjectRef int8Layer = layer.convertToInt8();
        int8Layer.object<vin_Int8Net>().fwdMap( { 2, 1 }, {}, image8, result8, stack );
        EXPECT_THAT( result8, ElementsAreArray( clipped ) );
    }
}

// Windows 4 columns apart in groups of 2 x 2; the rows of a group touch, the groups begin 4 rows apart.
TEST_F( vin_BundledConvLayerTest, PoolsWindows )
{
    const Convolution shape = { 2, 3, { 2, 2 }, { 1, 1 }, {}, {} };
    const vin_ImageArr kernels = kernelsFor( shape );
    const auto layer = layerOf<vin_BundledConvPoolFwdLayer>(
        "f bundle =", 2, "r bundle =", 3, "kernel size =", shape.size, "conv step =", ets_Int2DVec( 4, 2 ),
        "pool size =", vin_ImageSize( 2, 2 ), "pool steps =", vin_ImageSize( 2, 2 ), "r area =", vin_ImageSize( 6, 2 ),
        "weight image arr =", kernels, "r exp =", 0 );
    // The last window begins at column 12 and row 5 and takes 4 columns and 2 rows, so 16 x 7 is
    // just enough.
    vin_Image image = pattern( 16, 7, 3 );
    for( const float offset : { 0.0f, -8.0f } ) // all sums may be negative
    {
        for( float& value : image )
            value += offset;
        std::vector<float> greatest;
        // Groups lie 8 columns apart, the step 4 times the pool width 2, and 4 rows apart, the
        // step 2 times the pool height 2. Inside a group the second row of windows is one row
        // down.
        for( const int32 row : { 0, 4 } )
            for( const int32 column : { 0, 8 } )
                for( const vin_Image& kernel : kernels )
                    greatest.push_back( std::max( { product( image, kernel, shape, column, row ),
                                                    product( image, kernel, shape, column + 4, row ),
                                                    product( image, kernel, shape, column, row + 1 ),
                                                    product( image, kernel, shape, column + 4, row + 1 ) } ) );
        EXPECT_THAT( resultOf( layer, image ), ElementsAreArray( greatest ) );

        vin_Int8Image image8;
        image8.quantize( image, 0 );
        // Clamping keeps the order, so it does not matter whether the layer clamps before or after
        // it takes the greatest.
        for( float& sum : greatest )
            sum = std::clamp( sum, -128.0f, 127.0f );
        const ebs_ObjectRef int8Layer = layer.convertToInt8();
        EXPECT_THAT( resultOf( int8Layer.object<vin_Int8Net>(), image8 ), ElementsAreArray( greatest ) );
    }
}

// The image's 10 at exponent -2 is 2.5, the weights are 3 / 2 and 3 / 8. The products 3.75 and
// 0.9375 are 15 and 3.75 quarters, and the latter rounds to 4. One shift for both kernels could
// not give this.
TEST_F( vin_BundledConvLayerTest, RoundsEachKernelByItsExponent )
{
    const auto layer = layerOf<vin_BundledConvInt8Layer>(
        "r exp =", -2, "f bundle =", 1, "r bundle =", 2, "kernel size =", vin_ImageSize( 1, 1 ),
        "r size =", vin_ImageSize( 1, 1 ), "r area =", vin_ImageSize( 2, 1 ),
        "weight image arr =", arrOf<vin_Int8ImageArr>( { imageOf( 1, { 3 }, -1 ), imageOf( 1, { 3 }, -3 ) } ) );
    EXPECT_EQ( resultOf( layer, imageOf( 1, { 10 }, -2 ) ), imageOf( 2, { 15, 4 }, -2 ) );
}

TEST_F( vin_BundledConvLayerTest, RefusesWhatDoesNotFit )
{
    // Runs a layer on a 4 x 1 image in floats and in bytes, which must agree on whether they raise
    // an error, and returns the text of the float run. fieldsA stands last, so it can give a field
    // such as f bundle another value.
    const auto attempt = []( const char* fieldsA, const vin_ImageArr& kernelsA )
    {
        const auto layer =
            layerOf<vin_BundledConvLayer>( "f bundle = 1 r bundle = 1 kernel size = vin_ImageSize 1.00 { w = 2 h = 1 }",
                                           "r area =", vin_ImageSize( 3, 1 ), "weight image arr =", kernelsA, fieldsA );
        const std::string text = raised( [&] { resultOf( layer, vin_Image( { 4, 1 }, 0 ) ); } );
        const ebs_ObjectRef int8Layer = layer.convertToInt8();
        const auto runInt8 = [&] { resultOf( int8Layer.object<vin_Int8Net>(), imageOf( 4, { 0, 0, 0, 0 }, 0 ) ); };
        EXPECT_EQ( raised( runInt8 ) == "nothing", text == "nothing" ) << text;
        return text;
    };
    const char* const three = "r size = vin_ImageSize 1.00 { w = 3 h = 1 }";
    const auto kernels = arrOf<vin_ImageArr>( { imageOf( 2, { 1, 1 } ) } );
    // Three windows of 2 positions at step 1 need 2 + 2 = 4 columns and just fit.
    EXPECT_EQ( attempt( three, kernels ), "nothing" );
    EXPECT_THAT( attempt( three, vin_ImageArr() ), HasSubstr( "1 weight images of 2 pixels required" ) );
    EXPECT_THAT( attempt( three, arrOf<vin_ImageArr>( { imageOf( 1, { 1 } ) } ) ), HasSubstr( "required" ) );
    // The first three want 5 columns, a second row and 6 columns; the others would overflow int32
    // if sizes were multiplied in it. The weights do not match the huge bundles either, but the
    // message is about the image, so that check comes first.
    for( const char* const fields :
         { "r size = vin_ImageSize 1.00 { w = 4 h = 1 }", "r size = vin_ImageSize 1.00 { w = 3 h = 2 }",
           "r size = vin_ImageSize 1.00 { w = 3 h = 1 } step = ( 2, 1 )",
           "r size = vin_ImageSize 1.00 { w = 3 h = 1 } kernel spacing = ( 2147483647, 1 )",
           "r size = vin_ImageSize 1.00 { w = 3 h = 1 } f bundle = 2147483647",
           "r size = vin_ImageSize 1.00 { w = 3 h = 1 } f bundle = 2147483647 r bundle = 0" } )
        EXPECT_THAT( attempt( fields, kernels ), HasSubstr( "does not fit into image (" ) ) << fields;
    // Raised while the layer is built, outside the raised in attempt, so the outer one has to
    // catch it.
    EXPECT_THAT( raised( [&] { attempt( "step = ( -1, 1 )", kernels ); } ), HasSubstr( "cannot be negative" ) );

    // Data that end early leave nothing of the kernels before, of which the next run would want more.
    const auto fields = []( int32 kernelsA )
    {
        vin_ImageArr kernels;
        kernels.size( kernelsA );
        std::fill( kernels.begin(), kernels.end(), imageOf( 1, { 1 } ) );
        return "vin_BundledConvLayer 1.00 { f bundle = 1 r bundle = " + std::to_string( kernelsA ) +
               " kernel size = " + written( vin_ImageSize( 1, 1 ) ) + "r size = " + written( vin_ImageSize( 1, 1 ) ) +
               "r area = " + written( vin_ImageSize( 8, 1 ) ) + "weight image arr = " + written( kernels );
    };
    const vin_Image image( { 1, 1 }, 0 );
    vin_BundledConvLayer layer;
    layer.fromString( ( fields( 1 ) + "}" ).c_str() );
    EXPECT_EQ( raised( [&] { resultOf( layer, image ); } ), "nothing" );
    EXPECT_THAT( raised( [&] { layer.fromString( fields( 8 ).c_str() ); } ), HasSubstr( "'}' expected" ) );
    // The failed reading has already set r bundle to 8, but the one kernel from before is gone, so
    // the run is refused.
    EXPECT_THAT( raised( [&] { resultOf( layer, image ); } ), HasSubstr( "8 weight images of 1 pixels required" ) );
}
