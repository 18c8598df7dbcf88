#pragma once

#include "egp_SpatialGraph.h"

// The rotation, scaling and shift that carry one graph onto another.
class egp_RigidFit : public ebs_Object
{
    K_OBJECT( egp_RigidFit )
    virtual ets_Float3DAlt alt( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA ) const = 0;
};

class egp_StdRigidFit : public egp_RigidFit
{
    K_OBJECT( egp_StdRigidFit, egp_RigidFit )
    void fields( ebs_Fields& f ) override;
    ets_Float3DAlt alt( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA ) const override;

private:
    bool limitSrcToXYE = false;
    bool limitDstToXYE = false;
};
