/*
 * Checks networks in their float and int8 forms, alone and stacked, on inputs small enough to
 * follow by hand. sumOf() and smallNet() build the networks that most of the simpler tests share,
 * and convertToInt8() makes the second form, which is expected to give the same values within its
 * coarser steps. Int8 images carry an exponent: a stored number n stands for n times 2 to that
 * power. Other tests cover weights, empty stacks, the old text format and images that do not fit.
 * The last one runs a whole chain of layers in both forms and compares the results.
 */
#include "ets_FloatVec.h"
#include "vin_ActLayers.h"
#include "vin_BundledConvLayer.h"
#include "vin_BundledMaxPoolLayer.h"
#include "vin_BundledNormLayer.h"
#include "vin_FullLayer.h"
#include "vin_testing.h"

#include <gmock/gmock.h>

using ebs_testing::arrOf;
using ebs_testing::raised;
using testing::ElementsAre;
using testing::HasSubstr;
using vin_testing::imageOf;
using vin_testing::layerOf;
using vin_testing::resultOf;
using vin_testing::stackOf;

using vin_NetTest = ebs_testing::Library<vin_initLib>;

// One result: the sum of widthA neighbouring pixels times factorA, since the weights are all
// alike. With width 2 and factor 3, the pixels 1 and 2 give 9.
static vin_FullLayer sumOf( int32 widthA, float factorA )
{
    return layerOf<vin_FullLayer>(
        "f area =", vin_ImageSize( widthA, 1 ), "r area =", vin_ImageSize( 1, 1 ),
        "weight image arr =", arrOf<vin_ImageArr>( { vin_Image( { widthA, 1 }, factorA ) } ) );
}

// Cuts each of three pixels to the range 0 to 1, then takes -0.5 times their sum. So -5, 0.5 and 7
// become 0, 0.5 and 1, and the result is -0.75.
static vin_NetStack smallNet()
{
    return stackOf<vin_NetStack>( layerOf<vin_RlinActLayer>( "r area =", vin_ImageSize( 3, 1 ) ),
                                  layerOf<vin_ClinActLayer>( "r area =", vin_ImageSize( 3, 1 ) ), sumOf( 3, -0.5f ) );
}

TEST_F( vin_NetTest, PassesResultsOn )
{
    const vin_NetStack net = smallNet();
    EXPECT_EQ( net.fArea().w, 3 );
    EXPECT_EQ( net.rArea().w, 1 );
    // The nines surround the three pixels at ( 1, 1 ), so a wrong offset would show in the result.
    const vin_Image image = imageOf( 4, { 9, 9, 9, 9, 9, -5, 0.5, 7 } );
    vin_Image result( { 2, 2 }, 0 );
    net.fwdMap( { 1, 1 }, { 1, 1 }, image, result );
    // The result goes to ( 1, 1 ) and the other places keep their 0.
    EXPECT_THAT( result, ElementsAre( 0, 0, 0, -0.75f ) );
    // Without offsets the network sees the first three nines. Each is cut to 1, and -0.5 * 3 is
    // -1.5.
    EXPECT_EQ( net.activity( image ), -1.5f );

    const ebs_ObjectRef int8Ref = net.convertToInt8();
    const auto& int8Net = int8Ref.object<vin_Int8Net>();
    vin_Int8Image result8;
    result8.init( 2, 2, 0, 0 );
    ebs_ObjectStack stack;
    // With exponent -4 the numbers 8 and 112 stand for 8 / 16 = 0.5 and 112 / 16 = 7, the same
    // input as above. The result -48 with exponent -6 is -48 / 64 = -0.75.
    int8Net.fwdMap( { 1, 1 }, { 1, 1 }, imageOf( 4, { 9, 9, 9, 9, 9, -5, 8, 112 }, -4 ), result8, stack );
    EXPECT_EQ( result8, imageOf( 2, { 0, 0, 0, -48 }, -6 ) );
    // Scratch objects must be back off the stack when the call ends.
    EXPECT_EQ( stack.size(), 0 );
    EXPECT_EQ( int8Net.activity( imageOf( 3, { -5, 8, 112 }, -4 ) ), -0.75f );
}

TEST_F( vin_NetTest, MapsVectors )
{
    const vin_NetStack net = smallNet();
    auto vec = arrOf<ets_FloatVec>( { -5, 0.5, 7 } );
    // Input and result may be the same vector, although its size changes from 3 to 1. That is why
    // the next call, which gets the shortened vector, is refused.
    net.map( vec, vec );
    EXPECT_THAT( vec, ElementsAre( -0.75f ) );
    EXPECT_THAT( raised( [&] { net.map( vec ); } ), HasSubstr( "vector size (1) differs from required size (3x1)" ) );
}

TEST_F( vin_NetTest, KnowsItsWeights )
{
    // The range of weights includes 0: an empty stack gives 0, and smallNet() has a maximum of 0
    // although its weights are all -0.5.
    EXPECT_EQ( vin_NetStack().minWeight(), 0 );
    EXPECT_EQ( smallNet().minWeight(), -0.5f );
    EXPECT_EQ( smallNet().maxWeight(), 0 );
    EXPECT_FALSE( smallNet().hasNaN() );

    const float weight = 1234.5f, nan = NAN; // which only binary data can hold
    std::string bytes = ebs_testing::written( stackOf<vin_NetStack>( sumOf( 1, weight ) ), esm_IO_BINARY );
    // Looks for the four bytes of the weight in the written network and puts those of NaN in their
    // place. 1234.5 is exact as a float, so its bytes are the same here and in the data.
    const auto found = std::search( bytes.begin(), bytes.end(), reinterpret_cast<const char*>( &weight ),
                                    reinterpret_cast<const char*>( &weight + 1 ) );
    std::copy_n( reinterpret_cast<const char*>( &nan ), sizeof nan, found );
    vin_NetStack damaged;
    ebs_testing::read( damaged, bytes );
    EXPECT_TRUE( damaged.hasNaN() );
}

TEST_F( vin_NetTest, StacksMayBeEmpty )
{
    EXPECT_THAT( raised( [] { vin_NetStack().fArea(); } ),
                 HasSubstr( "const vin_ImageSize& vin_NetStack::fArea() const:\nnetwork is empty" ) );
    EXPECT_THAT( raised( [] { vin_Int8NetStack().rArea(); } ),
                 HasSubstr( "const vin_ImageSize& vin_Int8NetStack::rArea() const:\nnetwork is empty" ) );
    // An empty stack has no layer to tell its areas, but running it is no error. Nothing writes to
    // the result, which keeps its 5.
    vin_Image result( { 1, 1 }, 5 );
    vin_NetStack().fwdMap( vin_Image(), result );
    EXPECT_EQ( result[0], 5 );
}

TEST_F( vin_NetTest, ReadsOldStacks )
{
    // Begins with a filled stack to show that reading replaces the layers. The old format holds
    // one network or none: 3 * ( 1 + 2 ) = 9 comes from the new one, and a least weight of 0
    // instead of 3 or -0.5 shows that nothing was left.
    vin_NetStack net = smallNet();
    net.fromString(
        ( "vin_NetStack 1.00 { ebs_ObjectRef to " + ebs_testing::written( sumOf( 2, 3 ) ) + " }" ).c_str() );
    EXPECT_EQ( net.activity( imageOf( 2, { 1, 2 } ) ), 9 );
    net.fromString( "vin_NetStack 1.00 { }" );
    EXPECT_EQ( net.minWeight(), 0 );
}

// A stack cannot be converted if one of its layers cannot. The error names that layer, not the
// stack.
TEST_F( vin_NetTest, SomeLayersHaveNoInt8Form )
{
    EXPECT_THAT( raised( [] { stackOf<vin_NetStack>( vin_BiasedFermiLayer() ).convertToInt8(); } ),
                 HasSubstr( "function is not available in vin_BiasedFermiLayer" ) );
}

TEST_F( vin_NetTest, LayersRefuseImagesThatAreTooSmall )
{
    // Each layer here reads an area of 3 x 1, so an image 2 wide lacks one column. Layers must
    // notice this before they touch pixels outside the image.
    const vin_ImageSize area( 3, 1 );
    ebs_ObjectArr layers;
    layers.append() = sumOf( 3, 1 );
    layers.append() = layerOf<vin_BundledMaxPoolLayer>(
        "f bundle = 1 step = ( 1, 0 )", "pool area =", vin_ImageSize( 1, 1 ), "r area =", area, "steps =", area );
    layers.append() = layerOf<vin_BundledNormLayer>( "r area =", area, "f bundle = 3 x bundles = 1" );
    layers.append() = layerOf<vin_RlinActLayer>( "r area =", area );
    for( const ebs_ObjectRef& ref : layers )
    {
        const auto& layer = ref.object<vin_Net>();
        const ebs_ObjectRef int8Ref = layer.convertToInt8();
        const auto& int8Layer = int8Ref.object<vin_Int8Net>();
        const vin_Int8Image image = imageOf( 3, { 1, 1, 1 }, 0 );
        vin_Image result;
        vin_Int8Image result8;
        ebs_ObjectStack stack;
        for( const std::string& text : { raised(
                                             [&] {
                                                 resultOf( layer, vin_Image( { 2, 1 }, 0 ) );
                                             } ),
                                         raised(
                                             [&] {
                                                 resultOf( int8Layer, imageOf( 2, { 1, 1 }, 0 ) );
                                             } ) } )
            EXPECT_THAT( text, HasSubstr( "does not fit into image (2,1)" ) ) << layer.classId().name();
        // Here the input has the right size but the result image is empty. Results need room
        // beforehand, as layers do not make it themselves.
        for( const std::string& text : { raised( [&] { layer.fwdMap( vin_Image( area, 0 ), result ); } ),
                                         raised( [&] { int8Layer.fwdMap( image, result8, stack ); } ) } )
            EXPECT_THAT( text, HasSubstr( "does not fit into image (0,0)" ) ) << layer.classId().name();
    }
}

// A network like those that look for faces: convolution, pooling, norm, curve, decision.
TEST_F( vin_NetTest, Int8FormAgreesWithFloats )
{
    // Sine waves give weights and pixels of both signs that are the same in each run. The step
    // sets how fast they change, so each image gets a different pattern.
    const auto wave = []( int32 widthA, int32 heightA, float stepA )
    {
        vin_Image image( { widthA, heightA } );
        for( int32 i = 0; i < image.size(); ++i )
            image[i] = std::sin( i * stepA );
        return image;
    };
    vin_ImageArr kernels, weights;
    for( int32 i = 0; i < 6; ++i )
        kernels.append( wave( 5, 5, 0.2f + 0.3f * i ) );
    for( int32 i = 0; i < 4; ++i )
        weights.append( wave( 36, 6, 0.1f + 0.7f * i ) );
    for( vin_Image& image : kernels )
        image *= 0.2f;
    for( vin_Image& image : weights )
        image *= 0.15f;
    // A 5 x 5 kernel fits 16 - 5 + 1 = 12 times along each side. The six results lie side by side,
    // which makes 6 * 12 = 72 by 12. Pooling 2 x 2 pixels halves that to 36 x 6, the size that the
    // weights of the decision must have.
    const vin_ImageSize inner( 72, 12 ), pooled( 36, 6 );
    const auto net = stackOf<vin_NetStack>(
        layerOf<vin_BundledConvLayer>( "f bundle =", 1, "r bundle =", 6, "kernel size =", vin_ImageSize( 5, 5 ),
                                       "f area =", vin_ImageSize( 16, 16 ), "r size =", vin_ImageSize( 12, 12 ),
                                       "r area =", inner, "weight image arr =", kernels, "r exp =", -5 ),
        layerOf<vin_BiasedTanhLayer>( "r area =", inner, "bias =", vin_Image( inner, 0.25f ) ),
        layerOf<vin_BundledMaxPoolLayer>( "f bundle =", 6, "pool area =", vin_ImageSize( 2, 2 ), "step =",
                                          ets_Int2DVec( 2, 2 ), "steps =", vin_ImageSize( 6, 6 ), "r area =", pooled ),
        layerOf<vin_BundledNormLayer>( "r area =", pooled, "f bundle =", 6, "x bundles =", 6 ),
        layerOf<vin_FullLayer>( "f area =", pooled, "r area =", vin_ImageSize( 4, 1 ), "weight image arr =", weights ),
        layerOf<vin_TanhLayer>( "r area =", vin_ImageSize( 4, 1 ) ) );
    const ebs_ObjectRef int8Net = net.convertToInt8();

    const vin_Image image = wave( 16, 16, 0.37f );
    vin_Int8Image image8;
    // Exponent -7 means steps of 1 / 128, the same as for grey pixels in vin_fromGrey().
    image8.quantize( image, -7 );
    const vin_Image result = resultOf( net, image );
    ets_FloatVec result8;
    resultOf( int8Net.object<vin_Int8Net>(), image8 ).copyToVec( result8 );
    for( int32 i = 0; i < 4; ++i )
    {
        // Results near 0 would agree within 0.03 even if a form gave nothing at all, so they have
        // to be clearly away from it.
        EXPECT_GT( std::abs( result[i] ), 0.1 ) << i;
        EXPECT_NEAR( result[i], result8[i], 0.03 ) << i;
    }
}
