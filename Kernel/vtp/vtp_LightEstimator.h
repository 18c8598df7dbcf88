#pragma once

#include "ebs_ObjectRef.h"
#include "vde_LightEstimator.h"
#include "vde_RefDistance.h"

// Tells the light on a face as vtp_Model::light() does, by a mesh that is laid upon its landmarks.
class vtp_LightEstimator : public vde_LightEstimator
{
    K_OBJECT( vtp_LightEstimator, vde_LightEstimator )
    void fields( ebs_Fields& f ) override;
    ets_FloatVec estimate( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const override;

    ebs_ObjectRef mesh; // a vtp_Mesh
    bool isRelative = false;
    vde_RefDistance refDistance; // the size at which the face is looked at
};
