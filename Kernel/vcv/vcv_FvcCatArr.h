#pragma once

#include "ebs_ObjectArr.h"
#include "vcv_FeatureVectorCreator.h"

// Joins the vectors of several creators, and may map the result.
class vcv_FvcCatArr : public vcv_FeatureVectorCreator
{
    K_OBJECT( vcv_FvcCatArr, vcv_FeatureVectorCreator )
    void fields( ebs_Fields& f ) override;
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                   ets_FloatVec& outVecA ) const override; // returns their mean quality
    void checkConsistency() const;                         // fails unless all parts are of the right kind

private:
    ebs_ObjectArr arrE;
    ebs_ObjectRef vecMapE; // an ets_VectorMap
};
