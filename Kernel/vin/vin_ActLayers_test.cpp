/*
 * Checks the activation layers against results worked out by hand or with the standard tanh().
 * Layers are built from named fields and run on small images, both through the helpers of
 * vin_testing.h. The 8-bit tanh is compared for every input value at several exponents, because
 * its table must round exactly as the direct computation does. The last tests cover a bias image
 * that is too small and the freeing of biases.
 */
#include "vin_ActLayers.h"
#include "vin_testing.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::ElementsAre;
using testing::HasSubstr;
using vin_testing::imageOf;
using vin_testing::layerOf;
using vin_testing::resultOf;

using vin_ActLayersTest = ebs_testing::Library<vin_initLib>;

static const vin_ImageSize three( 3, 1 );

TEST_F( vin_ActLayersTest, ChangesFloats )
{
    // One value far out, one that clipping leaves alone and one above 1.
    const vin_Image image = imageOf( 3, { -1000, 0.5, 2 } );
    EXPECT_THAT( resultOf( layerOf<vin_TanhLayer>( "r area =", three ), image ),
                 ElementsAre( -1, float( std::tanh( 0.5 ) ), float( std::tanh( 2.0 ) ) ) );
    EXPECT_THAT( resultOf( layerOf<vin_ClinActLayer>( "r area =", three ), image ), ElementsAre( -1, 0.5f, 1 ) );
    EXPECT_THAT( resultOf( layerOf<vin_RlinActLayer>( "r area =", three ), image ), ElementsAre( 0, 0.5f, 2 ) );

    // The sums are 0, 0 and 1002, so both functions are seen at their middle and at their upper
    // end.
    const vin_Image bias = imageOf( 3, { 1000, -0.5, 1000 } );
    EXPECT_THAT( resultOf( layerOf<vin_BiasedTanhLayer>( "r area =", three, "bias =", bias ), image ),
                 ElementsAre( 0, 0, 1 ) );
    // At 1002 the exact function would round to 1 as a float; the fast one stops at 0.99999.
    EXPECT_THAT( resultOf( layerOf<vin_BiasedFermiLayer>( "r area =", three, "bias =", bias ), image ),
                 ElementsAre( 0.5f, 0.5f, 0.99999f ) );
}

// Every 8-bit value at exponents that use all of the curve or little of it.
TEST_F( vin_ActLayersTest, RoundsTanh )
{
    // Holds -128 to 127 in order, so that value i - 128 is at index i.
    vin_Int8Image image;
    image.init( 256, 1, 0, 0 );
    for( int32 i = 0; i < 256; ++i )
        image[i] = int8( i - 128 );
    const auto layer = layerOf<vin_TanhInt8Layer>( "r area =", vin_ImageSize( 256, 1 ) );
    // Each bias is -77 * 2^-9, about -0.15, with an exponent that differs from most of those of
    // the input.
    const auto biased = layerOf<vin_BiasedTanhInt8Layer>(
        "r area =", vin_ImageSize( 256, 1 ), "bias =", imageOf( 256, std::vector<int32>( 256, -77 ), -9 ) );
    // At -30 the inputs are at most 2^-23 in size and the plain result is 0 throughout; at -5 they
    // span -4 to almost 4; at 60 all but 0 lie at the ends of the curve.
    for( const int32 exp : { -30, -12, -9, -7, -6, -5, -2, 3, 60 } )
    {
        image.exp( exp );
        const vin_Int8Image result = resultOf( layer, image ), biasedResult = resultOf( biased, image );
        EXPECT_EQ( result.exp(), -7 );
        EXPECT_EQ( biasedResult.exp(), -7 );
        for( int32 i = 0; i < 256; ++i )
        {
            const double value = std::ldexp( i - 128, exp );
            // Near 1 the product rounds to 128, which int8 cannot hold, hence the limit of 127. At
            // the other end -128 fits.
            const auto rounded = []( double tanhA ) { return std::min( std::lrint( 128 * tanhA ), 127L ); };
            EXPECT_EQ( result[i], rounded( std::tanh( value ) ) ) << value;
            EXPECT_EQ( biasedResult[i], rounded( std::tanh( value - 77 / 512.0 ) ) ) << value;
        }
    }
}

TEST_F( vin_ActLayersTest, ClipsBytes )
{
    const auto clip = layerOf<vin_ClinActInt8Layer>( "r area =", three );
    // At exponent -5 the number 1 is 32, so 31 stays and 33 is clipped.
    EXPECT_EQ( resultOf( clip, imageOf( 3, { -128, 31, 33 }, -5 ) ), imageOf( 3, { -32, 31, 32 }, -5 ) );
    // Here 1 would be 128, so even the extreme values stay.
    EXPECT_EQ( resultOf( clip, imageOf( 3, { -128, 5, 127 }, -7 ) ), imageOf( 3, { -128, 5, 127 }, -7 ) );
    // An exponent this low must not end in a shift by 90 bits.
    EXPECT_EQ( resultOf( clip, imageOf( 3, { -128, 5, 127 }, -90 ) ), imageOf( 3, { -128, 5, 127 }, -90 ) );
    // One unit is 2 here, so everything but 0 is out of range and becomes 0.
    EXPECT_EQ( resultOf( clip, imageOf( 3, { -128, 1, 127 }, 1 ) ), imageOf( 3, { 0, 0, 0 }, 1 ) );
    EXPECT_EQ( resultOf( layerOf<vin_RlinActInt8Layer>( "r area =", three ), imageOf( 3, { -128, 0, 127 }, 2 ) ),
               imageOf( 3, { 0, 0, 127 }, 2 ) );
}

TEST_F( vin_ActLayersTest, NeedsABiasForEachValue )
{
    // Building the layer succeeds with two biases for three values; the error comes when it runs.
    const auto layer = layerOf<vin_BiasedTanhLayer>( "r area =", three, "bias =", imageOf( 2, { 1, 1 } ) );
    EXPECT_THAT( raised(
                     [&] {
                         resultOf( layer, imageOf( 3, { 1, 1, 1 } ) );
                     } ),
                 HasSubstr( "area (3,1) does not fit into image (2,1)" ) );
    // Converting does not check the size either, so the 8-bit layer has to refuse the image
    // itself.
    const ebs_ObjectRef int8Layer = layer.convertToInt8();
    EXPECT_THAT( raised(
                     [&] {
                         resultOf( int8Layer.object<vin_Int8Net>(), imageOf( 3, { 1, 1, 1 }, 0 ) );
                     } ),
                 HasSubstr( "area (3,1) does not fit into image (2,1)" ) );
}

TEST_F( vin_ActLayersTest, FreesSomeBiases )
{
    vin_BiasedTanhLayer tanh = layerOf<vin_BiasedTanhLayer>( "bias =", imageOf( 1, { -3 } ) );
    vin_BiasedFermiLayer fermi = layerOf<vin_BiasedFermiLayer>( "bias =", imageOf( 1, { -3 } ) );
    // The tanh layer keeps its bias of -3 after this, while the Fermi layer loses its own below.
    tanh.free();
    EXPECT_EQ( tanh.minWeight(), -3 );
    EXPECT_EQ( fermi.minWeight(), -3 );
    fermi.free();
    EXPECT_EQ( fermi.minWeight(), 0 );
}
