/*
 * Cuts each graph down to its listed nodes and leaves the blending of the two to
 * vde_StdGraphMerger.
 */
#include "vlf_SelectiveGraphMerger.h"

#include "ebs_Fields.h"
#include "vde_StdGraphMerger.h"

void vlf_SelectiveGraphMerger::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.optional( "id arr 1 =     ", idArr1E );
    f.optional( "id arr 2 =     ", idArr2E );
    f.optional( "mat balance =  ", matBalanceE );
    f.optional( "node balance = ", nodeBalanceE );
}

void vlf_SelectiveGraphMerger::merge( const egp_SpatialGraph& graph1A, const egp_SpatialGraph& graph2A,
                                      egp_SpatialGraph& outGraphA ) const
{
    const auto selected = []( const egp_SpatialGraph& graphA, const ebs_IntArr& idsA )
    {
        egp_SpatialGraph graph;
        graph.principalMat = graphA.principalMat;
        graph.subGraph( graphA, idsA, egp_NODE_ID );
        return graph;
    };
    vde_StdGraphMerger merger;
    // Without this, nodes selected only from the second graph would be lost.
    merger.useUnmatched2 = true;
    merger.matBalance = matBalanceE;
    merger.nodeBalance = nodeBalanceE;
    // selected() makes copies, so outGraphA may be one of the inputs. An empty id list takes no
    // nodes.
    merger.merge( selected( graph1A, idArr1E ), selected( graph2A, idArr2E ), outGraphA );
}
