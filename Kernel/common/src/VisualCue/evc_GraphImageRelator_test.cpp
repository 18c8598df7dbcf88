/*
 * Tests the comparison of graphs with images, both at the nodes' places and with a scan around
 * them. The fixture has a graph of two nodes and an image that counts its comparisons, so the
 * tests can check results as well as the work spent on them. The scanning relators are read from
 * text by scanner, which takes their settings through the same checks as stored ones. The cached
 * relator is held against an uncached one, which must give equal results. The counter is shared by
 * all relators that use the image and has to be reset before a measurement.
 */
#include "ebs_testLibrary.h"
#include "ege_Cluster2D.h"
#include "ets_Float2DVecArr.h"
#include "evc_lib.h"
#include "evc_ScanDispGraphImageRelator.h"
#include "evc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

namespace
{

// Compares points and counts how often.
class Image : public Points
{
public:
    using Points::operator=;
    using Points::disp;
    using Points::sim;
    float sim( const evc_Cue& cueA, float xA, float yA ) const override
    {
        // Goes through disp, so that either kind of call counts as one comparison.
        ets_Float2DVec vec;
        return disp( cueA, xA, yA, vec );
    }
    float disp( const evc_Cue& cueA, float xA, float yA, ets_Float2DVec& vecA ) const override
    {
        ++comparisons;
        return cue( xA, yA ).disp( cueA, vecA );
    }
    // Mutable because the comparisons are const.
    mutable int32 comparisons = 0;
};

// Two nodes whose cues are found at (6, 7) and at (2, 3).
evc_CueGraph graphAt( std::initializer_list<ets_Float3DVec> pointsA )
{
    evc_CueGraph graph;
    const evc_FloatCue cue1 = floatCue( { 6, 7 } ), cue2 = floatCue( { 2, 3 } );
    // There are two cues however many points are given, so a test can make a graph whose counts do
    // not match.
    graph.setCueCollection( arrOfCues( { &cue1, &cue2 } ) );
    graph.setCluster( arrOf<ege_Cluster3D>( pointsA ) );
    return graph;
}

// A graph is as good as its worst node.
class exb_Worst : public evc_Integrator
{
    K_OBJECT( exb_Worst, evc_Integrator )
    float integrate( const ebs_FloatArr& simArrA ) const override { return simArrA.min(); }
};

#define EXB_CLASSES( K_CLASS ) K_CLASS( 1, exb_Worst, evc_Integrator )
K_TEST_LIBRARY( exb, 6, EXB_CLASSES )

void exb_initLib()
{
    // evc comes first, as exb_Worst derives from its evc_Integrator.
    evc_initLib();
    exb_registerLib();
}

class evc_GraphImageRelatorTest : public Library<exb_initLib>
{
protected:
    // The third coordinate plays no part in the image. Node 0 at (6, 6) is 1 away from the place
    // of its cue, (6, 7), and node 1 at (4, 3) is 2 away from (2, 3). The expected similarities
    // follow 1 / (1 + d * d): 1 / 2 = 0.5 and 1 / 5 = 0.2.
    evc_CueGraph graph = graphAt( { { 6, 6, 9 }, { 4, 3, 9 } } );
    Image image;
    ets_Float2DVecArr vecs;
    ebs_FloatArr sims;
};

} // namespace

TEST_F( evc_GraphImageRelatorTest, ComparesEachNodeAtItsPlace )
{
    const evc_GraphImageRelator relator;
    EXPECT_TRUE( relator.acceptsCue1( graph ) && relator.acceptsCue2( image ) );
    // The order matters: the graph is the first cue and the image the second.
    EXPECT_FALSE( relator.acceptsCue1( image ) || relator.acceptsCue2( graph ) );
    EXPECT_FLOAT_EQ( relator.sim( graph, image ), ( 0.5f + 0.2f ) / 2 );
    EXPECT_THAT( raised( [&] { relator.sim( image, graph ); } ), HasSubstr( "cannot compare 'evc_CueImage' with" ) );

    EXPECT_FLOAT_EQ( relator.disp( graph, ege_Cluster2D( graph.cluster() ), image, vecs, sims ), 0.35f );
    // The vectors lead from the node to the better place: (6, 7) - (6, 6) = (0, 1) and (2, 3) -
    // (4, 3) = (-2, 0).
    EXPECT_TRUE( vecs == arrOf<ets_Float2DVecArr>( { { 0, 1 }, { -2, 0 } } ) );
    EXPECT_TRUE( sims.nearlyEqual( arrOf<ebs_FloatArr>( { 0.5f, 0.2f } ) ) );
    EXPECT_EQ( relator.disp( graph, ege_Cluster2D(), image, vecs, sims ), 0 ) << "the mean of nothing";
    EXPECT_EQ( relator.sim( graph, ege_Cluster2D(), image ), 0 );
    EXPECT_THAT( raised(
                     [&] {
                         relator.sim( graphAt( { {}, {}, {} } ), image );
                     } ),
                 HasSubstr( "2 cues in place of 3" ) );
}

TEST_F( evc_GraphImageRelatorTest, HoldsAGraphAndAnImage )
{
    const evc_GraphImageRelator relator;
    // Graph and image are both missing, and the order in which arguments are evaluated is open, so
    // the message may name either.
    EXPECT_THAT( raised( [&] { relator.sim( ege_Cluster2D() ); } ), HasSubstr( "is assigned" ) );
    relator.assign( evc_CueGraphPtr( &graph ) );
    EXPECT_THAT( raised( [&] { relator.sim( 0, { 6, 7 } ); } ), HasSubstr( "no evc_CueImage is assigned" ) );
    relator.assign( evc_CueImagePtr( &image ) );
    EXPECT_FLOAT_EQ( relator.disp( vecs, sims ), 0.35f );
    // Both nodes are put exactly where their cues are found, so the mean is 1.
    EXPECT_EQ( relator.sim( arrOf<ege_Cluster2D>( { { 6, 7 }, { 2, 3 } } ) ), 1 );
    EXPECT_EQ( relator.sim( 1, { 2, 4 } ), 0.5f );
    ets_Float2DVec vec;
    EXPECT_EQ( relator.disp( 1, { 2, 4 }, vec ), 0.5f );
    EXPECT_EQ( vec, ets_Float2DVec( 0, -1 ) );
    // Node 2 would be the third of two cues.
    EXPECT_THAT( raised( [&] { relator.sim( 2, vec ); } ), HasSubstr( "2 cues in place of 3" ) );
    // The copy has neither graph nor image, although the relator it is made from has both.
    EXPECT_THAT( raised( [&] { evc_GraphImageRelator( relator ).disp( vecs, sims ); } ), HasSubstr( "is assigned" ) );
}

TEST_F( evc_GraphImageRelatorTest, AsksTheIntegrator )
{
    graph.setIntegrator( exb_Worst() );
    // The minimum of 0.5 and 0.2, where the mean would be 0.35. The graph is copied first, so this
    // also shows that a copy keeps its integrator.
    EXPECT_FLOAT_EQ( evc_GraphImageRelator().sim( evc_CueGraph( graph ), image ), 0.2f );
}

static evc_ScanDispGraphImageRelator scanner( float widthA, float stepA, bool usesCacheA )
{
    evc_ScanDispGraphImageRelator relator;
    // Version 1.01 is needed for the cache setting to be read.
    const ebs_String text( "evc_ScanDispGraphImageRelator evc_GraphImageRelator version = 1.00 "
                           "evc_ScanDispGraphImageRelator version = 1.01 scan width = %g scan step = %g use cache = %s",
                           double( widthA ), double( stepA ), usesCacheA ? "true" : "false" );
    read( relator, text.text() );
    return relator;
}

TEST_F( evc_GraphImageRelatorTest, ScansAWindow )
{
    const auto vecOf = [&]( float widthA, float stepA, const ets_Float2DVec& posA )
    {
        const evc_ScanDispGraphImageRelator relator = scanner( widthA, stepA, false );
        relator.assign( evc_CueGraphPtr( &graph ) );
        relator.assign( evc_CueImagePtr( &image ) );
        image.comparisons = 0;
        ets_Float2DVec vec;
        relator.disp( 0, posA, vec );
        return vec;
    };
    // Without a width only the position itself is compared, and a step of 0 is accepted.
    EXPECT_EQ( vecOf( 0, 0, { 5, 5 } ), ets_Float2DVec( 0, 0 ) );
    EXPECT_EQ( image.comparisons, 1 );
    EXPECT_EQ( vecOf( 3, 1, { 5, 5 } ), ets_Float2DVec( 0.5f, 0.5f ) ); // 3.5, 4.5 and 5.5
    // One comparison at the position and 3 * 3 in the window.
    EXPECT_EQ( image.comparisons, 10 );
    EXPECT_EQ( vecOf( 4, 1, { 5, 5 } ), ets_Float2DVec( 1, 1 ) ); // 3 to 6
    // With half steps x runs from 3 to 6.5 and y from 4 to 7.5, so the cue's exact place (6, 7) is
    // hit.
    EXPECT_EQ( vecOf( 4, 0.5f, { 5, 6 } ), ets_Float2DVec( 1, 1 ) );
    EXPECT_EQ( vecOf( 1, 1, { 6.5f, 7.5f } ), ets_Float2DVec( -0.5f, -0.5f ) );
    // The only step is at (5.25, 6.5), which is farther from (6, 7) than the start is.
    EXPECT_EQ( vecOf( 1, 1, { 5.75f, 7 } ), ets_Float2DVec( 0, 0 ) ) << "no better than the start";
    // Neighbouring floats are 64 apart at 1e9, so both ends of the window round to the same number
    // and no step is made.
    vecOf( 4, 0.02f, { 1e9f, 1e9f } ); // ends
    EXPECT_LT( image.comparisons, 10 );

    // Refused are a step that is not above 0 and more than 256 steps a side: 257 / 1 and 3 / 0.01
    // = 300.
    for( const auto& [width, step] :
         std::initializer_list<std::pair<float, float>>{ { 3, 0 }, { 3, -1 }, { 257, 1 }, { 3, 0.01f } } )
        EXPECT_NE( raised( [&, widthA = width, stepA = step] { scanner( widthA, stepA, false ); } ), "nothing" );
}

TEST_F( evc_GraphImageRelatorTest, RemembersWindows )
{
    for( const float width : { 3.0f, 4.0f } )
    {
        const evc_ScanDispGraphImageRelator plain = scanner( width, 1, false ), cached = scanner( width, 1, true );
        for( const auto* const relator : { &plain, &cached } )
        {
            relator->assign( evc_CueGraphPtr( &graph ) );
            relator->assign( evc_CueImagePtr( &image ) );
        }
        // For two nodes, each with one comparison at its position. Width 3 makes 2 * (1 + 9) = 20
        // for whole windows and 2 * (1 + 3) = 8 for one new column or row.
        const int32 all = 2 * ( 1 + int32( width * width ) ), column = 2 * ( 1 + int32( width ) );
        const struct
        {
            // Shifts count from the graph's own places, but the cost depends on the step from the
            // move before. From (2, 0) to (2, -1) one row is new; from (2, -1) to (9, -1) the
            // windows of 3 or 4 pixels no longer overlap.
            ets_Float2DVec shift;
            int32 comparisons;
        } moves[] = { { { 0, 0 }, all },     { { 0, 0 }, 0 },    { { 1, 0 }, column }, { { 2, 0 }, column },
                      { { 2, -1 }, column }, { { 9, -1 }, all }, { { 2, -1 }, all } };
        for( const auto& move : moves )
        {
            ege_Cluster2D places( graph.cluster() );
            places.translate( move.shift );
            // The uncached result is taken first, as the counter is reset only after it.
            const float sim = plain.disp( places, vecs, sims );
            ets_Float2DVecArr cachedVecs;
            ebs_FloatArr cachedSims;
            image.comparisons = 0;
            EXPECT_EQ( cached.disp( places, cachedVecs, cachedSims ), sim );
            EXPECT_EQ( image.comparisons, move.comparisons ) << move.shift.x << "," << move.shift.y;
            EXPECT_TRUE( cachedVecs == vecs );
            EXPECT_TRUE( cachedSims.isEqual( sims ) );
        }
        image.comparisons = 0;
        // Assigning drops the windows even when it is the same image again.
        cached.assign( evc_CueImagePtr( &image ) );
        cached.disp( vecs, sims );
        EXPECT_EQ( image.comparisons, all ) << "another image has other cues";
    }
}
