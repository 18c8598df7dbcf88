#pragma once

#include "vfr_FaceJets.h"
#include "vfr_FeatureVectorCreator.h"

// The base of creators that look at a normalised face through wavelets.
class vfr_JetVectorCreator : public vfr_FeatureVectorCreator
{
public:
    using vfr_FeatureVectorCreator::operator=;
    int32 kernelCount() const override { return gaborParamE.size(); }

protected:
    vfr_FaceJets& normalizedFace( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                  const char* signatureA ) const; // without jets
    uint32 usedNodes() const { return vfr_groupMask( filterBitE ); }
    uint32 mirroredNodes() const { return mirrorBitE == -1 ? 0 : vfr_groupMask( mirrorBitE ); }

    egc_GaborParam gaborParamE;
    ebs_ObjectRef refGraphE; // an egp_SpatialGraph with the eyes as nodes 0 and 1
    int32 filterBitE = -1;   // of the group whose nodes get jets; -1 for all nodes
    int32 mirrorBitE = -1;   // of the group whose jets are turned into those of a mirrored face; -1 for none
    float eyeDistanceE = 100;
    int32 workWidthE = 128;
    bool suppressBackgroundE = false;
    bool equalizeHistogramE = false;
    ebs_ObjectRef vectorMapE; // an ets_VectorMap

private:
    ebs_Cache<vfr_FaceJets> faceE;
};
