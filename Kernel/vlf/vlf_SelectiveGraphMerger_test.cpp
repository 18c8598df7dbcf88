/*
 * Merges two graphs of three nodes, with node 1 picked from both, and lets the result replace an
 * input.
 */
#include "vlf_SelectiveGraphMerger.h"

#include "egp_testing.h"
#include "vlf_lib.h"

using vlf_SelectiveGraphMergerTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_SelectiveGraphMergerTest, MergesSelectedNodes )
{
    vlf_SelectiveGraphMerger merger;
    ebs_testing::read( merger, "vlf_SelectiveGraphMerger 1.00 id arr 1 = ebs_IntArr size = 2 ( 0, 1 ) "
                               "id arr 2 = ebs_IntArr size = 2 ( 1, 2 ) node balance = 0.25" );
    egp_SpatialGraph graph = egp_testing::graphAt( { { 0, 0, 0 }, { 8, 0, 0 }, { 1, 1, 1 } } );
    const egp_SpatialGraph other = egp_testing::graphAt( { { 9, 9, 9 }, { 0, 4, 8 }, { 5, 6, 7 } } );
    merger.merge( graph, other, graph );
    ASSERT_EQ( graph.nodeCount(), 3 );
    EXPECT_EQ( graph.node( 0 ).position, ets_Float3DVec( 0, 0, 0 ) );
    // A quarter of the way from ( 8, 0, 0 ) to ( 0, 4, 8 ): 8 - 2, 0 + 1 and 0 + 2.
    EXPECT_EQ( graph.node( 1 ).position, ets_Float3DVec( 6, 1, 2 ) );
    EXPECT_EQ( graph.node( 2 ).position, ets_Float3DVec( 5, 6, 7 ) );
    EXPECT_EQ( graph.principalMat, ets_Float3DMat::identity() );
    // The id lists are empty by default, so nothing is selected.
    vlf_SelectiveGraphMerger().merge( graph, other, graph );
    EXPECT_EQ( graph.nodeCount(), 0 );
}
