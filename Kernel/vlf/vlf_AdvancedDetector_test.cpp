/*
 * Reads detectors from text and runs them over drawn pictures with a face of known place, size and
 * roll. detectorOf() turns a text into a detector, and the tests change single settings by
 * replacing words in that text before it is read. Results go through best() and expectFace(),
 * where an act of -1 stands for a search that found nothing.
 */
#include "vlf_AdvancedDetector.h"

#include "egp_SpatialGraph.h"
#include "vde_testing.h"
#include "vlf_channelTesting.h"
#include "vlf_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vde_testing;
using namespace vlf_testing;
using testing::HasSubstr;
using vlf_AdvancedDetectorTest = Library<exd_initLib>;

static vlf_AdvancedDetector detectorOf( const std::string& textA )
{
    vlf_AdvancedDetector detector;
    read( detector, textA );
    return detector;
}

// The first look has the same cascade with a lower threshold and steps over 3 pixels.
static const std::string coarse = with( faceCascade( "exd_Feature", "1.5" ), "( 2400 )", "( -3000 )" );

TEST_F( vlf_AdvancedDetectorTest, FindsFacesUprightAndTurned )
{
    // Runs the same checks without a prescan and with the coarse one, as both must find the same
    // faces.
    for( const std::string& pre : { std::string(), coarse } )
    {
        vlf_AdvancedDetector detector = detectorOf( advancedDetector( pre, faceCascade( "exd_Feature" ) ) );
        const eim_ByteImage aside = facePicture( 160, 120, 50, 30, 48, 90 );
        // Without a roll range the face turned by 90 degrees is missed, so the hits below are owed
        // to setRollRange().
        EXPECT_EQ( best( detector, aside ).act, -1 );
        // The arguments are a start and a width: -180 and 360 cover the whole turn, with the roll
        // of 180 at its edge.
        EXPECT_TRUE( detector.setRollRange( -180, 360 ) );
        for( const float roll : { 0, 90, -90, 180 } )
            expectFace( best( detector, facePicture( 160, 120, 50, 30, 48, roll ) ), 50, 30, 48, roll );
    }
}

TEST_F( vlf_AdvancedDetectorTest, LeavesRegionsOut )
{
    vlf_AdvancedDetector detector = detectorOf( advancedDetector( coarse, faceCascade( "exd_Feature" ) ) );
    const eim_ByteImage image = facePicture( 160, 120, 50, 30, 48 );
    // The face takes x from 50 to 98, so a region that starts at 105 does not touch it.
    EXPECT_TRUE( detector.addRegion( { 105, 0, 160, 120 } ) );
    // The face is expected at 50, 30 in both cases, so results count from the corner of the image
    // and not from that of the part searched.
    for( const ets_IntRect& region : { ets_IntRect(), { 20, 10, 160, 120 } } )
        expectFace( best( detector, image, region ), 50, 30, 48, 0 );
    // These 5 by 5 pixels lie inside the face, and that is enough to lose it.
    EXPECT_TRUE( detector.addRegion( { 90, 70, 95, 75 } ) );
    for( const ets_IntRect& region : { ets_IntRect(), { 20, 10, 160, 120 } } )
        EXPECT_EQ( best( detector, image, region ).act, -1 );
    // A copy does not take the regions along, while the detector it came from keeps them until
    // clearRegions().
    EXPECT_EQ( best( vlf_AdvancedDetector( detector ), image ).act > 0, true ) << "copies look everywhere";
    EXPECT_TRUE( detector.clearRegions() );
    expectFace( best( detector, image ), 50, 30, 48, 0 );
}

TEST_F( vlf_AdvancedDetectorTest, SettingsReachTheSearch )
{
    vlf_AdvancedDetector detector = detectorOf( advancedDetector( "", faceCascade( "exd_Feature" ) ) );
    const eim_ByteImage image = facePicture( 160, 120, 50, 30, 48 );
    const int32 hits = best( detector, image ).hit;
    // The face must survive a limit equal to its own number of hits. With 5 hits the sensitivity
    // is -4 here and passes, and -5 below loses the face.
    detector.setSensitivity( float( 1 - hits ) );
    EXPECT_EQ( best( detector, image ).hit, hits );
    // Set back to 0 so that just the copies made from here on count. A search that was prepared
    // anew would clone the feature.
    exd_Feature::clones = 0;
    detector.setRange( 10.05f, 1e20f );
    detector.setRollRange( -45.05f, 90 );
    best( detector, image );
    EXPECT_EQ( exd_Feature::clones, 0 ) << "nothing has changed";
    detector.setSensitivity( float( -hits ) );
    EXPECT_EQ( best( detector, image ).act, -1 );
    // Takes back the strict limit first, so that the miss below comes from the range alone.
    detector.setSensitivity( 3 );
    detector.setRange( 25, 40 );
    EXPECT_EQ( best( detector, image ).act, -1 );
}

TEST_F( vlf_AdvancedDetectorTest, LandmarksMayBePlacedMoreClosely )
{
    const std::string text = advancedDetector( "", faceCascade( "exd_Feature" ) );
    const vde_DetInfo info( { 10, 20, 2 }, 0.5f );
    const eim_ByteImage image = facePicture( 80, 80, 10, 20, 48 );
    egp_SpatialGraph graph;
    float conf = 0;
    EXPECT_TRUE( detectorOf( text ).createGraph( info, image, graph, &conf ) );
    EXPECT_EQ( conf, 0.5f );
    EXPECT_NEAR( graph.node( 0 ).position.x, 24, 1e-4 );
    // Has to come before the text that names exb_Mover is read.
    exb_initLib();
    const vlf_AdvancedDetector placing = detectorOf(
        with( text, "local detector = ebs_ObjectRef to NULL", "local detector = ebs_ObjectRef to exb_Mover" ) );
    // The local detector adds 10 to x, from 24 to 34, and halves the confidence, from 0.5 to 0.25,
    // so both values must have come through it.
    EXPECT_TRUE( placing.createGraph( info, image, graph, &conf ) );
    EXPECT_EQ( conf, 0.25f );
    EXPECT_NEAR( graph.node( 0 ).position.x, 34, 1e-4 );
}

TEST_F( vlf_AdvancedDetectorTest, EndsInMessagesWhereDataAreDamaged )
{
    const std::string text = advancedDetector( coarse, faceCascade( "exd_Feature" ) );
    // Covers reading and searching together, so a message may come from either. The empty picture
    // of 50 by 50 will do, as the damage must show before anything is found.
    const auto message = []( const std::string& textA )
    { return raised( [&] { best( detectorOf( textA ), eim_ByteImage( 50, 50 ) ); } ); };
    // The feature still expects 24 by 24, so the two sizes contradict each other.
    EXPECT_THAT( message( with( text, "patch size = (24,24)", "patch size = (25,24)" ) ),
                 HasSubstr( "void vlf_AdvancedDetector::init() const:\npatch size mismatch" ) );
    EXPECT_THAT( message( with( text, "ref id 2 = 1", "ref id 2 = 5" ) ),
                 HasSubstr( "void vlf_AdvancedDetector::init() const:\nCould not determine reference distance" ) );
    EXPECT_THAT( message( with( text, "scale step = 1.1", "scale step = 0" ) ), HasSubstr( "scale step" ) );
    EXPECT_THAT( message( advancedDetector( coarse, "" ) ),
                 HasSubstr( "vlf_AdvancedDetector::process( const eim_ByteImage" ) );
}

TEST_F( vlf_AdvancedDetectorTest, ReadsOldData )
{
    // Makes text of version 1.01 from the current one. Cutting "internal sensitivity = 0 external"
    // leaves a single "sensitivity = 0", which must be read as the external one, with 0 for the
    // internal one.
    const std::string text =
        with( with( advancedDetector( "", "" ), "1.02", "1.01" ), "internal sensitivity = 0 external", "" );
    EXPECT_THAT( written( detectorOf( with( text, "sensitivity = 0", "sensitivity = 7" ) ) ),
                 HasSubstr( "internal sensitivity =        0\nexternal sensitivity =        7\n" ) );
}
