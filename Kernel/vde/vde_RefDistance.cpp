#include "vde_RefDistance.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"

void vde_RefDistance::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "id1 =  ", id1 );
    f( "id2 =  ", id2 );
    f( "value = ", value );
}

// From the one node to the other; false when either is missing.
static bool offset( const egp_SpatialGraph& graphA, int32 id1A, int32 id2A, ets_Float3DVec& offsetA )
{
    const egp_SpatialNode *first = nullptr, *second = nullptr;
    for( int32 i = 0; i < graphA.nodeCount() && !( first && second ); ++i )
    {
        const egp_SpatialNode& node = graphA.node( i );
        if( node.id == id1A )
            first = &node;
        else if( node.id == id2A )
            second = &node;
    }
    if( !first || !second )
        return false;
    offsetA = ets_float3DVecDiff( second->position, first->position );
    return true;
}

float vde_nodeDistance( const egp_SpatialGraph& graphA, int32 id1A, int32 id2A )
{
    ets_Float3DVec between;
    return offset( graphA, id1A, id2A, between ) ? float( ets_xy( between ).norm() ) : -1;
}

float vde_RefDistance::distance( const egp_SpatialGraph& graphA ) const
{
    ets_Float3DVec between;
    return offset( graphA, id1, id2, between ) ? float( between.norm() ) : -1;
}

vde_ScaleRange vde_scaleRange( const egp_SpatialGraph* graphA, int32 id1A, int32 id2A, float minDistA, float maxDistA,
                               const ebs_ClassId& detectorA, float leastA, const char* functionA )
{
    const float distance = graphA ? vde_nodeDistance( *graphA, id1A, id2A ) : -1;
    if( !( distance > 0 ) )
        ert_raiseError( "void %s::%s:\nCould not determine reference distance in reference graph", detectorA.name(),
                        functionA );
    const float max = maxDistA / distance;
    return { std::max( leastA, std::min( max, minDistA / distance ) ), max };
}
