#include "egp_ObjGraph.h"

#include "ebs_ScalarObj.h"
#include "egp_lib.h"
#include "egp_testing.h"

using egp_testing::face;
using egp_testing::graphOf;

using egp_ObjGraphTest = ebs_testing::Library<egp_init>;

TEST_F( egp_ObjGraphTest, GivesNodesTheirOwnObjects )
{
    egp_ObjGraph graph;
    graph.genericObjectRef = ebs_IntObj( 5 );
    graph.addNode();
    graph.addNode();
    EXPECT_EQ( graph.node( 1 ).object.object<ebs_IntObj>().value(), 5 );
    EXPECT_NE( graph.node( 0 ).object.get(), graph.node( 1 ).object.get() );

    const egp_SpatialGraph moved = graphOf( { { 8, { 1, 2, 3 } }, { 9, {} } } );
    graph = static_cast<const ebs_Object&>( moved );
    EXPECT_EQ( graph.node( 0 ).position.z, 3 );
    EXPECT_TRUE( graph.node( 0 ).object );
    graph = static_cast<const ebs_Object&>( face() );
    EXPECT_FALSE( graph.node( 0 ).object );
}
