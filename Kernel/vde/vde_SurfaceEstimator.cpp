/*
 * Leads the different ways to ask for a surface to one virtual method. The forms that return a
 * graph call those that fill one, and the form with an image falls back to the one without. The
 * standard estimator then turns its stored graph by the pose of the head.
 */
#include "vde_SurfaceEstimator.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"

egp_SpatialGraph vde_SurfaceEstimator::process( const egp_SpatialGraph& graphA ) const
{
    egp_SpatialGraph surface;
    process( graphA, surface );
    return surface;
}
egp_SpatialGraph vde_SurfaceEstimator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const
{
    egp_SpatialGraph surface;
    process( imageA, graphA, surface );
    return surface;
}
// Raises an error at run time, so a class that needs the image can leave this form out.
void vde_SurfaceEstimator::process( const egp_SpatialGraph&, egp_SpatialGraph& ) const
{
    ert_raiseError( "%s:\nFunction is not implemented in %s",
                    "void vde_SurfaceEstimator::process( const egp_SpatialGraph& graphA, egp_SpatialGraph& surfaceA ) "
                    "const",
                    classId().name() );
}
void vde_SurfaceEstimator::process( const eim_Image&, const egp_SpatialGraph& graphA, egp_SpatialGraph& surfaceA ) const
{
    process( graphA, surfaceA );
}

void vde_StdSurfaceEstimator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [&] { f( "graph = ", graph ); } );
}

void vde_StdSurfaceEstimator::process( const egp_SpatialGraph& graphA, egp_SpatialGraph& surfaceA ) const
{
    if( !graph )
        ert_raiseError( "%s:\ngraphE not defined", "void vde_StdSurfaceEstimator::process( const egp_SpatialGraph& "
                                                   "graphA, egp_SpatialGraph& surfaceA ) const" );
    // A copy, so the pose survives even if both arguments are the same graph.
    const ets_Float3DMat pose = graphA.principalMat;
    surfaceA.rotate( pose, {}, graph.object<egp_SpatialGraph>() );
    surfaceA.principalMat = pose;
}
