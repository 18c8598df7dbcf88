/*
 * Pools one small image with four shapes of window and compares the results with listed numbers,
 * first in floats and then in bytes after convertToInt8.
 */
#include "vin_BundledMaxPoolLayer.h"
#include "vin_testing.h"

#include <gmock/gmock.h>

using testing::ElementsAreArray;
using vin_testing::imageOf;
using vin_testing::layerOf;
using vin_testing::resultOf;

using vin_BundledMaxPoolLayerTest = ebs_testing::Library<vin_initLib>;

TEST_F( vin_BundledMaxPoolLayerTest, TakesTheGreatestOfEachChannel )
{
    // Four positions of three channels in each of three rows.
    const std::vector<float> values = { 1,  -9, 5, 2,  -8, 4, 3, -7, 3, 4, -6, 2, //
                                        9,  -5, 1, 0,  -4, 0, 7, -3, 9, 8, -2, 8, //
                                        -1, 6,  7, 10, 5,  6, 5, 4,  5, 6, 3,  4 };
    // Squares of 2 and 3 reach bundleMax2x2 and bundleMax3x3, the last two rows the general
    // bundleMax. The first window holds 1, 2, 9 and 0 in its first channel, which gives 9, and -9,
    // -8, -5 and -4 in its second, which gives -4: a greatest that began at 0 would fail.
    const struct
    {
        vin_ImageSize window;
        ets_Int2DVec step;
        vin_ImageSize steps;
        std::vector<float> results;
    } rows[] = { { { 2, 2 }, { 2, 2 }, { 2, 1 }, { 9, -4, 5, 8, -2, 9 } },
                 { { 3, 3 }, { 1, 1 }, { 2, 1 }, { 10, 6, 9, 10, 5, 9 } },
                 { { 2, 3 }, { 2, 1 }, { 2, 1 }, { 10, 6, 7, 8, 4, 9 } },
                 { { 1, 1 }, { 3, 2 }, { 2, 2 }, { 1, -9, 5, 4, -6, 2, -1, 6, 7, 6, 3, 4 } } };
    for( const auto& row : rows )
    {
        const auto layer = layerOf<vin_BundledMaxPoolLayer>(
            "f bundle =", 3, "pool area =", row.window, "step =", row.step, "steps =", row.steps,
            "r area =", vin_ImageSize( row.steps.w * 3, row.steps.h ) );
        EXPECT_THAT( resultOf( layer, imageOf( 12, values ) ), ElementsAreArray( row.results ) );

        const ebs_ObjectRef int8Layer = layer.convertToInt8();
        const vin_Int8Image result = resultOf( int8Layer.object<vin_Int8Net>(),
                                               imageOf( 12, std::vector<int32>( values.begin(), values.end() ), 4 ) );
        EXPECT_THAT( result, ElementsAreArray( row.results ) );
        // Pooling changes no byte, so the exponent has to come out as it went in.
        EXPECT_EQ( result.exp(), 4 );
    }
}
