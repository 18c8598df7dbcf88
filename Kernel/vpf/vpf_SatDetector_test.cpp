/*
 * Checks detectors from settings to results on small drawn pictures: place, scale, roll, hits,
 * landmarks, threads and error messages. detectorWith puts a feature into settings, and tests that
 * need more change a copy of these and set them again. The searches here return an info even when
 * nothing is found, with a negative activity, so the tests look at the sign of act and not just at
 * the count.
 */
#include "ebs_ObjectArr.h"
#include "egp_SpatialGraph.h"
#include "ert_Parts.h"
#include "vpf_CompactRectFeature.h"
#include "vpf_lib.h"
#include "vpf_RollEstimator.h"
#include "vpf_SatDetector.h"
#include "vpf_SatFeature.h"
#include "vpf_testing.h"

#include <thread>

using namespace ebs_testing;
using namespace vpf_testing;
using testing::HasSubstr;
using vpf_SatDetectorTest = Library<vpf_initLib>;

static vpf_SatDetector detectorWith( const ebs_Object& featureA )
{
    // The minimum contrast of 1 allows tests to switch on compactFeatures, which is refused with
    // 0.5.
    vpf_SatSettings settings;
    settings.minContrast = 1;
    settings.feature = featureA;
    vpf_SatDetector detector;
    detector.setSettings( settings );
    return detector;
}

// The window of the feature is 24 pixels wide, so a square of 48 is found at scale 2. The 5 hits
// are the overlapping windows merged into this one detection.
TEST_F( vpf_SatDetectorTest, DetectorsFindASquare )
{
    const eim_ByteImage image = squarePicture( 128, 96, 40, 30, 48 );
    const vpf_SatDetector detector = detectorWith( squareFeature() );
    vde_DetInfoArr infos;
    ASSERT_EQ( detector.process( image, infos ), 1 );
    expectAt( infos[0], 40, 30, 2 );
    EXPECT_EQ( infos[0].hit, 5 );
    EXPECT_GT( infos[0].act, 0 );
}

TEST_F( vpf_SatDetectorTest, DetectorsFindSquaresAtTheBorderAndInTheRegion )
{
    vpf_SatDetector detector = detectorWith( squareFeature() );
    vde_DetInfoArr infos;
    // 80 + 48 = 128 and 48 + 48 = 96, so the square touches each corner of the picture in turn,
    // where the last window still has to be tried.
    for( const int32 x : { 0, 80 } )
        for( const int32 y : { 0, 48 } )
        {
            ASSERT_EQ( detector.process( squarePicture( 128, 96, x, y, 48 ), infos ), 1 );
            EXPECT_GT( infos[0].act, 0 );
            expectAt( infos[0], float( x ), float( y ), 2 );
        }

    const eim_ByteImage image = squarePicture( 128, 96, 40, 30, 48 );
    // Regions are left, top, right, bottom. The first goes beyond the picture; the second, put in
    // order, spans 30 to 90 and so still holds the square at 40 to 88.
    for( const ets_IntRect& region : { ets_IntRect( 30, 20, 500, 500 ), { 90, 0, 30, 96 } } ) // the second inside out
    {
        detector.process( image, region, infos );
        expectAt( infos[0], 40, 30, 2 );
    }
    // The region ends at 60 but the square at 88, so no window inside the region shows all of it.
    detector.process( image, { 0, 0, 60, 96 }, infos );
    EXPECT_LT( infos[0].act, 0 ) << "half of it is outside";
    // With no window to try, there is still one info, and its activity is exactly -1.
    for( const ets_IntRect& outside : { ets_IntRect( 200, 10, 300, 50 ), { -50, 0, -5, 96 } } )
    {
        ASSERT_EQ( detector.process( image, outside, infos ), 1 );
        EXPECT_EQ( infos[0].act, -1 );
    }
}

TEST_F( vpf_SatDetectorTest, DetectorsTakePicturesOfAnySize )
{
    const vpf_SatDetector detector = detectorWith( squareFeature() );
    vde_DetInfoArr infos;
    // Sizes just below, at and just above the 24 pixels of the window, where no window, one or a
    // few fit, and an empty width too.
    for( const int32 width : { 0, 1, 2, 12, 23, 24, 25, 26, 800 } )
        for( const int32 height : { 1, 2, 8, 23, 24, 25, 26 } )
        {
            ASSERT_EQ( detector.process( eim_testing::picture( width, height ), infos ), 1 );
            EXPECT_LT( infos[0].act, 0 ) << width << " " << height;
        }
}

// The order of the hits must not depend on which thread finishes first. The texts of all infos are
// compared, so a change in order or in any printed value shows.
TEST_F( vpf_SatDetectorTest, ThreadsThatShareTheScalesFindTheSame )
{
    ebs_ObjectArr views, channels;
    views.size( 1 );
    views[0] = sideFeature( 100 );
    // A main feature in a collection, even of one, makes a view with roll. The second channel is a
    // plain feature without it, so both kinds are searched together.
    vpf_SatFeature anyRoll;
    anyRoll.mainFeatureRef = views;
    channels.size( 2 );
    channels[0] = anyRoll;
    channels[1] = squareFeature();
    vpf_SatSettings settings = detectorWith( channels ).settings();
    settings.overlapThr = 1; // keeps every window, in the order in which it was found
    // A small step gives many scales for the threads to share.
    settings.scaleStep = 1.02f;
    const vpf_SatDetector detector = [&]
    {
        vpf_SatDetector made;
        made.setSettings( settings );
        made.setRollRange( -180, 360 );
        return made;
    }();

    const eim_ByteImage images[] = { squarePicture( 128, 96, 40, 30, 48 ), eim_testing::picture( 90, 70 ) };
    const auto search = [&]
    {
        ebs_String texts;
        vde_DetInfoArr infos;
        for( const eim_ByteImage& image : images )
        {
            ebs_String text;
            detector.process( image, { 5, 3, 300, 300 }, infos );
            infos.toString( text );
            texts += text;
        }
        return std::string( texts.text() );
    };
    // Taken before the hook is set, as the result to compare with.
    const std::string expected = search();
    // The hook runs the same work in two new threads and the calling one, and returns only after
    // both have ended, since the work refers to the caller's data.
    ert_threadsFunction = []( const std::function<void()>& workA )
    {
        std::thread first( workA ), second( workA );
        workA();
        first.join();
        second.join();
    };
    // Threads may interleave differently each time, so one equal result would prove little.
    for( int32 i = 0; i < 5; ++i )
        EXPECT_EQ( search(), expected );
    // The hook is global; left set, it would also act on the tests that follow.
    ert_threadsFunction = nullptr;
}

// Two landmarks in one row, distanceA pixels apart at scale 1. With 0 they coincide and give no
// reference distance.
static egp_SpatialGraph eyes( float distanceA )
{
    egp_SpatialGraph graph;
    graph.addNode().position = { 2, 10, 0 };
    graph.addNode().position = { 2 + distanceA, 10, 0 };
    graph.node( 1 ).id = 1;
    return graph;
}

TEST_F( vpf_SatDetectorTest, DetectorsSearchTheSizesThatTheyAreTold )
{
    vpf_SatSettings settings = detectorWith( squareFeature() ).settings();
    settings.refGraph = eyes( 10 );
    vpf_SatDetector detector;
    detector.setSettings( settings );
    const eim_ByteImage image = squarePicture( 128, 96, 40, 30, 48 );
    vde_DetInfoArr infos;
    // Landmarks 10 apart are 20 apart on the square, which is found at scale 2. So 15 to 25 finds
    // it, while 10 to 15 and 25 to 40 do not. Limits in reverse order and a lower limit of 0 are
    // accepted.
    const struct
    {
        float min, max;
        bool isFound;
    } ranges[] = { { 10, 15, false }, { 15, 25, true }, { 25, 40, false }, { 25, 20, true }, { 0, 100, true } };
    for( const auto& range : ranges )
    {
        EXPECT_TRUE( detector.setScaleRange( range.min, range.max ) );
        detector.process( image, infos );
        EXPECT_EQ( infos[0].act > 0, range.isFound ) << range.min << " " << range.max;
    }
    EXPECT_FALSE( detector.setRollRange( 0, 30 ) ) << "there is one feature for all rolls";

    // Coinciding landmarks and no landmarks at all end in the same message.
    for( const ebs_ObjectRef& graph : { ebs_ObjectRef( eyes( 0 ) ), ebs_ObjectRef() } )
    {
        settings.refGraph = graph;
        detector.setSettings( settings );
        EXPECT_THAT( raised( [&] { detector.setRange( 10, 20 ); } ),
                     HasSubstr( "void vpf_SatDetector::setRange( float minDistA, float maxDistA ):\nCould not "
                                "determine reference distance" ) );
    }
}

TEST_F( vpf_SatDetectorTest, DetectionsHaveLandmarks )
{
    vpf_SatSettings settings = detectorWith( squareFeature() ).settings();
    settings.refGraph = eyes( 10 );
    vpf_SatDetector detector;
    detector.setSettings( settings );
    egp_SpatialGraph graph;
    // At scale 2 the first landmark ( 2, 10 ) lies at ( 44, 50 ), which is ( -20, -4 ) from the
    // middle. A quarter turn makes that ( 4, -20 ), hence ( 68, 34 ). The second goes from ( 0, -4
    // ) to ( 4, 0 ).
    EXPECT_TRUE( detector.createGraph( { { 40, 30, 2 }, 1, 0, 0, 90 }, graph ) );
    EXPECT_EQ( graph.node( 0 ).position, ets_Float3DVec( 68, 34, 0 ) ) << "turned about the middle at ( 64, 54 )";
    EXPECT_EQ( graph.node( 1 ).position, ets_Float3DVec( 68, 54, 0 ) );
    // The info holds degrees, the graph answers in radians.
    EXPECT_NEAR( graph.rollAngle(), M_PI / 2, 1e-5 );
}

TEST_F( vpf_SatDetectorTest, HitsAreCountedAndLimited )
{
    vpf_SatSettings settings = detectorWith( squareFeature() ).settings();
    const eim_ByteImage image = squarePicture( 128, 96, 40, 30, 48 );
    vpf_SatDetector detector;
    vde_DetInfoArr infos;
    // A threshold of 1 merges nothing, so the 5 windows come out singly.
    settings.overlapThr = 1;
    detector.setSettings( settings );
    EXPECT_EQ( detector.process( image, infos ), 5 );
    // Merging is on again, so that hits add up. The 5 of the square stay below the limit of 6, and
    // what is left is one info with an activity just under 0.
    settings.overlapThr = 0.25f;
    settings.hitLimit = 6;
    detector.setSettings( settings );
    ASSERT_EQ( detector.process( image, infos ), 1 );
    EXPECT_NEAR( infos[0].act, -0.005, 1e-4 );
}

// One feature serves four angles a quarter apart. Each view has to find them all: plain, with an
// estimator for the roll, with a pre-feature that looks at every third place, and that last one
// mirrored.
TEST_F( vpf_SatDetectorTest, ViewsAreFoundAtEveryRoll )
{
    ebs_ObjectArr features;
    features.size( 1 );
    features[0] = sideFeature( 280 );
    vpf_RollEstimator estimator;
    estimator.featureArr = features;
    vpf_SatFeature plain, refined, preScanned, mirrored;
    plain.mainFeatureRef = features;
    refined = plain;
    refined.rollEstimatorRef = estimator;
    preScanned = plain;
    features[0] = sideFeature( 200 );
    preScanned.preFeatureRef = features;
    preScanned.preScanStride = 3;
    mirrored = preScanned;
    mirrored.mirrorX();

    vde_DetInfoArr infos;
    for( const vpf_SatFeature* view : { &plain, &refined, &preScanned, &mirrored } )
    {
        vpf_SatDetector detector = detectorWith( *view );
        // The half turn is -180, as sectors go from -180 to below 180. Adding 4 before the
        // remainder keeps the picture's number from being negative: -180 / 90 + 4 = 2.
        for( const int32 roll : { 0, 90, -180, -90 } )
        {
            // In a mirror the roll goes the other way.
            eim_ByteImage image = sidePicture( ( ( view == &mirrored ? -roll : roll ) / 90 + 4 ) % 4 );
            if( view == &mirrored )
                image.mirrorX();
            // A range of 0 still covers half a step each way, here -45 to 45, so only the upright
            // picture is found.
            EXPECT_TRUE( detector.setRollRange( 0, 0 ) );
            detector.process( image, infos );
            EXPECT_EQ( infos[0].act > 0, roll == 0 ) << roll;

            EXPECT_TRUE( detector.setRollRange( -180, 360 ) );
            detector.process( image, infos );
            EXPECT_GT( infos[0].act, 0 );
            EXPECT_EQ( infos[0].roll, roll );
            expectAt( infos[0], 26, 26, 2 );
        }
        // 150 to 210 reaches the sector at -180. The picture is not mirrored this time, so the
        // mirrored view must miss it.
        detector.setRollRange( 150, 60 );
        detector.process( sidePicture( 2 ), infos );
        EXPECT_EQ( infos[0].act > 0, view != &mirrored ) << "the range goes beyond 180 degrees";
    }
}

TEST_F( vpf_SatDetectorTest, WrongModelsEndInMessages )
{
    const eim_ByteImage image = squarePicture( 128, 96, 40, 30, 48 );
    vde_DetInfoArr infos;
    // Only process is watched for errors, so wrong settings have to pass setSettings and fail at
    // the first search. Without an error the text is "nothing".
    const auto message = [&]( const vpf_SatSettings& settingsA )
    {
        vpf_SatDetector detector;
        detector.setSettings( settingsA );
        return raised( [&] { detector.process( image, infos ); } );
    };
    const vpf_SatSettings good = detectorWith( squareFeature() ).settings();
    EXPECT_EQ( message( good ), "nothing" );
    EXPECT_THAT( message( {} ), HasSubstr( "feature missing" ) );

    vpf_SatSettings bad = good;
    // Narrower than the 24 pixels that the feature needs.
    bad.patchWidth = 20;
    EXPECT_THAT( message( bad ), HasSubstr( "the patch of vpf_RectFeature (24 x 24) is larger than the window" ) );
    bad = good;
    bad.compactFeatures = true;
    bad.minContrast = 0.5f;
    EXPECT_THAT( message( bad ), HasSubstr( "minContrastE < 1.0" ) );
    bad = good;
    bad.feature = vpf_SatFeature();
    EXPECT_THAT( message( bad ), HasSubstr( "main feature missing" ) );
    // With the window size given, the empty view is not asked for its own and fails later, when
    // its roll features are counted.
    bad.patchWidth = bad.patchHeight = 24;
    EXPECT_THAT( message( bad ), HasSubstr( "no main feature attached" ) );
    // This mistake is found on reading: a stride of 2 needs a pre-feature to look at the coarse
    // places.
    EXPECT_THAT( raised(
                     []
                     {
                         read( *ebs_ObjectPtr().create( vpf_SatFeature::record() ),
                               "vpf_SatFeature 1.01\npre scan stride = 2\npre scan activity = 0\ngraph ref = "
                               "ebs_ObjectRef to NULL\npre feature ref = ebs_ObjectRef to NULL\nmain feature ref = "
                               "ebs_ObjectRef to NULL\nroll estimator ref = ebs_ObjectRef to NULL" );
                     } ),
                 HasSubstr( "preScanStrideE > 1 but no pre feature attached" ) );
}

// The place and the 5 hits must equal those of DetectorsFindASquare, which uses the plain feature.
TEST_F( vpf_SatDetectorTest, CompactFeaturesFindTheSame )
{
    vpf_SatFeature view;
    view.mainFeatureRef = squareFeature();
    vpf_SatSettings settings = detectorWith( view ).settings();
    settings.compactFeatures = true;
    vpf_SatDetector detector;
    detector.setSettings( settings );
    vde_DetInfoArr infos;
    ASSERT_EQ( detector.process( squarePicture( 128, 96, 40, 30, 48 ), infos ), 1 );
    expectAt( infos[0], 40, 30, 2 );
    EXPECT_EQ( infos[0].hit, 5 );
    // The view in the settings must hold the compact feature itself; otherwise the test would only
    // have repeated the plain search.
    EXPECT_TRUE( detector.settings().feature.as<vpf_SatFeature>()->mainFeatureRef.as<vpf_CompactRectFeature>() );
}
