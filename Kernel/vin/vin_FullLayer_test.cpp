/*
 * Checks the fully connected layers with sums that can be done by hand. The first test runs one
 * set of weights as floats and as 8-bit numbers, with offsets into larger images. The second one
 * varies weight and exponent to see how sums are rounded and limited.
 */
#include "vin_FullLayer.h"
#include "vin_testing.h"

#include <gmock/gmock.h>

using ebs_testing::arrOf;
using testing::ElementsAre;
using vin_testing::imageOf;
using vin_testing::layerOf;
using vin_testing::resultOf;

using vin_FullLayerTest = ebs_testing::Library<vin_initLib>;

TEST_F( vin_FullLayerTest, WeighsItsFront )
{
    const auto weights = arrOf<vin_ImageArr>( { imageOf( 2, { 1, 2, 4, 8 } ), imageOf( 2, { 0, 0, 0, -0.5 } ) } );
    const auto layer = layerOf<vin_FullLayer>( "f area =", vin_ImageSize( 2, 2 ), "r area =", vin_ImageSize( 1, 2 ),
                                               "weight image arr =", weights, "r exp =", -3 );
    // The 9s must survive everywhere but in column 2 of rows 1 and 2.
    vin_Image result( { 3, 3 }, 9 );
    // The front is 1, 2, 3, 4, as the offset skips the 7s. This gives 1 + 4 + 12 + 32 = 49 and 4 *
    // -0.5 = -2.
    layer.fwdMap( { 1, 0 }, { 2, 1 }, imageOf( 3, { 7, 1, 2, 7, 3, 4 } ), result );
    EXPECT_THAT( result, ElementsAre( 9, 9, 9, 9, 9, 49, 9, 9, -2 ) );

    // The 8-bit form reads its front in a wider image too.
    const ebs_ObjectRef int8Layer = layer.convertToInt8();
    vin_Int8Image result8;
    result8.init( 1, 2, 0, 0 );
    ebs_ObjectStack stack;
    int8Layer.object<vin_Int8Net>().fwdMap( { 1, 0 }, {}, imageOf( 3, { 7, 1, 2, 7, 3, 4 }, -2 ), result8, stack );
    EXPECT_EQ( result8, imageOf( 1, { 98, -4 }, -3 ) ); // a quarter of the results above, in eighths
}

TEST_F( vin_FullLayerTest, RoundsAndSaturates )
{
    // The inputs add up to 100 and both exponents are -7, so a sum is 100 times the weight in
    // steps of two to the power of -14. Weight -5 with exponent -13 gives -500 / 2 = -250, which
    // is limited to -128. Halves go up. The last rows shift by 31, 32 and far more bits and must
    // still give 0.
    const struct
    {
        int32 weight;
        int32 rExp;
        int32 result;
    } rows[] = { { 1, -7, 1 },     { 1, -14, 100 }, { 127, -14, 127 }, { -127, -14, -128 }, { -5, -13, -128 },
                 { -1, -12, -25 }, { 1, -11, 13 },  { -1, -11, -12 }, // 12.5 and -12.5
                 { 1, -15, 127 },  { 0, -99, 0 },   { 1, 17, 0 },      { -1, 18, 0 },       { 1, 2147483647, 0 } };
    for( const auto& row : rows )
    {
        const auto layer = layerOf<vin_FullInt8Layer>(
            "r exp =", row.rExp, "f area =", vin_ImageSize( 4, 1 ), "r area =", vin_ImageSize( 1, 1 ),
            "weight image arr =",
            arrOf<vin_Int8ImageArr>( { imageOf( 4, { row.weight, row.weight, row.weight, row.weight }, -7 ) } ) );
        const vin_Int8Image result = resultOf( layer, imageOf( 4, { 10, 20, 30, 40 }, -7 ) );
        EXPECT_EQ( result[0], row.result ) << row.weight << ' ' << row.rExp;
        EXPECT_EQ( result.exp(), row.rExp );
    }
}
