#include "vcv_SdkCue.h"

#include "evc_ExtCue.h"
#include "evc_testing.h"
#include "vcv_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using vcv_SdkCueTest = Library<vcv_initLib>;

TEST_F( vcv_SdkCueTest, HoldsTheWordsOfATemplate )
{
    vcv_SdkCue cue;
    EXPECT_EQ( cue.formatId(), -1 );
    EXPECT_EQ( cue.exportSize(), 0 );
    Words words = { 20, 1, 2, 3, 4, 5 }; // one more than belongs to it
    EXPECT_EQ( cue.importArr( words.data(), 4 ), -1 );
    EXPECT_EQ( cue.importArr( words.data(), 0 ), -1 );
    EXPECT_EQ( cue.importArr( words.data(), 6 ), 5 );
    EXPECT_EQ( cue.formatId(), 3 );

    Words out( 5, 99 );
    EXPECT_EQ( cue.exportArr( out.data(), 4 ), -1 );
    EXPECT_EQ( out[0], 99u );
    EXPECT_EQ( cue.exportArr( out.data(), 5 ), 5 );
    EXPECT_EQ( out, Words( words.begin(), words.begin() + 5 ) );
    EXPECT_THAT( raised( [&] { read( cue, "vcv_SdkCue 1.00 { data = ebs_IntArr size = 2 ( 12, 0 ) }" ); } ),
                 HasSubstr( "longer than its data" ) );
}

TEST_F( vcv_SdkCueTest, TakesOverOtherCues )
{
    const evc_CompactCue compact = compactCue( { 1, 2, 3 } );
    const Words words = exported( compact );
    EXPECT_EQ( exported( vcv_SdkCue( compact ) ), words );

    evc_ExtCue external;
    external.data( words.data() );
    EXPECT_EQ( exported( vcv_SdkCue( external ) ), words );
    Words damaged = words;
    damaged.back() ^= 4;
    external.data( damaged.data() );
    EXPECT_THAT( raised( [&] { vcv_SdkCue cue( external ); } ), HasSubstr( "consistency check failed" ) );
}

TEST_F( vcv_SdkCueTest, IsComparedByAnotherRelator )
{
    const evc_CompactCue plain1 = compactCue( { 1, 0 } ), plain2 = compactCue( { 0, 1 } );
    const vcv_SdkCue cue1( plain1 ), cue2( plain2 );
    const evc_Relator inner;
    const Words words1 = exported( cue1 ), words2 = exported( cue2 );
    const float sim = inner.sim( words1.data(), words2.data() );
    const vcv_SdkCueRelator relator( inner );
    EXPECT_EQ( relator.sim( cue1, cue2 ), sim );
    EXPECT_NE( relator.sim( cue1, cue1 ), sim );
    EXPECT_TRUE( relator.acceptsCue1( cue1 ) );
    EXPECT_FALSE( relator.acceptsCue2( plain1 ) );
    EXPECT_THAT( raised( [&] { relator.sim( cue1, plain2 ); } ),
                 HasSubstr( "incorrect cue (vcv_SdkCue, evc_CompactCue)" ) );

    evc_ExtRelator external;
    EXPECT_THAT( raised( [&] { vcv_SdkCueRelator other( external ); } ), HasSubstr( "simRelatorPtrE == NULL" ) );
    external.simRelator = &inner;
    EXPECT_EQ( vcv_SdkCueRelator( external ).sim( cue1, cue2 ), sim );
    EXPECT_FALSE( vcv_SdkCueRelator().needsParent() );
}
