#pragma once

#include "ebs_ObjectRef.h"

class egp_SpatialGraph;
class eim_Image;

// Tells the surface of a head, as a dense graph in space, from its landmarks. A class overrides the form with the image
// only if it looks at that.
class vde_SurfaceEstimator : public ebs_Object
{
    K_OBJECT( vde_SurfaceEstimator )
    egp_SpatialGraph process( const egp_SpatialGraph& graphA ) const;
    egp_SpatialGraph process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const;
    virtual void process( const egp_SpatialGraph& graphA, egp_SpatialGraph& surfaceA ) const;
    virtual void process( const eim_Image& imageA, const egp_SpatialGraph& graphA, egp_SpatialGraph& surfaceA ) const;
};

// One surface for all heads, turned as the head is.
class vde_StdSurfaceEstimator : public vde_SurfaceEstimator
{
    K_OBJECT( vde_StdSurfaceEstimator, vde_SurfaceEstimator )
    void fields( ebs_Fields& f ) override;
    using vde_SurfaceEstimator::process;
    void process( const egp_SpatialGraph& graphA, egp_SpatialGraph& surfaceA ) const override;

    ebs_ObjectRef graph; // an egp_SpatialGraph: the surface of a head that looks ahead
};
