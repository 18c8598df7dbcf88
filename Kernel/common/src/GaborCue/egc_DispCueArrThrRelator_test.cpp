#include "egc_DispCueArrThrRelator.h"

#include "egc_lib.h"
#include "egc_testing.h"

using namespace ebs_testing;
using egc_testing::arrOfJets;
using egc_testing::bank;
using egc_testing::jet;
using egc_testing::moved;
using testing::HasSubstr;
using egc_DispCueArrThrRelatorTest = Library<egc_initLib>;

TEST_F( egc_DispCueArrThrRelatorTest, ArraysOfJetsCompareWhereTheyFitBest )
{
    // As similar to the face as they are long.
    const egc_APhCue face = jet( bank(), 1 );
    std::vector<egc_APhCue> jets( 3, moved( face, { 1, 1 } ) );
    const float lengths[] = { 0.9f, 0.4f, 0.8f };
    for( size_t i = 0; i < jets.size(); ++i )
        for( ebs_AbsPhase& element : jets[i].jet )
            element.magnitude *= lengths[i];
    const egc_APhHomCueArr faces = arrOfJets( { face, face, face } ), others = arrOfJets( jets );

    egc_DispCueArrThrRelator plain;
    EXPECT_NEAR( plain.sim( faces, others ), 2.1f / 3, 1e-4 );
    read( plain, "egc_DispCueArrThrRelator 1.00 threshold = 0.5" );
    EXPECT_NEAR( plain.sim( faces, others ), 1.7f / 3, 1e-4 );
    egc_DispCueArrThrWgtRelator weighted;
    read( weighted, "egc_DispCueArrThrWgtRelator 1.00 threshold = 0.5 node weight arr = ebs_FloatArr size = 2 ( 0.5, "
                    "2 )" );
    EXPECT_NEAR( weighted.sim( faces, others ), 1.6f / 3, 1e-4 );

    const egc_APhHomCueArr none = arrOfJets( {} );
    EXPECT_EQ( plain.sim( none, faces ), 0 );
    EXPECT_THAT( raised( [&] { plain.sim( faces, none ); } ), HasSubstr( "there are 0 cues in place of 3" ) );
    EXPECT_THAT( raised( [&] { weighted.sim( faces, arrOfJets( { jet( bank( 2, 2 ), 1 ) } ) ); } ),
                 HasSubstr( "float egc_DispCueArrThrWgtRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) "
                            "const:cue1A and cue2A have different gabor parameters" ) );
    EXPECT_THAT( raised( [&] { plain.sim( faces, face ); } ), HasSubstr( "cannot compare" ) );
}
