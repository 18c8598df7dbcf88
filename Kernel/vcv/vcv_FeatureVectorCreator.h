#pragma once

#include "ebs_Object.h"

class egp_SpatialGraph;
class eim_Image;
class ets_FloatVec;

// Describes a face in an image by a vector.
class vcv_FeatureVectorCreator : public ebs_Object
{
    K_OBJECT( vcv_FeatureVectorCreator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcv_FeatureVectorCreator>( &objectA ); }
    virtual float process( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                           ets_FloatVec& outVecA ) const = 0; // returns the quality of the vector
};
