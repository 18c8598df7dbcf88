#include "ebs_IntArr.h"
#include "ebs_ObjectArr.h"
#include "egp_testing.h"
#include "eim_UVByteImage.h"
#include "vde_Pose.h"
#include "vlf_BinClassifier.h"
#include "vlf_CompactRectFeature.h"
#include "vlf_lib.h"
#include "vlf_MultiClassifier.h"
#include "vlf_PatchImageTrafo.h"
#include "vlf_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vlf_testing::cascade;

using vlf_BinClassifierTest = ebs_testing::Library<vlf_initLib>;

// Eyes, nose and the corners of the mouth.
static egp_SpatialGraph face( double angleA = 0, float scaleA = 1, const ets_Float3DVec& placeA = {} )
{
    egp_SpatialGraph graph =
        egp_testing::graphAt( { { 0, 0, 0 }, { 40, 0, 0 }, { 20, 22, 15 }, { 6, 44, 2 }, { 34, 44, 2 } } );
    graph.rotateZ( angleA, {}, graph );
    graph.scale( scaleA, {}, graph );
    graph.translate( placeA );
    graph.principalMat = ets_Float3DMat::identity();
    return graph;
}

static eim_ByteImage picture()
{
    eim_ByteImage image( 300, 280 );
    for( int32 y = 0; y < image.height(); ++y )
        for( int32 x = 0; x < image.width(); ++x )
            image.row( y )[x] = uint8( 128 + 60 * std::sin( x / 25.0 ) + 50 * std::cos( y / 20.0 ) );
    return image;
}

static std::string trafo( const char* settingsA )
{
    return "vlf_PatchImageTrafo 1.04 ref graph = ebs_ObjectRef to " + written( face() ) + settingsA +
           " ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 20 offset = ( 0, 2 )";
}

TEST_F( vlf_BinClassifierTest, LandmarksGoWithThePicture )
{
    const eim_ByteImage image = picture();
    for( const char* const settings :
         { " full warp = false", " depth fit = false full warp = false", " full warp = true width = 60 height = 50" } )
        for( const float scale : { 0.6f, 1.5f } ) // the larger one is shrunk in two steps
        {
            vlf_PatchImageTrafo trafo;
            read( trafo, ::trafo( settings ) );
            const egp_SpatialGraph graph = face( 0.3, scale, { 130, 80, 0 } );
            eim_ByteImage patch( 60, 50 );
            egp_SpatialGraph moved;
            trafo.process( image, graph, patch, moved );
            ASSERT_EQ( patch.width(), 60 );
            EXPECT_NEAR( vde_nodeDistance( moved, 0, 1 ), 20, 0.5 ) << settings;
            EXPECT_NEAR( moved.centroid().x, 30, 0.1 );
            EXPECT_NEAR( moved.centroid().y, 27, 0.1 );
            for( int32 i = 0; i < 5; ++i )
            {
                const ets_Int2DVec there( ets_xy( graph.node( i ).position ) ),
                    here( ets_xy( moved.node( i ).position ) );
                EXPECT_NEAR( patch.row( here.y )[here.x], image.row( there.y )[there.x], 8 ) << settings << scale;
            }
        }
}

TEST_F( vlf_BinClassifierTest, TurnsFacesToOneSide )
{
    vlf_PatchImageTrafo trafo;
    read( trafo, ::trafo( " node id map = ebs_ObjectRef to ebs_IntArr size = 4 ( 0, 1, 3, 4 ) enforce positive pan = "
                          "true full warp = false" ) );
    egp_SpatialGraph graph = face( 0, 1, { 130, 80, 0 } );
    graph.principalMat = vde_poseMat( { 0, -20, 0 }, 1 );
    eim_ByteImage patch( 60, 50 );
    egp_SpatialGraph moved;
    trafo.process( picture(), graph, patch, moved );
    EXPECT_EQ( moved.node( 0 ).id, 1 );
    EXPECT_GT( moved.node( 0 ).position.x, moved.node( 1 ).position.x ) << "the mirror patch";

    eim_UVByteImage colour;
    EXPECT_NE( raised( [&] { trafo.process( picture(), graph, colour ); } ).find( "combination in-image" ),
               std::string::npos );
    EXPECT_FALSE( trafo.handles( eim_ByteImage::record(), eim_UVByteImage::record() ) );
    EXPECT_NE( raised( [&] { vlf_PatchImageTrafo().flipGraph( graph ); } ).find( "nodeIdMapE not set" ),
               std::string::npos );
}

TEST_F( vlf_BinClassifierTest, JudgesFaces )
{
    const std::string size = " patch size = vlf_PatchSize 1.00 width = 8 height = 8 border = 1 ";
    const std::string old = size + "ref graph = ebs_ObjectRef to " + written( face() ) + " ref distance = 5 ";
    const egp_SpatialGraph graph = face( 0.3, 1, { 130, 80, 0 } );

    // Each of the two stages adds 3 to the activity, and is passed by so much plus 1.
    vlf_BinClassifier one;
    read( one, "vlf_BinClassifier 1.00 tag = \"beard\"" + old + "feature = ebs_ObjectRef to " + cascade( 2, 3 ) +
                   " stage base = 0.5 conf factor = 1 conf offset = -10" );
    EXPECT_STREQ( one.classTag(), "beard" );
    EXPECT_NEAR( one.process( picture(), graph ), 0.5, 1e-5 ) << "11 - 10 - 1";
    vlf_BinClassifier again;
    read( again, written( one ) );
    EXPECT_EQ( written( again ), written( one ) );
    EXPECT_NEAR( again.process( picture(), graph ), 0.5, 1e-5 );

    vlf_BinSymClassifier two;
    read( two, "vlf_BinSymClassifier 1.01 tag = \"beard\"" + size + "patch trafo = ebs_ObjectRef to " +
                   trafo( " full warp = false" ) + " pos feature = ebs_ObjectRef to " + cascade( 2, 3 ) +
                   " neg feature = ebs_ObjectRef to " + cascade( 2, 1 ) +
                   " stage base = 0.5 conf operator = ebs_ObjectRef to NULL" );
    EXPECT_NEAR( two.process( picture(), graph ), 11 - 5, 1e-5 );

    EXPECT_NE( raised( [&] { vlf_BinClassifier().process( picture(), graph ); } ).find( "patch trafo missing" ),
               std::string::npos );
    vlf_Opinion opinion;
    opinion.stage = 1;
    opinion.confidence = 8;
    EXPECT_EQ( opinion.weight( 3, 0.5f ), 8 );
    opinion.status = -1;
    EXPECT_EQ( opinion.weight( 3, 0.5f ), 2 );
    EXPECT_EQ( opinion.weight( -1, 0 ), 8 ) << "a tree has no stages";
}

TEST_F( vlf_BinClassifierTest, TellsTheClassOfAFace )
{
    ebs_ObjectArr features;
    for( const int32 activity : { 1, 3 } )
    {
        vlf_CompactRectFeature feature;
        read( feature, cascade( 1, activity ) );
        features.append() = feature;
    }
    const std::string number = "vlf_MclRegSclMap 1.00 pre map = ebs_ObjectRef to NULL order = 2 "
                               "vec = ets_FloatVec size = 4 ( 0, 0, 1, 2 ) map offs = 1 use exp = false fix offs = 0 "
                               "min out = 0 max out = 100";
    const auto classifier =
        [&]( const char* settingsA, const char* mapA = "NULL", const char* tagsA = "\"young\" \"old\"" )
    {
        return " vlf_MultiClassifier 1.00 patch size = vlf_PatchSize 1.00 width = 8 height = 8 border = 0 "
               "patch trafo = ebs_ObjectRef to " +
               trafo( " full warp = false" ) + " stage base = 0.5 feature arr = ebs_ObjectRef to " +
               written( features ) + " vector map = ebs_ObjectRef to " + mapA + " " + settingsA +
               " tag list = " + tagsA + " end_of_list class val map = ebs_ObjectRef to " + number +
               " conf map = ebs_ObjectRef to NULL";
    };
    const egp_SpatialGraph graph = face( 0.3, 1, { 130, 80, 0 } );
    vlf_MultiClassifier ages;
    read( ages, classifier( "conf factor = 1 conf offset = -2" ) );
    ets_FloatVec values;
    int32 best = -1;
    float value = -1;
    const float old = float( std::tanh( ( 4 - 2 ) / 2.0 ) );
    EXPECT_FLOAT_EQ( ages.process( picture(), graph, values, &best, &value ), old );
    EXPECT_STREQ( ages.classTag( best ), "old" );
    EXPECT_EQ( values[0], 0 );
    EXPECT_FLOAT_EQ( value, old + 2 * old * old + 1 );

    read( ages, classifier( "conf factor = 0 conf offset = 0" ) );
    EXPECT_EQ( ages.process( picture(), graph, values, &best, nullptr ), 0 );
    EXPECT_EQ( best, 0 );

    read( ages, classifier( "conf factor = 1 conf offset = 0", "vop_SubVecMap 1.00 offs = 0 size = 0", "" ) );
    EXPECT_NE( raised( [&] { ages.process( picture(), graph, values, &best, nullptr ); } ).find( "gives no values" ),
               std::string::npos );
    EXPECT_NE( raised( [&] { vlf_MclRegSclMap().fPrd( {}, values ); } ).find( "incorrect size" ), std::string::npos );
}
