#pragma once

#include "ebs_Object.h"

class egp_SpatialGraph;
class eim_Image;
class ets_FloatVec;

// Tells how a face is lit.
class vde_LightEstimator : public ebs_Object
{
    K_OBJECT( vde_LightEstimator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_LightEstimator>( &objectA ); }
    virtual ets_FloatVec estimate( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const = 0;
};
