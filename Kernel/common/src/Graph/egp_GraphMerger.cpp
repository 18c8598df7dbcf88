#include "egp_GraphMerger.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"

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

void egp_StdRigidFit::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.optional( "limit src to xy = ", limitSrcToXYE );
    f.optional( "limit dst to xy = ", limitDstToXYE );
}

ets_Float3DAlt egp_StdRigidFit::alt( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA ) const
{
    if( !limitSrcToXYE )
        return limitDstToXYE ? egp_rigidAlt( srcA, dstA ) : egp_alt3D( srcA, dstA, ets_RIGID );
    if( !limitDstToXYE )
        ert_raiseError( "%s:\nlimitSrcToXYE && !limitDstToXYE is not implemented",
                        "ets_Float3DAlt egp_StdRigidFit::alt( const egp_SpatialGraph& srcA, const egp_SpatialGraph& "
                        "dstA ) const" );
    ets_Float3DAlt alt( egp_alt2D( srcA, dstA, ets_RIGID ) );
    alt.mat.at[2][2] = std::sqrt( std::max( alt.mat.det(), 0.0f ) ); // the depth scales as the plane does
    return alt;
}
