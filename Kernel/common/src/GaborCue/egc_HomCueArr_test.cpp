/*
 * Checks that arrays give back the jets put into them, through the shared view, after conversion
 * to magnitudes, from borrowed memory and after a change of bank. It ends with a stored count that
 * its elements do not bear out.
 */
#include "egc_HomCueArr.h"

#include "egc_lib.h"
#include "egc_testing.h"

using namespace ebs_testing;
using egc_testing::jet;
using egc_HomCueArrTest = Library<egc_initLib>;

TEST_F( egc_HomCueArrTest, ArraysShowTheirJetsInTurn )
{
    const egc_GaborParam gaborParam = egc_testing::bank( 2, 3 );
    const egc_APhCue cue1 = jet( gaborParam, 1 ), cue2 = jet( gaborParam, 2 );
    egc_APhHomCueArr arr;
    arr.init( 2, gaborParam );
    arr.setCue( 0, cue1 );
    arr.setCue( 1, cue2 );
    EXPECT_EQ( written( arr.cue( 0 ) ), written( cue1 ) );
    EXPECT_EQ( written( arr.cue( 1 ) ), written( cue2 ) );
    EXPECT_EQ( &arr.cue( 0 ), &arr.cue( 1 ) );
    // A copy is needed here, as the next call of cue() shows another jet in the same object.
    const egc_APhCue copy = arr.cue( 0 );
    EXPECT_NEAR( arr.cue( 1 ).sim( copy ), cue2.sim( cue1 ), 1e-6 );
    EXPECT_THAT( raised( [&] { arr.setCue( 0, jet( egc_testing::bank(), 1 ) ); } ),
                 testing::HasSubstr( "cannot join" ) );

    egc_AbsHomCueArr magnitudes;
    magnitudes = static_cast<const ebs_Object&>( arr );
    EXPECT_EQ( magnitudes.cue( 1 ).jet[5], cue2.jet[5].magnitude );
    EXPECT_EQ( magnitudes.cue( 1 ).gaborParam, gaborParam );
    magnitudes.free();
    EXPECT_EQ( magnitudes.count(), 2 );

    egc_APhHomCueArr shown;
    shown.init( 0, gaborParam );
    shown.attach( 1, arr.jet( 1 ) );
    EXPECT_EQ( written( shown.cue( 0 ) ), written( cue2 ) );
    // The copy must still hold the jet once arr, whose elements the attached array borrows, has
    // given them up.
    const egc_APhHomCueArr kept = shown;
    arr.free();
    EXPECT_EQ( arr.count(), 0 );
    EXPECT_EQ( written( kept.cue( 0 ) ), written( cue2 ) );

    egc_GaborParam other = egc_testing::bank( 3, 2 ); // as many wavelets
    arr.init( 1, gaborParam );
    // This fills the view with the first bank, so the next init() has to clear it for the check
    // below to hold.
    arr.cue( 0 );
    arr.init( 1, other );
    EXPECT_EQ( arr.cue( 0 ).gaborParam, other );

    arr.init( 1000, egc_GaborParam() ); // a few bytes could ask for any number of them
    EXPECT_THAT( raised( [&] { read( arr, written( arr ) ); } ), testing::HasSubstr( "not those of so many cues" ) );
}
