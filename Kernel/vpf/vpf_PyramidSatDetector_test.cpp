#include "ebs_ObjectArr.h"
#include "egp_SpatialGraph.h"
#include "vpf_lib.h"
#include "vpf_PoseFeature.h"
#include "vpf_PyramidSatDetector.h"
#include "vpf_PyramidSatFeature.h"
#include "vpf_SatDetector.h"
#include "vpf_testing.h"

using namespace ebs_testing;
using namespace vpf_testing;
using testing::HasSubstr;
using vpf_PyramidSatDetectorTest = Library<vpf_initLib>;

static egp_SpatialGraph eyesAt( float leftA, float rightA )
{
    egp_SpatialGraph graph;
    graph.addNode().position = { leftA, 10, 0 };
    graph.addNode().position = { rightA, 10, 0 };
    graph.node( 1 ).id = 1;
    return graph;
}

// Heads that look to the left: the dark part of the square is there.
static vpf_PyramidSatFeature headsLookingLeft()
{
    vpf_PyramidSatFeature heads;
    heads.mainFeatureRef = sideFeature( 280 );
    heads.mainPoseList = arrOf<ets_Float3DVecArr>( { { 5, 30, 0 } } );
    heads.mainGraphList.append( eyesAt( 2, 12 ) );
    return heads;
}

static vpf_PyramidSatDetector detectorOf( const vpf_PyramidSatFeature& headsA )
{
    vpf_PoseFeature channel;
    channel.pyramidFeatureList.append( headsA );
    channel.refGraph = eyesAt( 2, 12 );
    channel.mirrorXFlag = true;
    channel.hitLimit = 1;
    vpf_SatSettings settings;
    settings.minContrast = 1;
    settings.feature = channel;
    vpf_PyramidSatDetector detector;
    detector.setSettings( settings );
    return detector;
}

TEST_F( vpf_PyramidSatDetectorTest, ChannelsFindHeadsOfTheirPoseAtEveryRoll )
{
    vpf_PyramidSatFeature preScanned = headsLookingLeft();
    preScanned.preFeatureRef = sideFeature( 200 );
    preScanned.preScanStride = 3;
    for( const vpf_PyramidSatFeature& heads : { headsLookingLeft(), preScanned } )
    {
        vpf_PyramidSatDetector detector = detectorOf( heads );
        ASSERT_EQ( detector.channelCount(), 2 ) << "the second one is mirrored";
        ebs_ObjectList graphs;
        for( const int32 channel : { 0, 1 } )
            detector.setGraphId( channel, graphs );
        ASSERT_EQ( graphs.size(), 2 );
        EXPECT_EQ( graphs[0].as<egp_SpatialGraph>()->node( 1 ).position.x, 12 );
        EXPECT_EQ( graphs[1].as<egp_SpatialGraph>()->node( 0 ).position.x, 22 );
        EXPECT_EQ( graphs[1].as<egp_SpatialGraph>()->node( 0 ).id, 1 );

        EXPECT_TRUE( detector.setRollRange( -180, 360 ) );
        vde_DetInfoArr infos;
        for( const int32 roll : { 0, 90, -180, -90 } )
            for( const int32 channel : { 0, 1 } )
            {
                eim_ByteImage image = sidePicture( ( ( channel ? -roll : roll ) / 90 + 4 ) % 4 );
                if( channel )
                    image.mirrorX();
                detector.pyramidProcess( channel, image, {}, infos );
                EXPECT_GT( infos[0].act, 0 );
                expectAt( infos[0], 26, 26, 2 );
                EXPECT_EQ( infos[0].roll, roll );
                EXPECT_EQ( infos[0].tilt, 5 );
                EXPECT_EQ( infos[0].pan, channel ? -30 : 30 );
                EXPECT_EQ( infos[0].gdx, channel );
            }
    }
}

// Of equally strong ones the first is kept.
TEST_F( vpf_PyramidSatDetectorTest, DetectionsComePlaceByPlace )
{
    vpf_PyramidSatFeature heads = headsLookingLeft();
    ebs_ObjectArr features;
    features.size( 2 );
    features[0] = features[1] = sideFeature( 200 );
    heads.mainFeatureRef = features;
    heads.mainPoseList = arrOf<ets_Float3DVecArr>( { { 5, 30, 0 }, { 7, 30, 0 } } );
    heads.mainGraphList.append( eyesAt( 2, 12 ) );
    vpf_SatScanner scanner;
    scanner.assign( sidePicture( 0 ), {} );
    scanner.goToScale( 2 );
    vde_DetInfoArr hits;
    vde_DetInfo best;
    heads.scanScale( scanner, 0, 0, hits, best );
    ASSERT_GT( hits.size(), 2 );
    for( int32 i = 0; i < hits.size(); ++i )
    {
        EXPECT_EQ( hits[i].tilt, i % 2 ? 7 : 5 );
        EXPECT_EQ( hits[i].uls, hits[i ^ 1].uls );
    }
}

TEST_F( vpf_PyramidSatDetectorTest, ChannelsHaveSizesOfTheirOwn )
{
    vpf_PyramidSatDetector detector = detectorOf( headsLookingLeft() );
    vde_DetInfoArr infos;
    const eim_ByteImage image = sidePicture( 0 );
    const struct
    {
        float min, max;
        bool isFound;
    } ranges[] = { { 10, 15, false }, { 15, 25, true }, { 25, 40, false }, { 25, 20, true }, { 0, 0, true } };
    for( const auto& range : ranges )
    {
        detector.setChannelParameter( 0, range.min, range.max );
        detector.pyramidProcess( 0, image, {}, infos );
        EXPECT_EQ( infos[0].act > 0, range.isFound ) << range.min << " " << range.max;
    }
    EXPECT_EQ( detector.settings().hitLimit, 1 );
    for( const int32 channel : { -1, 2 } )
        EXPECT_THAT( raised( [&] { detector.pyramidProcess( channel, image, {}, infos ); } ),
                     HasSubstr( "is out of range" ) );
}

// Four features know the pattern at 0, 22.5, 45 and 67.5 degrees; the weights tell them apart.
TEST_F( vpf_PyramidSatDetectorTest, MirroredSectorsStayInOrder )
{
    vpf_PoseFeature channel, silent; // whose poses don't tell the roll
    for( int32 i = 0; i < 4; ++i )
    {
        vpf_PyramidSatFeature sector = headsLookingLeft();
        silent.pyramidFeatureList.append( sector );
        sector.mainPoseList[0].z = 22.5f * float( i );
        sector.mainWeightArr = arrOf<ebs_FloatArr>( { float( i ) } );
        channel.pyramidFeatureList.append( sector );
    }
    channel.refId2 = 45;
    channel.mirrorX();
    silent.mirrorX();
    EXPECT_EQ( channel.refId1, 1 );
    for( int32 i = 0; i < 4; ++i )
    {
        const auto& sector = channel.pyramidFeatureList[i].object<vpf_PyramidSatFeature>();
        EXPECT_EQ( sector.mainPoseList[0].z, 22.5f * float( i ) );
        EXPECT_EQ( sector.mainWeightArr[0], float( ( 4 - i ) % 4 ) );
        EXPECT_EQ( written( *sector.mainFeatureRef.get() ),
                   written( *silent.pyramidFeatureList[i].object<vpf_PyramidSatFeature>().mainFeatureRef.get() ) );
    }
}

TEST_F( vpf_PyramidSatDetectorTest, PyramidDetectorsTakeOthersOver )
{
    vpf_SatSettings settings;
    settings.minContrast = 1;
    settings.feature = squareFeature();
    vpf_SatDetector simple;
    simple.setSettings( settings );
    vpf_PyramidSatDetector detector;
    detector = simple;
    vde_DetInfoArr infos;
    ASSERT_EQ( detector.process( squarePicture( 128, 96, 40, 30, 48 ), {}, infos ), 1 );
    expectAt( infos[0], 40, 30, 2 );
    EXPECT_EQ( detector.settings().patchWidth, 24 );
    EXPECT_THAT( raised( [&] { detector.pyramidProcess( 0, {}, {}, infos ); } ),
                 HasSubstr( "only support vpf_PoseFeature" ) );

    vpf_PyramidSatFeature heads = headsLookingLeft();
    heads.mainPoseList.size( 0 );
    EXPECT_THAT( raised( [&] { read( *ebs_ObjectPtr().create( heads.record() ), written( heads ) ); } ),
                 HasSubstr( "mismatch in main feature size with pose and/or graph" ) );
}
