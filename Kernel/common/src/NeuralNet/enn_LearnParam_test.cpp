#include "enn_LearnParam.h"

#include "ebs_testing.h"
#include "enn_lib.h"

using namespace ebs_testing;
using enn_LearnParamTest = Library<enn_initLib>;

TEST_F( enn_LearnParamTest, ReadsOldTrainParam )
{
    enn_TrainParam param;
    read( param, "enn_TrainParam enn_TrainParam version = 1.00 no improve epochs = 50 max epochs = 100 min error = 0" );
    EXPECT_TRUE( param == enn_TrainParam() );
    param.shuffle = false;
    EXPECT_FALSE( param == enn_TrainParam() );
}
