#include "egp_GraphMerger.h"

void egp_SpatialMap::map( const egp_SpatialGraph&, egp_SpatialGraph& ) const
{
    ert_raiseError( "%s:\nFunction is not implemented in %s",
                    "void egp_SpatialMap::map( const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const",
                    classId().name() );
}
void egp_SpatialMap::map( const egp_Graph& inGraphA, egp_SpatialGraph& outGraphA ) const
{
    const auto* const graph = ebs_as<egp_SpatialGraph>( &inGraphA );
    if( !graph )
        ert_raiseError( "%s:\nMapping %s -> %s not implemented in %s",
                        "void egp_SpatialMap::map( const egp_Graph& inGraphA, egp_SpatialGraph& outGraphA ) const",
                        inGraphA.classId().name(), outGraphA.classId().name(), classId().name() );
    map( *graph, outGraphA );
}
