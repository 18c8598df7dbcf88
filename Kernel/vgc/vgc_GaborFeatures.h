#pragma once

#include "ebs_FloatArr.h"
#include "ets_Float2DVecArr.h"
#include "vfr_FaceJets.h"
#include "vgc_GenderFeature.h"

// Judges a patch that is made of the magnitudes of Gabor wavelets: a tile for each wavelet, with a pixel for each point
// of a grid over the face.
class vgc_GaborGenderFeature : public vgc_PatchGenderFeature
{
    K_OBJECT( vgc_GaborGenderFeature )
    vgc_GaborGenderFeature() : vgc_PatchGenderFeature( 32, 32 ) {}
    void fields( ebs_Fields& f ) override;
    float evaluate( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA ) const override;

private:
    int32 gridSide() const { return patchWidthE / levelsE; }
    int32 tileSide() const { return patchWidthE / orientationsE; }

    int32 levelsE = 8;
    int32 orientationsE = 8;
    ebs_Cache<vfr_FaceJets> faceE;
};

// Adds up weighted products of two magnitudes of Gabor wavelets at points of the face.
class vgc_LogLossGaborFeature : public vgc_GenderFeature
{
    K_OBJECT( vgc_LogLossGaborFeature )
    void fields( ebs_Fields& f ) override;
    float evaluate( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA ) const override;

private:
    void check() const;

    int32 featureDimensionE = 0;     // the number of magnitudes
    ets_Int2DVecArr featureIndicesE; // of the two magnitudes; -1 as the second one stands for 1
    ebs_FloatArr featureWeightsE;    // of their products
    ege_Cluster2D gaborLocationsE;   // in the work image
    int32 levelsE = 8;
    int32 orientationsE = 8;
    float maximumE = 1.4f;
    float factorE = 0.8333f;
    float sigmaE = 4.63f;
    float precisionE = 6;
    int32 workSizeE = 128; // the side of the work image
    float scoreAdjustFactorE = 0.1f;
    ebs_Cache<vfr_FaceJets> faceE;
};
