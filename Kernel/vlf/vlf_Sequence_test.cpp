#include "vlf_Sequence.h"

#include "vlf_configure.h"
#include "vlf_lib.h"
#include "vlf_testing.h"

using ebs_testing::raised;
using vlf_testing::cascade;

using vlf_SequenceTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_SequenceTest, SharesOutActiveStages )
{
    vlf_Sequence sequence;
    ebs_testing::read( sequence, "vlf_Sequence 1.00 arr = ebs_ObjectArr size = 2 ebs_ObjectRef to " + cascade( 10, 1 ) +
                                     " ebs_ObjectRef to " + cascade( 5, 2 ) + " active size = 2" );
    const vlf_testing::Stripes stripes;
    EXPECT_EQ( sequence.stages(), 15 );
    EXPECT_EQ( sequence.activity( stripes.patch ), 20 );
    sequence.activeStages( 12 );
    EXPECT_EQ( sequence.activeStages(), 12 );
    EXPECT_EQ( sequence.activity( stripes.patch ), 14 );
    sequence.activeStages( 10 );
    EXPECT_EQ( sequence.activeStages(), 10 );
    vlf_Opinion opinion;
    EXPECT_EQ( sequence.evaluate( stripes.patch, opinion ), 0 );
    EXPECT_EQ( opinion.stage, 10u );
    vlf_configure( sequence, "clip stages = 2;" );
    EXPECT_EQ( sequence.activeStages(), 13 );
    vlf_configure( sequence, "active stages = all; mirror hor; specs pan = 30; specs roll = -20;" );
    EXPECT_EQ( sequence.activeStages(), 15 );
    EXPECT_EQ( sequence.specs().pan, 30 );
    EXPECT_EQ( sequence.specs().roll, -20 );
    vlf_configure( sequence, "roll 90;" );
    EXPECT_EQ( sequence.specs().roll, 70 );
    EXPECT_NE( raised( [&] { vlf_configure( sequence, "mirror hor" ); } ).find( "must terminate with ';'" ),
               std::string::npos );
    EXPECT_NE( raised( [&] { vlf_configure( sequence, "turn;" ); } ).find( "Could not parse" ), std::string::npos );
    EXPECT_NE( raised( [&] { sequence.activeStages( 0 ); } ).find( "stagesA <= 0" ), std::string::npos );
    EXPECT_EQ( vlf_Sequence().evaluate( stripes.patch ), -1 );
    EXPECT_EQ( vlf_Sequence().evaluate( stripes.patch, opinion ), 0 ) << "as a member it changes nothing";
}
