#include "egc_APhBunchCue.h"

#include "egc_CueGraph.h"
#include "egc_lib.h"
#include "egc_testing.h"

using namespace ebs_testing;
using egc_testing::arrOfJets;
using egc_testing::bank;
using egc_testing::jet;
using egc_testing::moved;
using testing::HasSubstr;
using egc_APhBunchCueTest = Library<egc_initLib>;

static egc_APhBunchCue bunchOf( const std::vector<egc_APhCue>& jetsA )
{
    egc_APhBunchCue bunch;
    bunch = static_cast<const ebs_Object&>( arrOfJets( jetsA ) );
    return bunch;
}

TEST_F( egc_APhBunchCueTest, BunchesAreAsGoodAsTheirBestJet )
{
    const egc_APhCue face = jet( bank(), 1 ), other = jet( bank(), 2 );
    const egc_APhBunchCue bunch = bunchOf( { other, moved( face, { 1, 0.5f } ), jet( bank(), 3 ) } );
    egc_AbsCue magnitudes;
    magnitudes = static_cast<const ebs_Object&>( face );
    EXPECT_NEAR( bunch.sim( face ), 1, 1e-5 );
    EXPECT_NEAR( bunch.sim( magnitudes ), 1, 1e-5 );

    ebs_FloatArr sims;
    ebs_IntArr ranks;
    ets_Float2DVec vecs[6];
    const float found[] = { bunch.disp( face, vecs[0] ),
                            bunch.bestDisp( face, 8, 32, vecs[1] ),
                            bunch.fractionDisp( face, 0, vecs[2], sims, ranks ),
                            bunch.fractionDisp( face, 1, vecs[3], sims, ranks ),
                            bunch.fractionDisp( face, 0, 8, 32, vecs[4], sims, ranks ),
                            bunch.fractionDisp( face, 1, 8, 32, vecs[5], sims, ranks ) };
    for( size_t i = 0; i < std::size( found ); ++i )
    {
        EXPECT_NEAR( found[i], 1, 1e-4 ) << i;
        EXPECT_NEAR( vecs[i].x, -1, 1e-3 ) << i;
        EXPECT_NEAR( vecs[i].y, -0.5f, 1e-3 ) << i;
    }
    EXPECT_EQ( ranks[0], 1 );
    EXPECT_GE( sims[1], sims[2] );

    // The best by magnitudes is not the best by phases.
    egc_APhCue turned = face;
    for( int32 i = 0; i < turned.jet.size(); i += 2 )
        turned.jet[i].phase = turned.jet[i].phase + ebs_Phase( 0x8000 );
    egc_APhCue blurred = face;
    blurred.jet[0].magnitude = 0;
    blurred.normalize();
    const egc_APhBunchCue misleading = bunchOf( { turned, blurred } );
    const float best = misleading.bestDisp( face, vecs[0] );
    EXPECT_LT( misleading.fractionDisp( face, 0.5f, vecs[0], sims, ranks ), best );
    EXPECT_EQ( misleading.fractionDisp( face, 0.75f, vecs[0], sims, ranks ), best );

    const egc_APhBunchCue empty = bunchOf( {} );
    EXPECT_EQ( empty.fractionDisp( face, 1, vecs[1], sims, ranks ), 0 );
    EXPECT_EQ( vecs[1].x, 0 );
    EXPECT_THAT( raised( [&] { bunch.sim( bunch ); } ),
                 HasSubstr( "cannot compute similarity to cueA 'egc_APhBunchCue'" ) );
    EXPECT_THAT( raised( [&] { bunch.disp( magnitudes, vecs[0] ); } ),
                 HasSubstr( "cannot compute disparity to cueA 'egc_AbsCue'" ) );
    EXPECT_THAT( raised( [&] { bunch.disp( jet( bank( 2, 2 ), 1 ), vecs[0] ); } ), HasSubstr( "40 are needed" ) );
}

TEST_F( egc_APhBunchCueTest, ArraysShowTheirBunchesInTurn )
{
    const egc_APhCue face = jet( bank(), 1 ), other = jet( bank(), 2 );
    egc_APhBunchCueArr arr;
    arr.setup( 3, bank() );
    arr.setCue( 2, arrOfJets( { face, other } ) );
    EXPECT_EQ( arr.cue( 2 ).count(), 2 );
    EXPECT_EQ( written( arr.cue( 2 ).cue( 1 ) ), written( other ) );
    EXPECT_EQ( arr.cue( 0 ).count(), 0 );
    EXPECT_EQ( &arr.cue( 0 ), &arr.cue( 2 ) );
    EXPECT_THAT( raised( [&] { arr.setCue( 0, arrOfJets( { jet( bank( 2, 2 ), 1 ) } ) ); } ), HasSubstr( "join" ) );

    egc_APhBunchGraph graph;
    graph.setCueCollection( arr );
    EXPECT_STREQ( graph.createTrafo( 1 )->classId().name(), "egc_APhHomTrf" );
    graph.setCueCollection( arrOfJets( { face } ) );
    EXPECT_EQ( raised( [&] { graph.createTrafo( 1 ); } ),
               "ert_Error const egc_GaborParam& egc_APhBunchGraph::gaborParam() const: cannot extract gabor parameter "
               "form cue data collection 'egc_APhHomCueArr'" );
}
