#include "evc_ArrRelator.h"

#include "ebs_FloatArr.h"
#include "ebs_ObjectArr.h"
#include "evc_lib.h"
#include "evc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using evc_ArrRelatorTest = Library<evc_initLib>;

TEST_F( evc_ArrRelatorTest, IsComparedWithMany )
{
    const evc_FloatCue cue = floatCue( { 1 } );
    ebs_ObjectArr cues;
    ebs_FloatArr sims = arrOf<ebs_FloatArr>( { 7 } );
    evc_ArrRelator().sim( cue, cues, sims );
    EXPECT_EQ( sims.size(), 0 );
    cues.size( 2 );
    cues[0] = floatCue( { 0 } );
    cues[1] = cue;
    evc_ArrRelator().sim( cue, cues, sims );
    EXPECT_TRUE( sims.isEqual( arrOf<ebs_FloatArr>( { 0.5f, 0.99999f } ) ) );
    cues[1] = cues;
    EXPECT_THAT( raised( [&] { evc_ArrRelator().sim( cue, cues, sims ); } ),
                 HasSubstr( "'ebs_ObjectArr' and no cue" ) );
}
