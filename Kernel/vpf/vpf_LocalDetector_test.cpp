#include "ebs_ObjectList.h"
#include "vpf_lib.h"
#include "vpf_LocalDetector.h"
#include "vpf_testing.h"

#include <cstring>

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;

using vpf_LocalDetectorTest = ebs_testing::Library<vpf_initLib>;

static egp_SpatialGraph graph( std::initializer_list<ets_Float3DVec> placesA )
{
    egp_SpatialGraph graph;
    for( const ets_Float3DVec& place : placesA )
    {
        egp_SpatialNode& node = graph.addNode();
        node.id = graph.nodeCount() - 1;
        node.position = place;
    }
    return graph;
}

// Four landmarks, each the middle of a bright square with a dark spot.
static const egp_SpatialGraph& model()
{
    static const egp_SpatialGraph model = graph( { { 0, 0, 0 }, { 80, 0, 0 }, { 10, 80, 0 }, { 70, 80, 0 } } );
    return model;
}
static const egp_SpatialGraph& truth()
{
    static const egp_SpatialGraph truth = graph( { { 60, 60, 0 }, { 144, 58, 0 }, { 75, 144, 0 }, { 126, 143, 0 } } );
    return truth;
}
static eim_ByteImage picture()
{
    eim_ByteImage image( 220, 210 );
    image.fill( 100 );
    for( int32 i = 0; i < truth().nodeCount(); ++i )
    {
        const auto x = int32( truth().node( i ).position.x ), y = int32( truth().node( i ).position.y );
        for( int32 dy = -12; dy < 12; ++dy )
            for( int32 dx = -12; dx < 12; ++dx )
                image.row( y + dy )[x + dx] = std::max( std::abs( 2 * dx + 1 ), std::abs( 2 * dy + 1 ) ) < 8 ? 40 : 200;
    }
    return image;
}
static egp_SpatialGraph rough()
{
    egp_SpatialGraph rough = model();
    rough.translate( { 62, 61, 0 } );
    return rough;
}
static float error( const egp_SpatialGraph& graphA )
{
    double largest = 0;
    for( int32 i = 0; i < truth().nodeCount(); ++i )
        largest =
            std::max( largest, ets_float3DVecDiff( graphA.node( i ).position, truth().node( i ).position ).norm() );
    return float( largest );
}

struct Settings
{
    const char* shapeMap = "shape map = ebs_ObjectRef to NULL";
    const char* weighted = "false";
    const char* compact = "false";
    std::string tags = "abcd"; // one letter each
    int32 first = 0;
    bool endsByWord = false;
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
    const std::string version = std::strstr( settingsA.shapeMap, "pca" ) ? "1.01" : "1.03";
    return "vpf_LocalDetector " + version +
           " patch width = 24 patch height = 24 scan width = 14 scan height = 14 interpolated warping = true "
           "warp scale threshold = 2 ref graph = ebs_ObjectRef to " +
           written( model() ) + " feature arr = ebs_ObjectRef to " + written( features ) + " outlier distance = -1 " +
           settingsA.shapeMap +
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
