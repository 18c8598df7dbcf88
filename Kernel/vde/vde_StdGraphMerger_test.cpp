/*
 * Merges two small graphs that share node 2, first with the defaults and then with settings read
 * from text.
 */
#include "vde_StdGraphMerger.h"

#include "egp_testing.h"
#include "vde_lib.h"

#include <gmock/gmock.h>

using egp_testing::graphOf;
using testing::ElementsAre;
using vde_StdGraphMergerTest = ebs_testing::Library<vde_initLib>;

TEST_F( vde_StdGraphMergerTest, GraphsMergeByTheirBalances )
{
    egp_SpatialGraph first = graphOf( { { 1, { 0, 0, 0 } }, { 2, { 8, 0, 0 } } } );
    const egp_SpatialGraph second = graphOf( { { 3, { 5, 0, 0 } }, { 2, { 16, 4, 0 } } } );
    first.principalMat = ets_Float3DMat::diagonal( 2, 2, 2 );
    vde_StdGraphMerger merger;
    egp_SpatialGraph merged;
    merger.merge( first, second, merged );
    EXPECT_THAT( merged.nodeIdArr(), ElementsAre( 1, 2 ) );
    EXPECT_EQ( merged.node( 1 ).position.x, 12 );
    EXPECT_EQ( merged.principalMat.at[0][0], 2 );

    // Fields that the text leaves out keep their values.
    ebs_testing::read( merger, "vde_StdGraphMerger 1.00\nuse unmatched 2 = true\nnode balance = 0.75" );
    EXPECT_TRUE( merger.useUnmatched1 );
    merger.matBalance = 0.5f;
    // The first graph is input and output at once.
    merger.merge( first, second, first );
    EXPECT_THAT( first.nodeIdArr(), ElementsAre( 1, 2, 3 ) );
    // A quarter of 8 and three quarters of 16 make 14.
    EXPECT_EQ( first.node( 1 ).position.x, 14 );
    // Halfway between 2 and the 1 of a pose nobody has set.
    EXPECT_EQ( first.principalMat.at[0][0], 1.5f );
}
