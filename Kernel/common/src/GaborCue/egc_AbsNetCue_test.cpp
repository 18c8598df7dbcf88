/*
 * Checks that a network cue scores plain magnitudes and whole jets alike, that the array lends its
 * networks without copying them, and that unsuitable cues raise errors.
 */
#include "egc_AbsNetCue.h"

#include "egc_CueGraph.h"
#include "egc_lib.h"
#include "egc_testing.h"
#include "enn_MlpNet.h"

using namespace ebs_testing;
using egc_testing::bank;
using egc_testing::jet;
using testing::HasSubstr;
using egc_AbsNetCueTest = Library<egc_initLib>;

TEST_F( egc_AbsNetCueTest, NetworksScoreMagnitudes )
{
    enn_MlpNet net1, net2;
    net1.append( 1 );
    net2.append( 3 );
    net2.append( 1 );
    egc_AbsNetCueArr arr;
    arr.setup( 2, bank() );
    arr.net( 0 ) = net1;
    arr.net( 1 ) = net2;

    const egc_APhCue cue = jet( bank(), 1 ), other = jet( bank(), 2 );
    egc_AbsCue magnitudes;
    // The cast selects the assignment from any object, which takes the magnitudes out of the jet.
    magnitudes = static_cast<const ebs_Object&>( cue );
    const std::string before = written( magnitudes );
    const float expected = net1.recallActivity( magnitudes.jet );
    EXPECT_EQ( arr.cue( 0 ).sim( magnitudes ), expected );
    EXPECT_EQ( arr.cue( 0 ).sim( cue ), expected );
    EXPECT_NE( arr.cue( 0 ).sim( other ), expected );
    // Scoring must leave the cue that was passed in unchanged.
    EXPECT_EQ( written( magnitudes ), before );
    EXPECT_EQ( arr.cue( 1 ).sim( cue ), net2.recallActivity( magnitudes.jet ) );
    EXPECT_EQ( arr.cue( 1 ).net.get(), arr.net( 1 ).get() ) << "it is shared";
    // A copy has a network of its own, unlike the view, and stays valid when the view moves on.
    const egc_AbsNetCue copy = arr.cue( 1 );
    EXPECT_NE( copy.net.get(), arr.net( 1 ).get() );

    egc_AbsNetGraph graph;
    graph.setCueCollection( arr );
    EXPECT_STREQ( graph.createTrafo( 1 )->classId().name(), "egc_AbsHomTrf" );
    EXPECT_STREQ( copy.createTrafo( 1 )->classId().name(), "egc_AbsHomTrf" );
    EXPECT_THAT( raised( [&] { copy.sim( arr ); } ), HasSubstr( "cannot compare egc_AbsNetCue to egc_AbsNetCueArr" ) );
    EXPECT_THAT( raised( [&] { egc_AbsNetCue().sim( cue ); } ), HasSubstr( "no object is referenced" ) );
    // A bank of 2 x 2 has 4 elements, but the network has already answered to jets of 40.
    EXPECT_THAT( raised( [&] { arr.cue( 1 ).sim( jet( bank( 2, 2 ), 1 ) ); } ),
                 HasSubstr( "4 elements for 40 nodes" ) );
}
