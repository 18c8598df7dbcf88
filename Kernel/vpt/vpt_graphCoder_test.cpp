#include "vpt_graphCoder.h"

#include "egp_testing.h"
#include "vpi_runLength.h"
#include "vpt_lib.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::HasSubstr;

using vpt_graphCoder = ebs_testing::Library<vpt_initLib>;

TEST_F( vpt_graphCoder, KeepsLandmarks )
{
    egp_SpatialGraph graph;
    for( int32 i = 0; i < 68; ++i )
    {
        egp_SpatialNode& node = graph.addNode();
        node.id = i ? 8000 + i : -1;
        node.position = { 1.3f * float( i ), -0.7f * float( i ), 1000.5f };
        node.groupBits = i % 2 ? 0x80000005 : 3;
    }
    graph.principalMat = { 0.5f, -1.25f, 3, 1 / 3.0f, 0, 0, 0, 0, 100 };
    const ebs_ByteArr bytes = vpt_graphEncode( graph );
    EXPECT_EQ( vpi_rlDecode( bytes ).size(), 1400 );
    EXPECT_LT( bytes.size(), 1000 );

    const egp_SpatialGraph back = vpt_graphDecode( bytes );
    ASSERT_EQ( back.nodeCount(), 68 );
    for( int32 i = 0; i < 68; ++i )
    {
        EXPECT_EQ( back.node( i ).id, graph.node( i ).id );
        EXPECT_EQ( back.node( i ).groupBits, graph.node( i ).groupBits | 0x80000000 );
        ets_testing::expectNear( back.node( i ).position, graph.node( i ).position, 0.006 );
    }
    for( int32 i = 0; i < 9; ++i )
        EXPECT_NEAR( back.principalMat.at[i / 3][i % 3], graph.principalMat.at[i / 3][i % 3], 1e-5 );
}

TEST_F( vpt_graphCoder, RefusesEdgesAndDamagedData )
{
    egp_SpatialGraph graph = egp_testing::graphAt( { {}, { 1, 2, 3 } } );
    graph.addEdge( 0, 1 );
    EXPECT_THAT( raised( [&] { vpt_graphEncode( graph ); } ), HasSubstr( "graph has edges" ) );

    ebs_ByteArr bytes = vpi_rlDecode( vpt_graphEncode( egp_SpatialGraph() ) );
    EXPECT_EQ( bytes.size(), 40 );
    EXPECT_EQ( vpt_graphDecode( vpi_rlEncode( bytes ) ).nodeCount(), 0 );
    // -1 nodes take 20 bytes, and 858993459 of them as many as one does when counted in 32 bits.
    for( const auto& [count, size] : { std::pair( -1, 20 ), { 1, 40 }, { 858993459, 36 }, { 0, 3 } } )
    {
        bytes.size( 4 );
        const uint32 offset = uint32( count ) + 0x80808080;
        std::copy_n( reinterpret_cast<const uint8*>( &offset ), 4, bytes.data() );
        bytes.size( size, true );
        EXPECT_THAT( raised( [&] { vpt_graphDecode( vpi_rlEncode( bytes ) ); } ), HasSubstr( "size mismatch" ) );
    }
}
