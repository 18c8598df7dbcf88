/*
 * Checks the normalization of two bundles of two numbers, in floats and in bytes, with and without
 * a ground.
 */
#include "vin_BundledNormLayer.h"
#include "vin_testing.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using vin_testing::imageOf;
using vin_testing::layerOf;
using vin_testing::resultOf;

using vin_BundledNormLayerTest = ebs_testing::Library<vin_initLib>;

static vin_BundledNormLayer layerWith( float groundA )
{
    return layerOf<vin_BundledNormLayer>( "r area =", vin_ImageSize( 4, 1 ), "f bundle =", 2, "x bundles =", 2,
                                          "ground =", groundA );
}

TEST_F( vin_BundledNormLayerTest, GivesBundlesTheSameLength )
{
    EXPECT_THAT( resultOf( layerWith( 0 ), imageOf( 4, { 3, 4, -2, 0 } ) ), ElementsAre( 0.6f, 0.8f, -1, 0 ) );
    // A bundle of zeros at ground 0 has no length to divide by and must stay 0.
    EXPECT_THAT( resultOf( layerWith( 0 ), imageOf( 4, { 0, 0, 0, -5 } ) ), ElementsAre( 0, 0, 0, -1 ) );
    // 9 + 16 + 11 = 36, so the numbers are divided by 6.
    EXPECT_THAT( resultOf( layerWith( 11 ), imageOf( 4, { 3, 4, 0, 0 } ) ), ElementsAre( 0.5f, 4 / 6.0f, 0, 0 ) );
}

TEST_F( vin_BundledNormLayerTest, GivesBundlesOfBytesTheSameLength )
{
    const auto norm = []( float groundA, const std::vector<int32>& valuesA, int32 expA )
    {
        const ebs_ObjectRef layer = layerWith( groundA ).convertToInt8();
        return resultOf( layer.object<vin_Int8Net>(), imageOf( 4, valuesA, expA ) );
    };
    // The result 1 would be 128 at exponent -7 and ends at 127.
    EXPECT_EQ( norm( 0, { 64, 0, 0, 0 }, -7 ), imageOf( 4, { 127, 0, 0, 0 }, -7 ) );
    // 0.6 * 128 = 76.8 and -0.8 * 128 = -102.4 are rounded, and -1 is -128, which fits. At ground
    // 0 the input's exponent 5 cancels out.
    EXPECT_EQ( norm( 0, { 3, -4, -1, 0 }, 5 ), imageOf( 4, { 77, -102, -128, 0 }, -7 ) );
    EXPECT_EQ( norm( 11, { 3, 4, 0, 0 }, 0 ), imageOf( 4, { 64, 85, 0, 0 }, -7 ) );
}
