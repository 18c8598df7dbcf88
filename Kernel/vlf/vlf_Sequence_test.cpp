#include "ebs_IntArr.h"
#include "ebs_IntAssoc.h"
#include "egp_testing.h"
#include "eim_ByteImage.h"
#include "eim_IntImage.h"
#include "vlf_AngleMap.h"
#include "vlf_ChannelArr.h"
#include "vlf_configure.h"
#include "vlf_lib.h"
#include "vlf_Mirror.h"
#include "vlf_Sequence.h"
#include "vlf_testing.h"
#include "vlf_WayPoint.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vlf_testing::cascade;

using vlf_SequenceTest = ebs_testing::Library<vlf_initLib>;

struct Stripes
{
    Stripes()
    {
        image.size( 8, 8 );
        for( int32 y = 0; y < 8; ++y )
            std::fill_n( image.row( y ), 8, uint8( 100 * ( y % 2 ) ) );
        patch.attach( image, sums, squares );
    }
    eim_ByteImage image;
    eim_IntImage sums, squares;
    vlf_Patch patch;
};

TEST_F( vlf_SequenceTest, SharesOutActiveStages )
{
    vlf_Sequence sequence;
    read( sequence, "vlf_Sequence 1.00 arr = ebs_ObjectArr size = 2 ebs_ObjectRef to " + cascade( 10, 1 ) +
                        " ebs_ObjectRef to " + cascade( 5, 2 ) + " active size = 2" );
    const Stripes stripes;
    EXPECT_EQ( sequence.stages(), 15 );
    EXPECT_EQ( sequence.activity( stripes.patch ), 20 );
    sequence.activeStages( 12 );
    EXPECT_EQ( sequence.activeStages(), 12 );
    EXPECT_EQ( sequence.activity( stripes.patch ), 14 );
    sequence.activeStages( 10 );
    EXPECT_EQ( sequence.activeStages(), 10 );
    vlf_Opinion opinion;
    EXPECT_EQ( sequence.evaluate( stripes.patch, opinion ), 0 );
    EXPECT_EQ( opinion.stage, 10u );
    vlf_configure( sequence, "clip stages = 2;" );
    EXPECT_EQ( sequence.activeStages(), 13 );
    vlf_configure( sequence, "active stages = all; mirror hor; specs pan = 30; specs roll = -20;" );
    EXPECT_EQ( sequence.activeStages(), 15 );
    EXPECT_EQ( sequence.specs().pan, 30 );
    EXPECT_EQ( sequence.specs().roll, -20 );
    vlf_configure( sequence, "roll 90;" );
    EXPECT_EQ( sequence.specs().roll, 70 );
    EXPECT_NE( raised( [&] { vlf_configure( sequence, "mirror hor" ); } ).find( "must terminate with ';'" ),
               std::string::npos );
    EXPECT_NE( raised( [&] { vlf_configure( sequence, "turn;" ); } ).find( "Could not parse" ), std::string::npos );
    EXPECT_NE( raised( [&] { sequence.activeStages( 0 ); } ).find( "stagesA <= 0" ), std::string::npos );
    EXPECT_EQ( vlf_Sequence().evaluate( stripes.patch ), -1 );
    EXPECT_EQ( vlf_Sequence().evaluate( stripes.patch, opinion ), 0 ) << "as a member it changes nothing";
}

TEST_F( vlf_SequenceTest, ChannelsAreFeatures )
{
    const auto channels = []( const std::string& featureA )
    { return "vlf_ChannelArr 1.00 feature list = ebs_ObjectList ebs_ObjectRef to " + featureA + " end_of_list"; };
    vlf_ChannelArr arr;
    read( arr, channels( vlf_testing::halves( "-4" ) ) );
    arr.init( -1, 2, 20, 20 );
    EXPECT_EQ( arr.size(), 0 ) << "it tolerates no roll at all";
    for( const auto& [feature, message] : { std::pair( "ebs_IntObj 5", "incorrect feature (ebs_IntObj)" ),
                                            std::pair( "NULL", "incorrect feature (none)" ) } )
        EXPECT_NE( raised( [&, text = feature] { read( arr, channels( text ) ); } ).find( message ),
                   std::string::npos );
}

TEST_F( vlf_SequenceTest, BranchesAtItsThreshold )
{
    const auto branch = []( const std::string& thresholdA, const std::string& posA, const std::string& negA )
    {
        return "vlf_Branch 1.00 eval = ebs_ObjectRef to " + cascade( 1, 3 ) + " thr = " + thresholdA +
               " pos = ebs_ObjectRef to " + posA + " neg = ebs_ObjectRef to " + negA;
    };
    const auto treeOf = []( const std::string& rootA )
    {
        return "vlf_Tree 1.00 root = ebs_ObjectRef to " + rootA +
               " specs = vlf_Specs 1.00 tilt = 0 pan = 0 roll = 0 tilt dev = 0 pan dev = 0 roll dev = 0 trans dev = 0 "
               "scale dev = 0";
    };
    const Stripes stripes;
    vlf_Tree tree;
    EXPECT_EQ( tree.evaluate( stripes.patch ), 0 ) << "an empty tree accepts";
    read( tree, treeOf( branch( "3", "NULL", "NULL" ) ) );
    EXPECT_EQ( tree.evaluate( stripes.patch ), 0 ) << "the threshold itself is on the positive side";
    read( tree, treeOf( branch( "3.5", "NULL", "NULL" ) ) );
    EXPECT_EQ( tree.evaluate( stripes.patch ), -1 );
    read( tree, treeOf( branch( "3.5", "NULL", branch( "6", "NULL", "NULL" ) ) ) );
    EXPECT_EQ( tree.evaluate( stripes.patch ), 0 ) << "activities add up along the way";
    EXPECT_EQ( tree.activity( stripes.patch ), 6 );
}

TEST_F( vlf_SequenceTest, MapsAngles )
{
    vlf_AngleMap map;
    EXPECT_EQ( map.map( 12 ), 12 );
    read( map, "vlf_AngleMap 1.00 anchor list: 30 -> 20 60 -> 50 end_of_list" );
    for( const auto& row : { std::pair( 15, 10 ), std::pair( -45, -35 ), std::pair( 75, 70 ), std::pair( 0, 0 ) } )
        EXPECT_FLOAT_EQ( map.map( float( row.first ) ), float( row.second ) );
}

TEST_F( vlf_SequenceTest, PairsLeftAndRight )
{
    ebs_IntAssoc names;
    read( names, "ebs_IntAssoc 1 = \"LeftEye\" 2 = \"RightEye\" 3 = \"Nose\" 4 = \"LeftEar\" end_of_list" );
    EXPECT_EQ( vlf_mirrorId( names, 1 ), 2 );
    EXPECT_EQ( vlf_mirrorId( names, 2 ), 1 );
    EXPECT_EQ( vlf_mirrorId( names, 3 ), 3 );
    EXPECT_EQ( vlf_mirrorId( names, 4 ), 4 );
    const ebs_IntArr pairs = vlf_leftRightIdMap( names );
    EXPECT_EQ( std::vector<int32>( pairs.begin(), pairs.end() ), ( std::vector<int32>{ 1, 2 } ) );
}

// Four corners of a face; a model has one more node.
static egp_SpatialGraph face( const ets_Float3DVec* extraA = nullptr )
{
    std::vector<ets_Float3DVec> places = { { 0, 0, 0 }, { 10, 0, 4 }, { 0, 10, 4 }, { 10, 10, 0 } };
    if( extraA )
        places.push_back( *extraA );
    return egp_testing::graphAt( places );
}

TEST_F( vlf_SequenceTest, TellsPoseByTwoPoints )
{
    const auto pose = []( const ets_Float3DVec& tipA, const char* correctionA )
    {
        const ets_Float3DVec middle( 5, 5, 0 );
        vlf_TwoPointPoseEstimator estimator;
        read( estimator, "vlf_TwoPointPoseEstimator 1.00 graph 1 = ebs_ObjectRef to " + written( face( &middle ) ) +
                             " graph 2 = ebs_ObjectRef to " + written( face( &tipA ) ) +
                             " id 1 = 4 id 2 = 4 spheric z correction = " + correctionA );
        ets_Float3DMat mat;
        estimator.process( face(), mat );
        return mat;
    };
    for( const char* const correction : { "false", "true" } )
    {
        const ets_Float3DMat straight = pose( { 5, 5, 10 }, correction );
        const ets_Float3DMat aside = pose( { 15, 5, 10 }, correction );
        for( int32 row = 0; row < 3; ++row )
            for( int32 col = 0; col < 3; ++col )
                EXPECT_NEAR( straight.at[row][col], row == col, 1e-5 );
        EXPECT_NEAR( aside.at[0][2], -std::sqrt( 0.5 ), 1e-5 );
        EXPECT_NEAR( aside.at[2][0], std::sqrt( 0.5 ), 1e-5 );
    }
}

TEST_F( vlf_SequenceTest, WayPointKeepsPose )
{
    vlf_WayPoint point;
    read( point, "vlf_WayPoint 1.00 { roll = 8 confidence = 9 }" );
    point.reset( ets_Float2DVec( 1, 2 ) );
    EXPECT_EQ( point.roll, 8 );
    EXPECT_EQ( point.confidence, 0 );
    EXPECT_EQ( point.pos.y, 2 );
    const ebs_ScratchObject<vlf_WayPoint> other( *point.objectStack );
    EXPECT_NE( raised( [&] { point.reset( ets_Float2DVec() ); } ).find( "while objects are on stack" ),
               std::string::npos );
}
