/*
 * Checks that an assigned cue replaces only the held one and that an object of another kind is
 * refused.
 */
#include "evc_IdCue.h"

#include "evc_lib.h"
#include "evc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using evc_IdCueTest = Library<evc_initLib>;

TEST_F( evc_IdCueTest, TakesOverAnyCue )
{
    const evc_FloatCue cue = floatCue( { 1 } );
    evc_IdCue idCue;
    idCue.id( 5 );
    // Assigned through the base class, so that the cue is converted; the id 5 must survive.
    static_cast<evc_Cue&>( idCue ) = cue;
    EXPECT_EQ( idCue.id(), 5 );
    EXPECT_EQ( written( idCue.cue() ), written( cue ) );
    EXPECT_EQ( idCue.sim( cue ), cue.sim( cue ) );
    EXPECT_THAT( raised( [&] { static_cast<ebs_Object&>( idCue ) = evc_CompactCueRelator(); } ),
                 HasSubstr( "'evc_CompactCueRelator&' into 'evc_IdCue&'" ) );
}
