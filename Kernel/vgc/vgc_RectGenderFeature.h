#pragma once

#include "vgc_GenderFeature.h"
#include "vpf_SatScanner.h"

// Judges the pixels of the face. What is smaller than the patch is not judged and gives 0.
class vgc_RectGenderFeature : public vgc_PatchGenderFeature
{
    K_OBJECT( vgc_RectGenderFeature )
    vgc_RectGenderFeature() : vgc_PatchGenderFeature( 28, 28 ) {}
    void fields( ebs_Fields& f ) override;
    float evaluate( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA ) const override;

private:
    float scaleStepE = 1.18921f; // as the scanner has it
    int32 borderWidthE = 2;
    int32 borderHeightE = 2;
    bool useSubimageE = false; // equalises the part around the face, and scans that alone
    ebs_Cache<vpf_SatScanner> scannerE;
};
