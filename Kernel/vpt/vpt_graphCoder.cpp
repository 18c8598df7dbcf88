#include "vpt_graphCoder.h"

#include "ebs_Number.h"
#include "vpi_offsetInt32.h"
#include "vpi_runLength.h"

// The number of nodes stands before words: the matrix, then x, y, z, id and groups of all nodes. Bytes of one rank lie
// together, so that the high ones are long runs.

static constexpr int32 matrixWords = 9;
static constexpr int32 nodeWords = 5;
static constexpr float matrixScale = 65536;
static constexpr float positionScale = 256;

static int64 wordCount( int64 nodeCountA )
{
    return matrixWords + nodeWords * nodeCountA;
}

ebs_ByteArr vpt_graphEncode( const egp_SpatialGraph& graphA )
{
    if( graphA.edgeCount() )
        ert_raiseError( "%s:\ngraph has edges; encoding of edges not implementd",
                        "ebs_ByteArr vpt_graphEncode( const egp_SpatialGraph& graphA )" );
    const int32 nodes = graphA.nodeCount(), words = int32( wordCount( nodes ) );
    ebs_ByteArr bytes;
    bytes.size( 4 * ( words + 1 ) );
    vpi_putOffsetInt32( nodes, bytes.data(), 1 );
    const auto put = [words, out = bytes.data() + 4]( int32 wordA, int32 valueA )
    { vpi_putOffsetInt32( valueA, out + wordA, words ); };

    for( int32 i = 0; i < matrixWords; ++i )
        put( i, ebs_round( graphA.principalMat.at[i / 3][i % 3] * matrixScale ) );
    for( int32 i = 0; i < nodes; ++i )
    {
        const egp_SpatialNode& node = graphA.node( i );
        const ets_Float3DVec& position = node.position;
        int32 word = matrixWords + i;
        for( const float coordinate : { position.x, position.y, position.z } )
        {
            put( word, ebs_toInt32( coordinate * positionScale ) );
            word += nodes;
        }
        put( word, node.id );
        put( word + nodes, int32( node.groupBits & 0x7FFFFFFF ) );
    }
    return vpi_rlEncode( bytes );
}

egp_SpatialGraph vpt_graphDecode( const ebs_ByteArr& bytesA )
{
    const ebs_ByteArr bytes = vpi_rlDecode( bytesA );
    const int32 nodes = bytes.size() < 4 ? -1 : vpi_getOffsetInt32( bytes.data(), 1 );
    if( nodes < 0 || bytes.size() != 4 * ( wordCount( nodes ) + 1 ) )
        ert_raiseError( "%s:\nsize mismatch", "egp_SpatialGraph vpt_graphDecode( const ebs_ByteArr& bytesA )" );
    const auto word = [words = int32( wordCount( nodes ) ), in = bytes.data() + 4]( int32 wordA )
    { return vpi_getOffsetInt32( in + wordA, words ); };

    egp_SpatialGraph graph;
    for( int32 i = 0; i < matrixWords; ++i )
        graph.principalMat.at[i / 3][i % 3] = float( word( i ) ) / matrixScale;
    graph.init( nodes );
    for( int32 i = 0; i < nodes; ++i )
    {
        const auto value = [&]( int32 kindA ) { return word( matrixWords + kindA * nodes + i ); };
        const auto coordinate = [&]( int32 kindA ) { return float( value( kindA ) ) / positionScale; };
        egp_SpatialNode& node = graph.node( i );
        node.position = { coordinate( 0 ), coordinate( 1 ), coordinate( 2 ) };
        node.id = value( 3 );
        node.groupBits = uint32( value( 4 ) ) | 0x80000000;
    }
    return graph;
}
