/*
 * Checks how features show a patch to a network and what they make of its answer. The fixture puts
 * four chosen pixels into a larger image, and feature() reads a feature from text around a network
 * that passes on its first input. Expected values therefore follow directly from the first pixel,
 * the normalization and the settings. The tests cover activities of both kinds of network, the
 * entries in an opinion, and the errors.
 */
#include "vin_Feature.h"

#include "eim_IntImage.h"
#include "vin_tracerTesting.h"

#include <array>
#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::HasSubstr;
using vin_testing::fullLayer;
using vin_testing::imageOf;
using vin_testing::layerOf;

namespace
{

// A patch of 2 x 2 pixels in a wider image.
class vin_FeatureTest : public ebs_testing::Library<vin_initLib>
{
protected:
    // Returns the fixture's own patch, so another call changes the one given out before.
    const vlf_Patch& patchOf( const std::array<uint8, 4>& pixelsA )
    {
        image.size( 5, 4 );
        // Pixels around the patch differ from those in it, so that a wrong offset or row distance
        // shows.
        std::fill( image.begin(), image.end(), uint8( 99 ) );
        // Number 3, for instance, goes to row 2, column 3.
        for( int32 i = 0; i < 4; ++i )
            image.row( 1 + i / 2 )[2 + i % 2] = pixelsA[i];
        patch.attach( image, sums, squares );
        patch.width = patch.height = 2;
        patch.moveTo( 2, 1 );
        return patch;
    }

    eim_ByteImage image;
    eim_IntImage sums, squares;
    vlf_Patch patch;
};

// Tells the first pixel.
vin_FullLayer firstPixel()
{
    return fullLayer( { 2, 2 }, { 1, 1 }, { imageOf( 2, { 1, 0, 0, 0 } ) }, -5 );
}

template<class Feature>
Feature feature( const char* settingsA )
{
    // Settings come last and override the earlier ones: "patch width = 3" gives a patch of 3 x 2
    // with a network for 2 x 2.
    return layerOf<Feature>( "patch width = 2 patch height = 2 net =", firstPixel(), settingsA );
}

} // namespace

TEST_F( vin_FeatureTest, ShowsPatchesToANetwork )
{
    // Pixels 130, 126, 126, 126 have mean 127 and variance 3, so the first becomes 3 / sqrt( 3 ).
    // With 8 bits it is 3 * 0.289 = 0.87, rounded to 1, and exponent 1 makes that 2. The minimum
    // variance changes only the result of floats.
    const struct
    {
        std::array<uint8, 4> pixels;
        const char* settings;
        float activity;
        float int8Activity;
    } rows[] = {
        { { 176, 0, 0, 0 }, "", 0.3744f, 0.375f },
        { { 176, 0, 0, 0 }, "factor = -2", -0.7488f, -0.75f },
        { { 130, 126, 126, 126 }, "normalize variance = true", std::sqrt( 3.0f ), 2 },
        { { 132, 128, 128, 132 }, "normalize variance = true", 1, 1 },
        { { 132, 128, 128, 132 }, "normalize variance = true ground variance = 12", 0.5f, 0.5f },
        { { 132, 128, 128, 132 }, "normalize variance = true min variance = 16", 0.5f, 1 },
        { { 70, 70, 70, 70 }, "normalize variance = true", 0, 0 },
    };
    for( const auto& row : rows )
    {
        const vlf_Patch& patch = patchOf( row.pixels );
        EXPECT_NEAR( feature<vin_Feature>( row.settings ).activity( patch ), row.activity, 1e-4 ) << row.settings;
        // These results are multiples of powers of two, hence the closer tolerance.
        EXPECT_NEAR( feature<vin_Int8Feature>( row.settings ).activity( patch ), row.int8Activity, 1e-6 )
            << row.settings;
    }
}

TEST_F( vin_FeatureTest, CountsAsOneStage )
{
    const vlf_Patch& patch = patchOf( { 228, 0, 0, 0 } );
    // The network gives 0.78 and the opinion starts at 4, so the activity is 4.78. It is 3.5 above
    // the threshold 1.28 and 1 below 5.78. Classic confidence adds 3.5 or nothing to the 3 from
    // before.
    const struct
    {
        const char* settings;
        int32 status;
        float confidence;
    } rows[] = { { "rej thr = 1.28", 0, 6.5f },
                 { "rej thr = 1.28 classic confidence = false", 0, 7.5f },
                 { "rej thr = 5.78", -1, 3 },
                 { "rej thr = 5.78 classic confidence = false", -1, 3.5f } };
    for( const auto& row : rows )
    {
        vlf_Opinion opinion;
        // Starting values other than 0 show that evaluate() adds to what earlier stages left.
        opinion.activity = 4;
        opinion.stage = opinion.stages = 2;
        opinion.confidence = 3;
        // The scope operator is needed because the variable hides the function template of the
        // same name.
        const auto feature = ::feature<vin_Feature>( row.settings );
        EXPECT_EQ( feature.evaluate( patch, opinion ), row.status ) << row.settings;
        EXPECT_EQ( opinion.stage, 3 );
        EXPECT_NEAR( opinion.activity, 4.78, 1e-5 );
        EXPECT_NEAR( opinion.confidence, row.confidence, 1e-5 ) << row.settings;
    }
    // Without a network the patch passes.
    EXPECT_EQ( vin_Feature().evaluate( patch ), 0 );
    EXPECT_EQ( vin_Feature().activity( patch ), 0 );
}

TEST_F( vin_FeatureTest, ChecksItsNetwork )
{
    auto feature = ::feature<vin_Int8Feature>( "" ); // read as one of floats
    feature.checkIntegrity();
    EXPECT_THAT( ebs_testing::written( feature ), HasSubstr( "vin_FullInt8Layer" ) );
    const vlf_Patch& patch = patchOf( {} );
    // A copy, so that the patch of the fixture keeps its size.
    vlf_Patch larger = patch;
    larger.width = 3;
    EXPECT_THAT(
        raised( [&] { feature.activity( larger ); } ),
        HasSubstr( "float vin_Int8Feature::activity( const vlf_Patch& patchA ) const:\npatch size mismatch" ) );
    EXPECT_THAT( raised( [&] { feature.evaluate( larger ); } ), HasSubstr( "patch size mismatch" ) );
    EXPECT_THAT( raised( [&] { feature.roll( 90 ); } ),
                 HasSubstr( "void vin_Int8Feature::roll( float angleA ):\nFunction is not implemented" ) );
    // Releases the network, which the next check must notice.
    feature.free();
    EXPECT_THAT( raised( [&] { feature.checkIntegrity(); } ), HasSubstr( "network is missing" ) );
    EXPECT_THAT( raised( [] { ::feature<vin_Feature>( "patch width = 3" ).checkIntegrity(); } ),
                 HasSubstr( "network front area (2x2) differs from patch size (3x2)." ) );
    EXPECT_THAT( raised( [] { ::feature<vin_Feature>( "net = ebs_IntObj 1" ).checkIntegrity(); } ),
                 HasSubstr( "incorrect network (ebs_IntObj); vin_Net expected." ) );
    // Reading itself fails here, before any checkIntegrity(), because the conversion finds no
    // network of floats.
    EXPECT_THAT( raised( [] { ::feature<vin_Int8Feature>( "net = ebs_IntObj 1" ); } ),
                 HasSubstr( "invalid network (ebs_IntObj)" ) );
}
