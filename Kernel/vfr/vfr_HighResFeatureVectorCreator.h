#pragma once

#include "egc_FFT2D.h"
#include "vfr_FeatureVectorCreator.h"

class eim_ByteImage;

// The fine texture of the skin: which frequencies there are in a patch around each landmark. How sure it is depends on
// how sharp the picture is.
class vfr_HighResFeatureVectorCreator : public vfr_FeatureVectorCreator
{
    K_OBJECT( vfr_HighResFeatureVectorCreator, vfr_FeatureVectorCreator )
    void fields( ebs_Fields& f ) override;
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const override;

private:
    void normalizeFace( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA, egp_SpatialGraph& refGraphA,
                        eim_ByteImage& faceA ) const;
    struct Mean
    {
        float sum = 0;
        int32 count = 0;
    };
    float confidence( const std::vector<Mean>& profileA ) const;

    ebs_ObjectRef refGraphE; // an egp_SpatialGraph with the eyes as nodes 0 and 1
    float eyeDistanceE = 100;
    int32 patchWidthE = 32;
    int32 patchBitE = 12;   // of the group whose nodes get patches; -1 for all nodes
    bool warpImageE = true; // each landmark comes to its place
    float fMinE = 0.5f;     // in radians per pixel, up to f max
    float fMaxE = 1.5f;
    ebs_ObjectRef vectorMapE; // an ets_VectorMap
    bool normalizeVectorE = true;
    ets_FloatVec frqProfileVecE; // the mean magnitudes of a sharp picture, from frequency 0 on; may be empty
    float confFermiFactorE = 1;
    egc_FFT2D fftE;
};
