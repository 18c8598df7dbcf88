/*
 * Checks the verdicts of small trees that are read from text and applied to one striped patch. The
 * features add known amounts whatever the patch shows, so that thresholds and structure alone
 * decide the results.
 */
#include "vlf_Tree.h"

#include "vlf_lib.h"
#include "vlf_testing.h"

using ebs_testing::read;
using vlf_testing::cascade;

using vlf_TreeTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_TreeTest, BranchesAtItsThreshold )
{
    // Each branch evaluates a cascade that adds 3, so the sum is 3 at the first branch and 6 at a
    // second one below it.
    const auto branch = []( const std::string& thresholdA, const std::string& posA, const std::string& negA )
    {
        return "vlf_Branch 1.00 eval = ebs_ObjectRef to " + cascade( 1, 3 ) + " thr = " + thresholdA +
               " pos = ebs_ObjectRef to " + posA + " neg = ebs_ObjectRef to " + negA;
    };
    const auto treeOf = []( const std::string& rootA )
    {
        return "vlf_Tree 1.00 root = ebs_ObjectRef to " + rootA +
               " specs = vlf_Specs 1.00 tilt = 0 pan = 0 roll = 0 tilt dev = 0 pan dev = 0 roll dev = 0 trans dev = 0 "
               "scale dev = 0";
    };
    const vlf_testing::Stripes stripes;
    vlf_Tree tree;
    EXPECT_EQ( tree.evaluate( stripes.patch ), 0 ) << "an empty tree accepts";
    read( tree, treeOf( branch( "3", "NULL", "NULL" ) ) );
    EXPECT_EQ( tree.evaluate( stripes.patch ), 0 ) << "the threshold itself is on the positive side";
    read( tree, treeOf( branch( "3.5", "NULL", "NULL" ) ) );
    EXPECT_EQ( tree.evaluate( stripes.patch ), -1 );
    // The root finds 3 < 3.5 and goes to the negative side. There 3 + 3 = 6 is not below 6, so the
    // -1 of the root gives way to 0.
    read( tree, treeOf( branch( "3.5", "NULL", branch( "6", "NULL", "NULL" ) ) ) );
    EXPECT_EQ( tree.evaluate( stripes.patch ), 0 ) << "activities add up along the way";
    EXPECT_EQ( tree.activity( stripes.patch ), 6 );

    const std::string empty = "vlf_Sequence 1.00 arr = ebs_ObjectArr size = 0 active size = 0";
    // The second member would add 3, so an activity of 0 shows that it was not reached.
    read( tree, treeOf( "vlf_Sequence 1.00 arr = ebs_ObjectArr size = 2 ebs_ObjectRef to " + empty +
                        " ebs_ObjectRef to " + cascade( 1, 3 ) + " active size = 2" ) );
    EXPECT_EQ( tree.evaluate( stripes.patch ), -1 );
    EXPECT_EQ( tree.activity( stripes.patch ), 0 ) << "what is rejected by an empty sequence goes no further";
}
