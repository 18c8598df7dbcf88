#include "vde_RefDistance.h"

#include "egp_testing.h"
#include "vde_lib.h"

using vde_RefDistanceTest = ebs_testing::Library<vde_initLib>;

TEST_F( vde_RefDistanceTest, LandmarksTellDistances )
{
    const egp_SpatialGraph graph = egp_testing::graphOf( { { 1, { 0, 0, 0 } }, { 2, { 3, 4, 12 } } } );
    EXPECT_EQ( vde_nodeDistance( graph, 1, 2 ), 5 );
    EXPECT_EQ( vde_nodeDistance( graph, 1, 3 ), -1 );
    EXPECT_EQ( vde_nodeDistance( graph, 1, 1 ), -1 );
    EXPECT_EQ( vde_RefDistance( 2, 1, 0 ).distance( graph ), 13 );
}
