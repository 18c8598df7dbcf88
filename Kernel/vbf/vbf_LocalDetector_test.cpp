/*
 * Runs the detectors on a synthetic picture and a rough graph, and tests the scanner and the scan
 * info on their own. Detectors are mostly built from text, so reading is tested along the way. The
 * cases cover the ways to combine levels, the special rules of the plain detector, the phases of a
 * scaled scan and the shape model.
 */
#include "vbf_LocalDetector.h"

#include "ebs_ObjectSet.h"
#include "ets_FloatMat.h"
#include "vbf_landmarkTesting.h"
#include "vbf_lib.h"
#include "vbf_PatternFeatures.h"

#include <limits>

using ebs_testing::objectOf;
using ebs_testing::raised;
using ebs_testing::read;
using namespace vbf_testing;
using ebs_testing::written;
using vde_testing::error;
using vde_testing::model;
using vde_testing::rough;

using vbf_LocalDetectorTest = ebs_testing::Library<vbf_initLib>;

TEST_F( vbf_LocalDetectorTest, FindsLandmarks )
{
    const vbf_BitParam fine( 3, 0 ), coarse( 5, 1 );
    // One level, the best of two levels, two levels as a filter, one level at scale 1, and the
    // plain detector must all meet the same limits.
    for( const std::string& text :
         { detector( { fine }, 0, "false" ), detector( { coarse, fine }, 0, "false" ),
           detector( { coarse, fine }, 0, "true" ), detector( { fine }, 1, "false" ), plainDetector( fine ) } )
    {
        const ebs_ObjectRef ref = objectOf( text );
        const auto& finder = ref.object<vbf_LocalDetector>();
        egp_SpatialGraph found;
        EXPECT_GT( finder.process( picture(), rough(), found ), 0.75 );
        EXPECT_LT( error( found ), 1.6 );
        vde_testing::expectLandmarks( finder, picture(), 2.5 );
        EXPECT_EQ( finder.actArr().size(), 4 );
    }
    vbf_AdvancedLocalScanDetector finder;
    // Scale 1 together with the filter can be read, but is refused when process() reaches
    // sequentialScan().
    read( finder, detector( { fine }, 1, "true" ) );
    egp_SpatialGraph found;
    EXPECT_NE( raised( [&] { finder.process( picture(), rough(), found ); } ).find( "scannerE.scaleExp() != 0" ),
               std::string::npos );
}

TEST_F( vbf_LocalDetectorTest, PlainDetectorTakesTheBestPlaceHoweverBad )
{
    vbf_LocalScanDetector finder;
    read( finder, plainDetector( vbf_BitParam( 3, 0 ), 1 ) );
    eim_ByteImage blank = picture();
    blank.fill( 100 );
    egp_SpatialGraph found;
    EXPECT_EQ( finder.process( blank, rough(), found ), 0 );
    // The plain detector starts from the lowest float, so -10 replaces it. Starting from -1, as
    // the advanced one does, the value would have stayed -1.
    EXPECT_EQ( finder.actArr()[0], -10 ) << "all votes are against it";
}

// In an even image only the bits at the edge are set. The patch of the second landmark ends a column before the window.
TEST_F( vbf_LocalDetectorTest, PlainDetectorLeavesOutTheLastColumn )
{
    vbf_L00Tld1x1Ftr countBits;
    countBits.patchSize( 20, 20 );
    countBits.dataArr.size( 20 );
    countBits.dataArr.fill( 0 );
    countBits.activityFactor = 1;
    ebs_ObjectArr features;
    // levels() asks for one feature per landmark, and the text below lists three nodes.
    features.size( 3 );
    std::fill( features.begin(), features.end(), ebs_ObjectRef( countBits ) );
    const std::string text =
        "vbf_LocalScanDetector 1.00 patch width = 20 patch height = 20 scan width = 0 scan height = 0 ref graph = "
        "ebs_ObjectRef to " +
        written( model() ) + " feature arr = ebs_ObjectRef to " + written( features ) +
        " bit param = ebs_ObjectRef to " + written( vbf_BitParam( 1, 0 ) ) +
        " pca map = ebs_ObjectRef to NULL dim pca sub space = 0 nodes = 3";
    eim_ByteImage blank = picture();
    // With radii 1 and 0 an inner pixel compares 9 * 100 with 900 and stays 0. At the edge three
    // of the nine pixels count as 0, and 900 > 600 sets the bit.
    blank.fill( 100 );
    for( const std::string x : { "80.3", "80.6" } ) // the latter reaches into the column
    {
        vbf_LocalScanDetector finder;
        read( finder, text + R"( "" "" ( 0, 0 ) "" "" ( )" + x + R"(, 20 ) "" "" ( 40, 60 ))" );
        egp_SpatialGraph found;
        finder.process( blank, rough(), found );
        EXPECT_EQ( finder.actArr()[0], 0 );
        // One column of 32 set rows is in the patch each time. For 80.6 findBest() moves the start
        // of the region back to lastX, so the patch still ends at the last column that is left.
        EXPECT_EQ( finder.actArr()[1], 32 ) << x;
    }
}

TEST_F( vbf_LocalDetectorTest, ScansAllPhases )
{
    vbf_LocalScanner scanner;
    scanner.patchWidth = scanner.patchHeight = 8;
    scanner.scaleExp = 1;
    scanner.assign( picture(), vbf_BitParam( 1, 0 ) );
    // At scale 1 the region holds 9 by 11 steps of two pixels. A patch of 8 leaves 9 - 8 = 1
    // column and 11 - 8 = 3 rows, so the last place is at y = 30 + 2 * 2 = 34. The phases then
    // shift this by one pixel in x, in y, and in both.
    const ets_IntRect region( 20, 30, 20 + 2 * 9, 30 + 2 * 11 );
    const ets_Float2DVec last[] = { { 20, 34 }, { 21, 34 }, { 20, 35 }, { 21, 35 } };
    for( int32 phase = 0; phase < 4; ++phase )
    {
        scanner.setRegion( region );
        ASSERT_EQ( scanner.places(), 3 ) << "one column";
        EXPECT_EQ( scanner.position( 2 ), last[phase] );
        EXPECT_TRUE( scanner.next() && scanner.next() );
        EXPECT_FALSE( scanner.next() );
        // A copy, since the pointer need not stay valid when the scanner moves.
        const std::vector<uint32> patch( scanner.patch(), scanner.patch() + 8 );
        // goTo() counts in steps of the scale: 10 and 15 are pixels 20 and 30, the first place.
        // Rows 15 to 17 are valid, so 18 must raise an error.
        scanner.goTo( 10, 15 );
        scanner.goToIndex( 2 );
        EXPECT_TRUE( std::equal( patch.begin(), patch.end(), scanner.patch() ) );
        EXPECT_NE( raised( [&] { scanner.goTo( 10, 18 ); } ).find( "yA out of range" ), std::string::npos );
        EXPECT_EQ( scanner.nextPhase(), phase < 3 );
    }
    // 14 pixels are 7 steps, one fewer than the patch needs.
    scanner.setRegion( { 20, 30, 34, 60 } );
    EXPECT_EQ( scanner.places(), 0 ) << "smaller than the patch";
    // The largest radius must be refused before a square's side is computed from it, as 2 * radius
    // + 1 would overflow.
    EXPECT_NE( raised( [&] { scanner.setBitParam( vbf_BitParam( std::numeric_limits<int32>::max(), 0 ) ); } )
                   .find( "image is too small" ),
               std::string::npos );
}

TEST_F( vbf_LocalDetectorTest, LaterLevelsCountMore )
{
    vbf_LocalScanner scanner;
    scanner.assign( picture(), vbf_BitParam( 1, 0 ) );
    vbf_LocalScanInfo info;
    info.reset();
    info.add( 4, 0.75f );
    info.add( 5, -0.25f );
    info.add( 6, 0.5f );
    info.finish( 0, scanner );
    EXPECT_EQ( info.score(), 0.75f );
    // Place 5 was negative and has left the list, so positions 0 and 1 now mean places 4 and 6.
    // Place 6 wins with -0.5 although place 4 led at the first level.
    info.set( 1, 0, -0.75f );
    info.set( 1, 1, -0.5f );
    info.finish( 1, scanner );
    EXPECT_EQ( info.bestIdx, 6 );
    EXPECT_EQ( info.idxArr.size(), 0 );
    // No place is left for the third level, and the result of the second stands.
    info.finish( 2, scanner );
    EXPECT_EQ( info.score(), -0.5f ) << "rejected by the second of three";
}

TEST_F( vbf_LocalDetectorTest, KeepsToTheMeanShape )
{
    ets_FloatVec mean;
    for( int32 i = 0; i < model().nodeCount(); ++i )
    {
        // The mean lists x and y of each node in turn, which is the order the shape model is given
        // in.
        mean.append( model().node( i ).position.x );
        mean.append( model().node( i ).position.y );
    }
    ets_FloatMat shapes;
    // The only row of the matrix is the mean itself, so the shape has little freedom to change.
    shapes.append( mean );
    ebs_ObjectSet map;
    map.set( 515, shapes );
    map.set( 516, mean );
    map.set( 2, model() );
    std::string text = detector( { vbf_BitParam( 3, 0 ) }, 0, "false" );
    const std::string none = "pca map = ebs_ObjectRef to NULL";
    // The tag must match the detector's text exactly; if it were not found, replace() would throw.
    text.replace( text.find( none ), none.size(), "pca map = ebs_ObjectRef to " + written( map ) );
    vbf_AdvancedLocalScanDetector finder;
    read( finder, text );
    egp_SpatialGraph found;
    finder.process( picture(), rough(), found );
    const auto ratio = []( const egp_SpatialGraph& graphA )
    {
        const auto distance = [&]( int32 index1A, int32 index2A )
        { return ets_float3DVecDiff( graphA.node( index1A ).position, graphA.node( index2A ).position ).norm(); };
        // A ratio of two distances does not change when the graph is moved, turned or scaled, so
        // it tests the shape alone.
        return distance( 0, 1 ) / distance( 2, 3 );
    };
    EXPECT_NEAR( ratio( found ), ratio( model() ), 1e-3 );
    // The limit is wider than the 1.6 of the free search, as the nodes must give way to the common
    // shape.
    EXPECT_LT( error( found ), 8 );
}
