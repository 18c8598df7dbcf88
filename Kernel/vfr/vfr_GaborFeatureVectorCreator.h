/*
 * Declares a creator that joins the jets at the used landmarks into one vector.
 */
#pragma once

#include "vfr_JetVectorCreator.h"
#include "vfr_Names.h"

// The jets at the landmarks of the face.
class vfr_GaborFeatureVectorCreator : public vfr_JetVectorCreator
{
    K_OBJECT( vfr_GaborFeatureVectorCreator, vfr_FeatureVectorCreator )
    void fields( ebs_Fields& f ) override;
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const override;

private:
    void mirrorJets( vfr_FaceJets& faceA ) const;

    // Version 1.00 has no field for this, so magnitudes alone remain.
    vfr_CmplVecDataType dataTypeE = vfr_ABS_ONLY;
    bool normalizeVectorE = true;
};
