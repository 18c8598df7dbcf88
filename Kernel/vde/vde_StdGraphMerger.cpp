/*
 * Blends two graphs by the ids of their nodes. Nodes of the first graph come first, in their
 * order, and those that only the second has may follow. The pose is blended entry by entry, with a
 * balance of its own.
 */
#include "vde_StdGraphMerger.h"

#include "ebs_Fields.h"

void vde_StdGraphMerger::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.optional( "use unmatched 1 = ", useUnmatched1 );
    f.optional( "use unmatched 2 = ", useUnmatched2 );
    f.optional( "mat balance =     ", matBalance );
    f.optional( "node balance =    ", nodeBalance );
}

void vde_StdGraphMerger::merge( const egp_SpatialGraph& graph1A, const egp_SpatialGraph& graph2A,
                                egp_SpatialGraph& outGraphA ) const
{
    // The result grows apart from the arguments, so that the output may be one of the two inputs.
    egp_SpatialGraph merged;
    merged.principalMat = ets_float3DMatSum( ets_float3DMatScale( graph1A.principalMat, 1 - matBalance ),
                                             ets_float3DMatScale( graph2A.principalMat, matBalance ) );
    const auto add = [&merged]( int32 idA, const ets_Float3DVec& positionA )
    {
        egp_SpatialNode& node = merged.addNode();
        node.id = idA;
        node.position = positionA;
    };
    for( int32 i = 0; i < graph1A.nodeCount(); ++i )
    {
        const egp_SpatialNode& node = graph1A.node( i );
        const int32 match = graph2A.nodeIndex( node.id );
        ets_Float3DVec position = node.position;
        // With a balance of 0.5, 8 and 16 become 12. The second position is copied before it is
        // scaled.
        if( match >= 0 )
            ( position *= 1 - nodeBalance ) += ets_Float3DVec( graph2A.node( match ).position ) *= nodeBalance;
        if( match >= 0 || useUnmatched1 )
            add( node.id, position );
    }
    // Nodes with a partner are already in the result, and would otherwise appear twice.
    for( int32 i = 0; i < graph2A.nodeCount() && useUnmatched2; ++i )
        if( graph1A.nodeIndex( graph2A.node( i ).id ) < 0 )
            add( graph2A.node( i ).id, graph2A.node( i ).position );
    outGraphA = merged;
}
