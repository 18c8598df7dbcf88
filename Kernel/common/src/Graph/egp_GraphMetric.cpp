#include "egp_GraphMetric.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"

void egp_StdGraphMetric::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

float egp_StdGraphMetric::sim( const egp_Graph& graph1A, const egp_Graph& graph2A ) const
{
    const auto* const graph1 = ebs_as<egp_SpatialGraph>( &graph1A );
    const auto* const graph2 = ebs_as<egp_SpatialGraph>( &graph2A );
    if( !graph1 || !graph2 )
        ert_raiseError( "%s:\nboth graphs must be egp_SpatialGraph",
                        "float egp_StdGraphMetric::sim( const egp_Graph& graph1A, const egp_Graph& graph2A ) const" );
    return egp_matchRatio( *graph1, *graph2 );
}
