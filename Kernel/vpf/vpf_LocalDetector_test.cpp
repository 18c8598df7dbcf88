#include "ebs_ObjectList.h"
#include "vde_landmarkTesting.h"
#include "vpf_lib.h"
#include "vpf_LocalDetector.h"
#include "vpf_testing.h"

#include <cstring>

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vde_testing::error;
using vde_testing::model;
using vde_testing::rough;

using vpf_LocalDetectorTest = ebs_testing::Library<vpf_initLib>;

// Each landmark is a bright square with a dark spot.
static eim_ByteImage picture()
{
    return vde_testing::picture(
        24, []( int32 xA, int32 yA )
        { return uint8( std::max( std::abs( 2 * xA + 1 ), std::abs( 2 * yA + 1 ) ) < 8 ? 40 : 200 ); } );
}

struct Settings
{
    const char* shapeMap = "shape map = ebs_ObjectRef to NULL";
    const char* weighted = "false";
    const char* compact = "false";
    std::string tags = "abcd"; // one letter each
    int32 first = 0;
    bool endsByWord = false;
    int32 levels = 0;
};
static std::string detector( const Settings& settingsA )
{
    ebs_ObjectArr features;
    std::string nodes;
    for( size_t i = 0; i < settingsA.tags.size(); ++i )
    {
        features.append() = vpf_testing::squareFeature();
        const ets_Float3DVec& place = model().node( settingsA.first + int32( i ) ).position;
        nodes += std::string( " \"" ) + settingsA.tags[i] + "\" \"label\" \"\" ( " + std::to_string( place.x ) + ", " +
                 std::to_string( place.y ) + " )";
    }
    ebs_ObjectArr levels;
    for( int32 i = 0; i < settingsA.levels; ++i )
        levels.append() = features;
    const std::string version = std::strstr( settingsA.shapeMap, "pca" ) ? "1.01" : "1.03";
    return "vpf_LocalDetector " + version +
           " patch width = 24 patch height = 24 scan width = 14 scan height = 14 interpolated warping = true "
           "warp scale threshold = 2 ref graph = ebs_ObjectRef to " +
           written( model() ) + " feature arr = ebs_ObjectRef to " + written( settingsA.levels ? levels : features ) +
           " outlier distance = -1 " + settingsA.shapeMap +
           ( settingsA.endsByWord ? " scan nodes:" : " nodes = " + std::to_string( settingsA.tags.size() ) ) + nodes +
           ( settingsA.endsByWord ? " end_of_nodes" : "" ) + " weighted position = " + settingsA.weighted +
           " reset undetected positions = false keep input nodes = false compact features = " + settingsA.compact +
           " min contrast = 1" + ( version == "1.03" ? " ref pose = ( 0, 0, 0 )" : "" );
}

TEST_F( vpf_LocalDetectorTest, FindsLandmarks )
{
    EXPECT_GT( error( rough() ), 4 );
    for( const char* const compact : { "false", "true" } )
        for( const char* const weighted : { "false", "true" } )
        {
            Settings settings;
            settings.compact = compact;
            settings.weighted = weighted;
            vpf_LocalDetector finder;
            read( finder, detector( settings ) );
            const std::string before = written( finder );
            egp_SpatialGraph found;
            EXPECT_GT( finder.process( picture(), rough(), found ), 0.75 );
            EXPECT_LT( error( found ), 1 ) << compact << weighted;
            vde_testing::expectLandmarks( finder, picture(), 1.5 );
            vde_testing::expectRolls( finder, picture() );
            EXPECT_EQ( written( finder ), before ) << "what is stored stays as it is";
        }
}

TEST_F( vpf_LocalDetectorTest, TellsWhatItDoesNotFind )
{
    vpf_LocalDetector finder;
    read( finder, detector( {} ) );
    eim_ByteImage image = picture();
    for( int32 y = 120; y < image.height(); ++y )
        std::fill_n( image.row( y ), image.width(), uint8( 100 ) );
    egp_SpatialGraph found;
    const float confidence = finder.process( image, rough(), found );
    EXPECT_GT( confidence, 0.25 );
    EXPECT_LT( confidence, 0.5 );
    EXPECT_GT( finder.actArr()[0], 0 );
    EXPECT_LT( finder.actArr()[2], 0 );
}

TEST_F( vpf_LocalDetectorTest, ReadsOldForms )
{
    Settings settings;
    settings.endsByWord = true;
    settings.shapeMap = "pca map = ebs_ObjectRef to NULL dim pca sub space = 3";
    settings.tags[1] = '-';
    vpf_LocalDetector finder;
    read( finder, detector( settings ) );
    egp_SpatialGraph found;
    finder.process( picture(), rough(), found );
    EXPECT_EQ( finder.actArr().size(), 3 ) << "the marked one is gone";
}

TEST_F( vpf_LocalDetectorTest, KeepsLevelsOfFeaturesThatItCannotUse )
{
    Settings settings;
    settings.levels = 2;
    settings.tags[1] = '-';
    vpf_LocalDetector finder;
    read( finder, detector( settings ) );
    const std::string stored = written( finder );
    vpf_LocalDetector again;
    read( again, stored );
    EXPECT_EQ( written( again ), stored );
    EXPECT_NE( stored.find( "ebs_ObjectArr size = 2" ), std::string::npos );
    EXPECT_NE( stored.find( "ebs_ObjectArr size = 3" ), std::string::npos ) << "of the landmarks that are left";
    egp_SpatialGraph found;
    EXPECT_NE( raised( [&] { finder.process( picture(), rough(), found ); } ).find( "has no feature" ),
               std::string::npos );
}

TEST_F( vpf_LocalDetectorTest, RefusesWindowsBeyondAllImages )
{
    std::string text = detector( {} );
    const std::string sizes = "patch width = 24 patch height = 24 scan width = 14 scan height = 14";
    const std::string largest = std::to_string( std::numeric_limits<int32>::max() );
    text.replace( text.find( sizes ), sizes.size(),
                  "patch width = " + largest + " patch height = " + largest + " scan width = 128 scan height = 128" );
    vpf_LocalDetector finder;
    read( finder, text );
    egp_SpatialGraph found;
    EXPECT_NE( raised( [&] { finder.process( picture(), rough(), found ); } ).find( "too far apart" ),
               std::string::npos );
    text.replace( text.find( "128" ), 3, "129" );
    EXPECT_NE( raised( [&] { read( finder, text ); } ).find( "at most 128 x 128 places" ), std::string::npos );
}

TEST_F( vpf_LocalDetectorTest, JoinsDetectors )
{
    Settings eyes, mouth;
    eyes.tags = mouth.tags = "ab";
    mouth.first = 2;
    ebs_ObjectList parts;
    for( const Settings& settings : { eyes, mouth } )
    {
        vpf_LocalDetector part;
        read( part, detector( settings ) );
        parts.append( part );
    }
    const vpf_LocalDetector joined( parts );
    egp_SpatialGraph found;
    EXPECT_GT( joined.process( picture(), rough(), found ), 0.75 );
    EXPECT_EQ( joined.actArr().size(), 4 );
    EXPECT_LT( error( found ), 1 );
    EXPECT_NE( raised( [] { vpf_LocalDetector().create( ebs_ObjectList() ); } ).find( "array is empty" ),
               std::string::npos );
}
