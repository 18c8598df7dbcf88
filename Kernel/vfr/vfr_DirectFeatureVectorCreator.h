#pragma once

#include "vfr_FeatureVectorCreator.h"

// The grey values of a small picture of the face, less their mean.
class vfr_DirectFeatureVectorCreator : public vfr_FeatureVectorCreator
{
    K_OBJECT( vfr_DirectFeatureVectorCreator, vfr_FeatureVectorCreator )
    void fields( ebs_Fields& f ) override;
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const override;

private:
    ebs_ObjectRef refGraphE; // an egp_SpatialGraph with the eyes as nodes 0 and 1
    float eyeDistanceE = 100;
    int32 imageWidthE = 128;
    bool normalizeLandmarksE = false;      // each one comes to its place
    bool separateSymmetricHalvesE = false; // the left half, then the right one as in a mirror
    ebs_ObjectRef vectorMapE;              // an ets_VectorMap
    bool normalizeVectorE = true;
};
