#include "vop_GraphMap.h"

#include "ebs_testing.h"
#include "vop_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;
using vop_GraphMapTest = Library<vop_initLib>;

TEST_F( vop_GraphMapTest, PlacesLandmarksBetweenOthers )
{
    egp_SpatialGraph graph;
    for( const float x : { 2.0f, 10.0f } )
        graph.addNode().position = { x, 4, 0 };
    graph.node( 1 ).id = 1;
    const std::string head = "vop_InsertNodesGraphOp 1.00 { node param = ebs_ObjectISet 1.00 interpret { ";
    const auto place = [&]( const std::string& weightsA )
    { objectOf( head + weightsA + " } }" ).object<egp_GraphOperator>().operate( graph ); };
    place( "7 = ebs_ObjectISet 1.00 interpret { 0 = 0.25 1 = 0.75 }" );
    place( "1 = ebs_ObjectISet 1.00 interpret { 0 = 2 }" );
    ASSERT_EQ( graph.nodeCount(), 3 );
    EXPECT_EQ( graph.node( 1 ).position.x, 4 );
    EXPECT_EQ( graph.node( 2 ).id, 7 );
    EXPECT_EQ( graph.node( 2 ).position.x, 8 );
    EXPECT_THAT( raised( [&] { place( "7 = ebs_ObjectISet 1.00 interpret { 3 = 1 }" ); } ),
                 HasSubstr( "no node with id 3" ) );
}
