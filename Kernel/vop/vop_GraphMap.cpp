#include "vop_GraphMap.h"

#include "ebs_Fields.h"

void vop_InsertNodesGraphOp::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [&] { f( "node param = ", nodeParamE ); } );
}

static ets_Float3DVec weightedSum( const egp_SpatialGraph& graphA, const ebs_ObjectISet& weightsA )
{
    ets_Double3DVec sum( 0, 0, 0 );
    for( int32 i = 0; i < weightsA.size(); ++i )
    {
        const auto id = int32( weightsA.key( i ) );
        const int32 index = graphA.nodeIndex( id );
        if( index < 0 )
            ert_raiseError( "%s:\nthe graph has no node with id %i",
                            "void vop_InsertNodesGraphOp::operate( egp_SpatialGraph& graphA ) const", id );
        ets_Double3DVec position( graphA.node( index ).position );
        position *= weightsA.indexedToDouble( i );
        sum += position;
    }
    return ets_Float3DVec( sum );
}

void vop_InsertNodesGraphOp::operate( egp_SpatialGraph& graphA ) const
{
    for( int32 i = 0; i < nodeParamE.size(); ++i )
    {
        const auto id = int32( nodeParamE.key( i ) );
        const ets_Float3DVec position = weightedSum( graphA, nodeParamE[i].object<ebs_ObjectISet>() );
        const int32 index = graphA.nodeIndex( id );
        egp_SpatialNode& node = index < 0 ? graphA.addNode() : graphA.node( index );
        node.id = id;
        node.position = position;
    }
}
