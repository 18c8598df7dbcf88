#include "ebs_Fields.h"
#include "egp_lib.h"
#include "egp_testing.h"

using ebs_testing::arrOf;
using ebs_testing::raised;
using ebs_testing::read;
using egp_testing::face;
using egp_testing::graphOf;

using egp_RawGraphTest = ebs_testing::Library<egp_init>;

TEST_F( egp_RawGraphTest, KeepsEdgesAtTheirNodes )
{
    egp_RawGraph graph;
    graph.init( 6 );
    EXPECT_EQ( graph.addEdge( 5, 2 ), 0 );
    EXPECT_EQ( graph.addEdge( 2, 5 ), 0 );
    EXPECT_EQ( graph.addEdge( 0, 1 ), 1 );
    graph.insertNode( 2 );
    EXPECT_EQ( graph.edge( 0 ).index1, 6 );
    EXPECT_EQ( graph.edge( 0 ).index2, 3 );
    EXPECT_EQ( graph.edge( 1 ).index2, 1 );
    egp_RawGraph copy = graph;
    copy.node( 6 ).id = 9;
    EXPECT_EQ( copy.edge( 0 ).node1->id, 9 );
    EXPECT_EQ( copy.edgePtrArr()[1]->node2, copy.nodePtrArr()[1] );
    EXPECT_EQ( graph.edge( 0 ).node1->id, 0 );
    EXPECT_NE( raised( [&] { graph.addEdge( 0, 7 ); } ).find( "there is no node '7' among '7'" ), std::string::npos );
    const char* const stray = "egp_RawGraph 1.00 raw tag = \nnumber of nodes = 0\nnumber of edges = 1\n"
                              "edge index 0: connection 0, 0";
    EXPECT_NE( raised( [&] { read( graph, stray ); } ).find( "joins nodes of its graph" ), std::string::npos );
}

TEST_F( egp_RawGraphTest, TakesPartsOfGraphs )
{
    egp_SpatialGraph whole =
        graphOf( { { 10, {} }, { 11, { 1, 0, 0 } }, { 12, {} }, { 13, {} }, { 14, { 4, 0, 0 } } } );
    whole.addEdge( 2, 4 );
    whole.addEdge( 0, 4 );
    egp_SpatialGraph part = whole;
    ebs_IntArr indices;
    part.subGraph( part, arrOf<ebs_IntArr>( { 4, 1, 4, 2 } ), egp_NODE_INDEX, &indices );
    EXPECT_TRUE( indices.isEqual( arrOf<ebs_IntArr>( { 1, 2, 4 } ) ) );
    EXPECT_TRUE( part.nodeIdArr().isEqual( arrOf<ebs_IntArr>( { 11, 12, 14 } ) ) );
    EXPECT_EQ( part.node( 2 ).position.x, 4 );
    ASSERT_EQ( part.edgeCount(), 1 );
    EXPECT_TRUE( part.edge( 0 ).joins( 2, 1 ) );
    EXPECT_EQ( part.edge( 0 ).node2, part.nodePtrArr()[2] );
    part.subGraph( whole, arrOf<ebs_IntArr>( { 14, 99 } ), egp_NODE_ID );
    EXPECT_TRUE( part.nodeIdArr().isEqual( arrOf<ebs_IntArr>( { 14 } ) ) );
}

TEST_F( egp_RawGraphTest, StoresPointersThatMayBeEmpty )
{
    for( const esm_IOType ioType : { esm_IO_ASCII, esm_IO_BINARY } )
    {
        egp_GraphPtr graph, none;
        graph.adopt( new egp_SpatialGraph( face() ) );
        esm_OutMemStream out( ioType );
        ebs_Fields writing( out );
        writing.value( graph );
        writing.value( none );
        esm_InMemStream in( out.data(), out.length(), ioType );
        ebs_Fields reading( in );
        reading.value( none );
        EXPECT_TRUE( none && *none == *graph );
        reading.value( none );
        EXPECT_FALSE( none );
    }
}
