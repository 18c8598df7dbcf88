/*
 * Tries the pairing on one full pair, a name without a side and a left name whose right one is
 * absent.
 */
#include "vlf_Mirror.h"

#include "ebs_testing.h"
#include "vlf_lib.h"

using vlf_MirrorTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_MirrorTest, PairsLeftAndRight )
{
    ebs_IntAssoc names;
    ebs_testing::read( names,
                       "ebs_IntAssoc 1 = \"LeftEye\" 2 = \"RightEye\" 3 = \"Nose\" 4 = \"LeftEar\" end_of_list" );
    EXPECT_EQ( vlf_mirrorId( names, 1 ), 2 );
    EXPECT_EQ( vlf_mirrorId( names, 2 ), 1 );
    EXPECT_EQ( vlf_mirrorId( names, 3 ), 3 );
    EXPECT_EQ( vlf_mirrorId( names, 4 ), 4 );
    // Full pairs alone get in, left before right, so 3 and 4 are left out.
    const ebs_IntArr pairs = vlf_leftRightIdMap( names );
    EXPECT_EQ( std::vector<int32>( pairs.begin(), pairs.end() ), ( std::vector<int32>{ 1, 2 } ) );
}
