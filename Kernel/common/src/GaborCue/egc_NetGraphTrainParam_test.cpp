/*
 * Checks that a change in a single nested field makes parameters unequal.
 */
#include "egc_NetGraphTrainParam.h"

#include "ebs_testing.h"
#include "egc_lib.h"

using namespace ebs_testing;
using egc_NetGraphTrainParamTest = Library<egc_initLib>;

TEST_F( egc_NetGraphTrainParamTest, TrainingParametersAreEqualInAllFields )
{
    egc_NetGraphTrainParam param1, param2;
    EXPECT_EQ( param1, param2 );
    // Floats just above 1 are about 1.2e-7 apart, so this changes only the last bits.
    param2.trainDataParam.scaleFactor += 2e-7f;
    EXPECT_NE( param1, param2 );
    param2 = param1;
    param2.learnParam.decayFactor = 1;
    EXPECT_NE( param1, param2 );
}
