/*
 * Checks a face finder against a detector made for tests, whose static members set what it finds
 * and record how it was called. The fixture holds an approved carrier with a black picture and a
 * finder read from its text; a test sends the carrier into the finder and takes faces out with
 * output(). The static members outlive a test, so tests that switch off a flag switch it on again
 * at their end, and a test that sends a carrier first sets the search function it needs.
 */
#include "vfr_VdeFaceFinder.h"

#include "ebs_ObjectList.h"
#include "vde_testing.h"
#include "vfr_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

namespace
{

class vfr_VdeFaceFinderTest : public Library<exb_initLib>
{
protected:
    static void SetUpTestSuite()
    {
        exb_initLib();
        vfr_initLib();
    }
    vfr_VdeFaceFinderTest()
    {
        auto& image = carrier.set<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
        image.size( 101, 81 );
        for( int32 y = 0; y < 81; ++y )
            std::fill_n( image.row( y ), 101, uint8( 0 ) );
        carrier.setApproved( true );
        finder.fromString( "vfr_VdeFaceFinder vfr_VdeFaceFinder version = 1.00 detector = exb_Detector" );
    }

    epi_CommonDCR carrier;
    vfr_VdeFaceFinder finder;
};

// Finds the brightest pixel, as the centre of a patch.
vde_DetInfoArr findBright( const eim_ByteImage& imageA )
{
    // The confidence stays at -1 when no pixel is above 100, so a dark picture still gives one
    // detection, with a negative confidence.
    vde_DetInfo best( {}, -1 );
    int32 bright = 100;
    for( int32 y = 0; y < imageA.height(); ++y )
        for( int32 x = 0; x < imageA.width(); ++x )
            if( imageA.row( y )[x] > bright )
            {
                bright = imageA.row( y )[x];
                // The patch begins 10 pixels left of the pixel and 5 above it: a value of 250 at (
                // 70, 30 ) gives the corner ( 60, 25 ) and a confidence of about 0.98.
                best = { { float( x - 10 ), float( y - 5 ), 1 }, float( bright ) / 255 };
            }
    return exb_detections( { best } );
}

} // namespace

TEST_F( vfr_VdeFaceFinderTest, TurnsTheImageForDetectorsThatCannot )
{
    exb_Detector::knowsRolls = false;
    exb_Detector::createsGraphs = false;
    exb_Detector::find = findBright;
    auto& image = carrier.change<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    // Columns 68 to 72 and rows 28 to 32, so the middle is ( 70, 30 ). findBright() takes the
    // first of equally bright pixels, here a corner, which the tolerance of 3 below allows for.
    for( int32 y = 28; y < 33; ++y )
        std::fill_n( image.row( y ) + 68, 5, uint8( 250 ) );
    const float range[] = { 90, 180 };
    finder.execute( "set roll step range", range );
    carrier >> finder;
    const epi_CommonDCR face = finder.output();
    EXPECT_TRUE( face.isApproved() );
    const ets_Float2DVec center = face.boundingBox().center();
    EXPECT_NEAR( center.x, 70, 3 );
    EXPECT_NEAR( center.y, 30, 3 );
    EXPECT_FALSE( finder.output().isApproved() ); // what other rolls found is the same face
    exb_Detector::knowsRolls = exb_Detector::createsGraphs = true;
}

// All copies of a large photo, each turned by another step, would fill the memory.
TEST_F( vfr_VdeFaceFinderTest, HoldsFewTurnedImagesAtOnce )
{
    struct : vfr_VdeFaceFinder
    {
        using vfr_VdeFaceFinder::operator=;
        using vfr_VdeFaceFinder::searchTurned;
    } turning;
    read( turning, written( finder ) );
    // Steps of 5 degrees from -180 to 180 make 360 / 5 + 1 = 73 pictures, which need at least ten
    // calls of at most 8.
    const float range[] = { 5, 180 };
    turning.execute( "set roll step range", range );
    size_t count = 0;
    const auto findInTheLast = [&]( const std::vector<eim_ByteImage>& imagesA )
    {
        EXPECT_LE( imagesA.size(), 8u );
        count += imagesA.size();
        // One list for each picture. Only the call that brings the count to 73 reports a patch, in
        // its last list, so the roll checked below is that of the last picture.
        std::vector<vde_DetInfoArr> found( imagesA.size() );
        if( count == 73 )
            found.back() = exb_detections( { { { 4, 6, 1 }, 0.5f } } );
        return found;
    };
    const vde_DetInfoArr infos = turning.searchTurned( eim_ByteImage( 50, 40 ), findInTheLast );
    EXPECT_EQ( count, 73u );
    ASSERT_EQ( infos.size(), 1 );
    EXPECT_FLOAT_EQ( infos[0].roll, -180 );
}

TEST_F( vfr_VdeFaceFinderTest, PlacesTheLandmarksOfItsModel )
{
    exb_Detector::createsGraphs = false;
    exb_Detector::find = []( const eim_ByteImage& ) {
        return exb_detections(
            { { { 10, 20, 2 }, 0.6f, 0, 0, 90 }, { { 50, 20, 1 }, 0.2f }, { { 50, 20, 1 }, -0.2f } } );
    };
    std::string text = written( finder );
    text.replace( text.find( "dcr = false" ), 11, "dcr = true" );
    read( finder, text );
    carrier >> finder;
    const epi_CommonDCR face = finder.output();
    // 0.6 + 0.2: the negative confidence of the third detection takes nothing away.
    EXPECT_FLOAT_EQ( face.confidence(), 0.8f );
    EXPECT_EQ( face.record<ebs_FloatArr>( epi_FACE_POSE_INFO ).size(), 4 );
    // ( 4, 2 ) in the patch is ( 18, 24 ), turned by 90 degrees about its centre ( 30, 30 )
    const auto& graph = face.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    // Seen from the centre, the point lies at ( -12, -6 ). The turn sends ( x, y ) to ( -y, x ),
    // here ( 6, -12 ), which is ( 36, 18 ) in the picture.
    EXPECT_NEAR( graph.node( 0 ).position.x, 36, 1e-4 );
    EXPECT_NEAR( graph.node( 0 ).position.y, 18, 1e-4 );
    EXPECT_NEAR( graph.principalMat.at[1][0], 1, 1e-4 );
    EXPECT_EQ( face.record<ebs_ObjectList>( epi_GRAPH_LIST ).size(), 2 );
    exb_Detector::createsGraphs = true;
}

TEST_F( vfr_VdeFaceFinderTest, SearchesTheRollsThatAreAskedFor )
{
    exb_Detector::find = []( const eim_ByteImage& ) { return vde_DetInfoArr(); };
    // A setting tells the first angle and the width of the range: 30 to both sides gives -30 and
    // 60, and a roll of 200 is cut to a half turn each way. The arguments go in as an untyped
    // pointer, so there are two floats even where one would do.
    const struct
    {
        const char* command;
        float arguments[2];
        const char* setting;
    } rows[] = { { "set roll", { 45, 0 }, "roll -45 90" },
                 { "set roll", { 10, 0 }, "roll 0 0" },
                 { "set roll", { 200, 0 }, "roll -180 360" },
                 { "set roll step range", { 10, 30 }, "roll -30 60" },
                 { "set roll", { 0, 0 }, "roll 0 0" } };
    for( const auto& row : rows )
    {
        finder.execute( row.command, row.arguments );
        carrier >> finder;
        EXPECT_EQ( exb_Detector::settings, row.setting ) << row.command;
        EXPECT_FALSE( finder.output().isApproved() );
    }
    EXPECT_THAT( written( finder ), HasSubstr( "slant start angle deg = 0\n" ) );
    const float negative[] = { -1, 0 };
    EXPECT_THAT(
        raised( [&] { finder.execute( "set roll", negative ); } ),
        HasSubstr( "const void* vfr_VdeFaceFinder::execute( const ebs_String& commandA, const void* argPtrA ):\n"
                   "roll angle must be positive or zero" ) );
    EXPECT_THAT( raised( [&] { finder.execute( "set roll step range", negative ); } ),
                 HasSubstr( "roll step must be positive" ) );
    const float endless[] = { 0.001f, 45 };
    EXPECT_THAT( raised( [&] { finder.execute( "set roll step range", endless ); } ),
                 HasSubstr( "roll step is too small" ) );
    const int32 most = 3;
    EXPECT_EQ( raised( [&] { finder.execute( "set max objects", &most ); } ), "nothing" );
    EXPECT_FALSE( finder.isCommand( "set max objects" ) );
}

// A detector may hold megabytes.
TEST_F( vfr_VdeFaceFinderTest, ReadsAndSearchesWithoutCopiesOfTheDetector )
{
    exb_Detector::find = findBright;
    // Set to 0 before the module is read, so that copies made by reading count as well as those
    // made by searching.
    exb_Detector::clones = 0;
    ebs_ObjectRef module = objectOf( written( finder ) );
    carrier >> module.object<epi_Module>() >> carrier;
    EXPECT_EQ( exb_Detector::clones, 0 );
}
