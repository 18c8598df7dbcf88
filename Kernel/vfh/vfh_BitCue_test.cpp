#include "vfh_BitCue.h"

#include "ebs_ScalarObj.h"
#include "ebs_testing.h"
#include "ets_FloatVec.h"
#include "vfh_lib.h"

#include <cmath>
#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::ElementsAre;
using testing::HasSubstr;

using vfh_BitCueTest = Library<vfh_initLib>;

TEST_F( vfh_BitCueTest, KeepsTheSignsOfAVector )
{
    const vfh_BitCue cue( arrOf<ets_FloatVec>( { 0.5f, -1, 0, 2, NAN } ) );
    EXPECT_EQ( cue.size(), 5 );
    EXPECT_THAT( cue.bitArr(), ElementsAre( 9 ) );
    EXPECT_THAT( raised( [] { vfh_BitCue( ebs_IntObj( 1 ) ); } ),
                 HasSubstr( "cannot convert class 'ebs_IntObj&' into 'vfh_BitCue&'" ) );
}

TEST_F( vfh_BitCueTest, ComparesTheBitsThatBothHave )
{
    // Bits are set up to a place.
    const auto cueOf = []( int32 sizeA, int32 endA )
    {
        ets_FloatVec vec;
        vec.size( sizeA );
        for( int32 i = 0; i < sizeA; ++i )
            vec[i] = i < endA ? 1 : -1;
        return vfh_BitCue( vec );
    };
    EXPECT_EQ( cueOf( 64, 40 ).sim( cueOf( 64, 24 ) ), 0.75f );
    EXPECT_EQ( cueOf( 64, 64 ).sim( cueOf( 64, 0 ) ), 0 );
    EXPECT_EQ( cueOf( 40, 40 ).sim( cueOf( 64, 64 ) ), 1 );
    EXPECT_EQ( cueOf( 64, 64 ).sim( cueOf( 40, 30 ) ), 0.75f );
    EXPECT_EQ( vfh_BitCue().sim( vfh_BitCue() ), 0 );
    EXPECT_THAT( raised( [&] { vfh_BitCue().sim( evc_Cue() ); } ), HasSubstr( "must be vfh_BitCue" ) );
}
