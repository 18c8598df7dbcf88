#pragma once

#include "ebs_ObjectRef.h"
#include "egp_SpatialGraph.h"

// Tells the surface of a head from its landmarks, as a graph of many nodes. Both graphs may be one.
class vde_SurfaceEstimator : public ebs_Object
{
    K_OBJECT( vde_SurfaceEstimator )
    egp_SpatialGraph process( const egp_SpatialGraph& graphA ) const;
    egp_SpatialGraph process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const;
    virtual void process( const egp_SpatialGraph& graphA, egp_SpatialGraph& surfaceA ) const;
    virtual void process( const eim_Image& imageA, const egp_SpatialGraph& graphA, egp_SpatialGraph& surfaceA ) const;
};

// The surface of a model, turned as the head is.
class vde_StdSurfaceEstimator : public vde_SurfaceEstimator
{
    K_OBJECT( vde_StdSurfaceEstimator, vde_SurfaceEstimator )
    void fields( ebs_Fields& f ) override;
    using vde_SurfaceEstimator::process;
    void process( const egp_SpatialGraph& graphA, egp_SpatialGraph& surfaceA ) const override;

private:
    ebs_ObjectRef graphE;
};
