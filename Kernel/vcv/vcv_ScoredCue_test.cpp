#include "vcv_ScoredCue.h"

#include "evc_testing.h"
#include "vcv_lib.h"

using namespace ebs_testing;
using evc_testing::floatCue;

using vcv_ScoredCueTest = Library<vcv_initLib>;

TEST_F( vcv_ScoredCueTest, AreComparedByTheirInnerCues )
{
    const auto scored = []( const evc_Cue& cueA )
    {
        vcv_ScoredCue cue;
        cue.fromString( ( "vcv_ScoredCue 1.00 { score = 0.5 cue ref = " + written( cueA ) + " }" ).c_str() );
        return cue;
    };
    const evc_FloatCue cue1 = floatCue( { 1, 2 } ), cue2 = floatCue( { 2, 1 } );
    const evc_Relator relator;
    const float sim = cue1.sim( cue2 );
    EXPECT_EQ( scored( cue1 ).sim( scored( cue2 ), relator ), sim );
    EXPECT_EQ( scored( cue1 ).sim( cue2, relator ), sim );
    EXPECT_EQ( scored( cue1 ).score(), 0.5f );
}
