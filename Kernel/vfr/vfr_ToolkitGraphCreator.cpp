#include "vfr_ToolkitGraphCreator.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"

void vfr_ToolkitGraphCreator::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 102, ebs_NAMED );
    f( "id arr = ", idsE );
    f( "group bf mask = ", groupMaskE );
    if( version > 100 )
        f( "max nodes = ", maxNodesE );
    if( version > 101 )
        f( "out graph ref = ", outGraphE );
}

// The nodes with the ids come first, the others take the places that these had.
ebs_IntArr vfr_ToolkitGraphCreator::orderOf( const egp_SpatialGraph& graphA ) const
{
    ebs_IntArr order;
    order.size( graphA.nodeCount() );
    order.fillIndex();
    for( int32 i = 0; i < idsE.size(); ++i )
    {
        int32 index = 0;
        const auto isWanted = [&]( const egp_SpatialNode& nodeA )
        { return nodeA.id == idsE[i] && ( nodeA.groupBits & groupMaskE ) == groupMaskE; };
        while( index < order.size() && !isWanted( graphA.node( index ) ) )
            ++index;
        if( index == order.size() )
            ert_raiseError( "void vfr_ToolkitGraphCreator::inProcess() const: id '%i' not found in graph", idsE[i] );
        if( i < order.size() )
            std::swap( order[i], order[order.index( index )] );
    }
    return order;
}

void vfr_ToolkitGraphCreator::inProcess() const
{
    if( !dcr().contains( epi_MAIN_SPATIAL_GRAPH ) )
        ert_raiseError( "void vfr_ToolkitGraphCreator::inProcess() const: epi_MAIN_SPATIAL_GRAPH missing" );
    const auto& graph = dcr().record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    dcr().create<ets_FloatRect>( epi_TOOLKIT_BOUNDING_BOX ) = graph.boundingBox();
    auto& result = dcr().set<egp_SpatialGraph>( epi_TOOLKIT_GRAPH );
    if( outGraphE )
    {
        result = outGraphE.object<egp_SpatialGraph>();
        result.map( egp_rbfMap2D( result, graph, ets_RIGID_MIRROR, ege_RBF_LINEAR ) );
        return;
    }
    result.free(); // the pose stays
    const ebs_IntArr order = orderOf( graph );
    const int32 count = std::clamp( maxNodesE, 0, order.size() );
    for( int32 i = 0; i < count; ++i )
        result.addNode() = graph.node( order[i] );
    if( count < idsE.size() )
        ert_raiseError( "void vfr_ToolkitGraphCreator::inProcess() const: extracted %i of %i requested nodes", count,
                        idsE.size() );
}
