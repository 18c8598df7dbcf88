/*
 * Runs the detector on drawn discs and on verdicts made up by a test. exc_Tracer is both its scan
 * and its local tracer and judges by the static function step. The fixture sets that to findDisc
 * anew for each test, so one that puts in its own step leaves nothing behind for the next.
 * detector() builds from text, process() fills the infos, and expectDisc() turns corner and scale
 * back into centre and radius. A search that accepts nothing still yields one info, with act at
 * -1, so a count of 1 alone does not mean a find.
 */
#include "vlf_TiledDetector.h"

#include "vlf_tracerTesting.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using ebs_testing::written;
using testing::HasSubstr;

namespace
{

class vlf_TiledDetectorTest : public ebs_testing::Library<exc_initTracers>
{
protected:
    vlf_TiledDetectorTest() { exc_Tracer::step = vlf_testing::findDisc; }
};

// The caller's settings come last in the block, and the tests count on them replacing earlier ones
// of the same name, as tile size = (0,8) does. Half the patch is 15.5 by 14 here, so mixing up x
// and y would show.
vlf_TiledDetector detector( const char* settingsA = "" )
{
    vlf_TiledDetector detector;
    detector.fromString( ebs_String( "vlf_TiledDetector 1.03 { tile size = (8,8) scan tracer = exc_Tracer local tracer "
                                     "= exc_Tracer local logger = vlf_HitLogger 1.00 { collect distance = 12 } global "
                                     "logger = vlf_HitLogger 1.00 { collect distance = 6 } patch width = 31 %s }",
                                     settingsA ) );
    return detector;
}

eim_ByteImage black()
{
    eim_ByteImage image( 200, 150 );
    std::fill( image.begin(), image.end(), uint8( 0 ) );
    return image;
}

// Radius 8 is scale 1 here, and the corner lies half a patch times the scale from the centre:
// radius 16 at (104, 97) gives a scale near 2 and a corner near (73, 69).
void expectDisc( const vde_DetInfo& infoA, const ets_Float2DVec& centerA, float radiusA, float rollA )
{
    EXPECT_GT( infoA.act, 0 );
    EXPECT_LT( infoA.act, 1 );
    EXPECT_NEAR( infoA.uls.z, radiusA / 8, 0.06 * radiusA / 8 );
    EXPECT_NEAR( infoA.uls.x + 15.5f * infoA.uls.z, centerA.x, 0.1 * radiusA );
    EXPECT_NEAR( infoA.uls.y + 14 * infoA.uls.z, centerA.y, 0.1 * radiusA );
    // The remainder makes -180 and 180 the same turn.
    EXPECT_NEAR( std::remainder( infoA.roll - rollA, 360 ), 0, 0.1 );
}

} // namespace

TEST_F( vlf_TiledDetectorTest, FindsDiscsOfAllSizesAndTurns )
{
    eim_ByteImage image = black();
    const struct
    {
        ets_Float2DVec center;
        float radius;
        float roll;
    } discs[] = { { { 40, 45 }, 9, 0 }, { { 130, 60 }, 30, 90 }, { { 40, 110 }, 17, -90 }, { { 178, 125 }, 8, 180 } };
    for( const auto& disc : discs )
        vlf_testing::draw( image, disc.center, disc.radius, disc.roll );
    for( const char* const method : { "", "tiled method = 2", "scales per octave = 3" } )
    {
        vlf_TiledDetector detector = ::detector( method );
        detector.setRollRange( -180, 360 );
        vde_DetInfoArr infos;
        ASSERT_EQ( detector.process( image, {}, infos ), 4 ) << method;
        for( const auto& disc : discs )
        {
            const auto distance = [&]( const vde_DetInfo& infoA )
            {
                return std::hypot( infoA.uls.x + 15.5f * infoA.uls.z - disc.center.x,
                                   infoA.uls.y + 14 * infoA.uls.z - disc.center.y );
            };
            // The order of the results is left open, so each disc is compared with the one whose
            // centre is nearest.
            expectDisc( *std::min_element( infos.begin(), infos.end(),
                                           [&]( const vde_DetInfo& firstA, const vde_DetInfo& secondA )
                                           { return distance( firstA ) < distance( secondA ); } ),
                        disc.center, disc.radius, disc.roll );
        }
        detector.setRollRange( -45, 90 );
        EXPECT_EQ( detector.process( image, {}, infos ), 1 );
        expectDisc( infos[0], discs[0].center, discs[0].radius, 0 );
        // The upright disc has radius 9 and is now too small; those of radius 30 and 17 are large
        // enough but turned by 90 and -90, out of the range from -45 to 45.
        detector.setScaleRange( 20, 200 ); // 16 pixels and more
        EXPECT_EQ( detector.process( image, {}, infos ), 1 );
        EXPECT_EQ( infos[0].act, -1 );
    }
}

// Sides that cannot be halved as often as the search does.
TEST_F( vlf_TiledDetectorTest, FindsTurnedDiscsAsExactlyAsUprightOnes )
{
    vlf_TiledDetector detector = ::detector( "scales per octave = 1" );
    detector.setRollRange( -180, 360 );
    for( const float roll : { 0.0f, 90.0f, 180.0f, -90.0f } )
        for( const float radius : { 16.0f, 33.0f, 66.0f } )
        {
            eim_ByteImage image( 207, 191 );
            std::fill( image.begin(), image.end(), uint8( 0 ) );
            vlf_testing::draw( image, { 104, 97 }, radius, roll );
            vde_DetInfoArr infos;
            ASSERT_EQ( detector.process( image, {}, infos ), 1 ) << roll << ' ' << radius;
            // The bound is 0.16 pixels at radius 16, ten times as strict as in expectDisc(), so a
            // shift of half a pixel from a turn or a halving would show.
            EXPECT_NEAR( infos[0].uls.x + 15.5f * infos[0].uls.z, 104, 0.01 * radius ) << roll << ' ' << radius;
            EXPECT_NEAR( infos[0].uls.y + 14 * infos[0].uls.z, 97, 0.01 * radius ) << roll << ' ' << radius;
        }
}

TEST_F( vlf_TiledDetectorTest, SearchesWhereItIsTold )
{
    eim_ByteImage image = black();
    vlf_testing::draw( image, { 60, 40 }, 10, 0 );
    const struct
    {
        // The disc spans 50 to 70 by 30 to 50. A region may reach beyond the image, but one wholly
        // outside finds nothing. A skipped region that covers the disc hides it even within the
        // region to search.
        ets_IntRect region;
        ets_IntRect skipped;
        bool isFound;
    } rows[] = { { {}, {}, true },
                 { { 30, 10, 120, 90 }, {}, true },
                 { { -70, -50, 120, 90 }, {}, true },
                 { { 100, 10, 190, 90 }, {}, false },
                 { { 300, 10, 400, 90 }, {}, false },
                 { { 190, 10, 100, 90 }, {}, true }, // inside out: the whole image
                 { {}, { 30, 10, 90, 70 }, false },
                 { { 20, 5, 120, 90 }, { 30, 10, 90, 70 }, false },
                 { {}, { 90, 10, 190, 150 }, true } };
    for( const auto& row : rows )
    {
        vlf_TiledDetector detector = ::detector();
        if( !row.skipped.isEmpty() )
            detector.addRegion( row.skipped );
        vde_DetInfoArr infos;
        ASSERT_EQ( detector.process( image, row.region, infos ), 1 );
        if( row.isFound )
            expectDisc( infos[0], { 60, 40 }, 10, 0 );
        else
            EXPECT_EQ( infos[0].act, -1 );
        detector.clearRegions();
        detector.process( image, {}, infos );
        expectDisc( infos[0], { 60, 40 }, 10, 0 );
    }
}

TEST_F( vlf_TiledDetectorTest, TellsTheBestCandidate )
{
    // No place is accepted, but one has more confidence: (82, 17) where the image of width 200 is
    // halved. In full size that is (164, 34) at scale 2, and taking off half a patch, 31 by 28 at
    // that scale, gives the corner (133, 6).
    exc_Tracer::step = []( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA )
    {
        wayPointA.status = -1;
        wayPointA.confidence = imageA.width() == 100 && wayPointA.pos.x == 82 && wayPointA.pos.y == 17 ? 0.5f : 0.25f;
    };
    vde_DetInfoArr infos;
    EXPECT_EQ( detector( "scales per octave = 1" ).process( black(), {}, infos ), 1 );
    EXPECT_EQ( infos[0].uls, ets_Float3DVec( 164 - 31, 34 - 28, 2 ) );
    EXPECT_EQ( infos[0].act, -1 );
    EXPECT_EQ( detector( "scales per octave = 0" ).process( black(), {}, infos ), 1 );
    EXPECT_EQ( infos[0].uls, ets_Float3DVec( 100 - 15.5f, 75 - 14, 1 ) );
    EXPECT_EQ( infos[0].act, -1 );
}

TEST_F( vlf_TiledDetectorTest, CountsPassedStagesAndSensitivity )
{
    eim_ByteImage image = black();
    vlf_testing::draw( image, { 60, 40 }, 8, 0 );
    exc_Tracer::step = []( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA )
    {
        vlf_testing::findDisc( imageA, wayPointA );
        wayPointA.status = -1;
    };
    vde_DetInfoArr infos;
    detector().process( image, {}, infos );
    EXPECT_EQ( infos[0].act, -1 );
    detector( "min stage = 1" ).process( image, {}, infos );
    expectDisc( infos[0], { 60, 40 }, 8, 0 );
    const float act = infos[0].act;
    // The operator gives 0 at sensitivity 0, which must leave act exactly as it is without one,
    // and 100 at sensitivity 1, more stages than the step passes, so the same disc is rejected.
    vlf_TiledDetector strict =
        detector( "min stage = 1 sens scl op = vop_LinInterpSclOp 1.00 size = 2 0 --> 0 1 --> 100" );
    strict.process( image, {}, infos );
    EXPECT_EQ( infos[0].act, act );
    strict.setSensitivity( 1 );
    strict.process( image, {}, infos );
    EXPECT_EQ( infos[0].act, -1 );
}

TEST_F( vlf_TiledDetectorTest, ChoosesQuartersOfTheCircle )
{
    // The range from 40 to 60 reaches into two quarters, and the one that holds its middle, 50, is
    // chosen, as the border lies at 45. A width of 0 or less still chooses a quarter. The last row
    // adds up to more than a float can hold and must choose all four.
    const struct
    {
        float start, width;
        const char* quadrants;
    } rows[] = { { -45, 90, "true,false,false,false" },  { -180, 360, "true,true,true,true" },
                 { 30, 10, "true,false,false,false" },   { 40, 20, "false,false,false,true" },
                 { 0, 0, "true,false,false,false" },     { 0, -50, "true,false,false,false" },
                 { -135, 90, "false,true,false,false" }, { 135, 90, "false,false,true,false" },
                 { 3e38f, 3e38f, "true,true,true,true" } };
    for( const auto& row : rows )
    {
        vlf_TiledDetector detector;
        EXPECT_TRUE( detector.setRollRange( row.start, row.width ) );
        std::string text = written( detector );
        text.erase( std::remove( text.begin(), text.end(), ' ' ), text.end() );
        EXPECT_THAT( text, HasSubstr( "(" + std::string( row.quadrants ) + ")" ) ) << row.start << ' ' << row.width;
    }
}

TEST_F( vlf_TiledDetectorTest, PlacesTheLandmarks )
{
    egp_SpatialGraph graph;
    const vlf_TiledDetector detector = ::detector();
    // The centre is (10 + 15.5 * 2, 20 + 14 * 2) = (41, 48). Scale 2 makes (5, 0, 2) into (10, 0,
    // 4), and the turn by 90 degrees makes that (0, 10, 4), which is then added to the centre.
    EXPECT_TRUE( detector.createGraph( { { 10, 20, 2 }, 1, 0, 0, 90 }, graph ) );
    ASSERT_EQ( graph.nodeCount(), 3 );
    EXPECT_EQ( graph.node( 1 ).position, ets_Float3DVec( 41, 58, 4 ) ); // from ( 5, 0, 2 ) about ( 41, 48 )
    EXPECT_EQ( graph.principalMat.at[1][0], 1 );
}

TEST_F( vlf_TiledDetectorTest, LendsSharedDataToItsTracers )
{
    vlf_TiledDetector detector = ::detector( "shared data = ebs_ObjectSSet interpret { }" );
    vde_DetInfoArr infos;
    // Reading the settings attaches nothing yet; process() does, and a copy of the detector must
    // then attach data of its own.
    EXPECT_EQ( exc_Tracer::data, nullptr );
    detector.process( black(), {}, infos );
    const ebs_Object* const own = exc_Tracer::data;
    EXPECT_NE( own, nullptr );
    vlf_TiledDetector( detector ).process( black(), {}, infos );
    EXPECT_NE( exc_Tracer::data, own );
    vlf_Hit other;
    detector.setSharedData( &other );
    EXPECT_EQ( exc_Tracer::data, &other );
    detector.releaseSharedData( &other );
    EXPECT_EQ( exc_Tracer::data, nullptr );
}

TEST_F( vlf_TiledDetectorTest, RefusesSettingsWithoutEnd )
{
    const struct
    {
        const char* settings;
        const char* message;
    } rows[] = { { "tile size = (0,8)", "the tiles have no size" },
                 { "scales per octave = 5000", "too many scales per octave" },
                 { "stage base = 1", "the stage base is not above 1" },
                 { "local tracer = ebs_IntObj 1", "vlf_Tracer" } };
    vde_DetInfoArr infos;
    // The detector is built inside the lambda, so a row holds whether its settings are refused
    // when they are read or when process() checks them.
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { detector( row.settings ).process( black(), {}, infos ); } ),
                     HasSubstr( row.message ) );
    EXPECT_THAT( raised( [] { vlf_TiledDetector::globalDev( {}, {} ); } ), HasSubstr( "incorrect vector size" ) );
    // Limits of 0 are allowed. Nothing is expected of the result: the test holds if the search
    // ends and raises no error.
    detector( "min image size = (0,0) min distance = 0" ).process( black(), {}, infos );
}
