#pragma once

#include "egc_FFT2D.h"
#include "eim_FloatImage.h"
#include "vpf_PixelFeatures.h"

// Looks at the spectrum of a patch, faded out towards its edge: at the magnitudes of the upper half. Each has a table
// of activities and picks the one at magnitude * fac - thr. The patch must be a square whose side is a power of two.
class vpf_FourierFeature : public vpf_PatchFeature
{
    K_OBJECT( vpf_FourierFeature, vpf_Feature )
    void fields( ebs_Fields& f ) override;
    using vpf_Feature::activity;
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    ebs_FloatArr facArr; // one for each magnitude
    ebs_FloatArr thrArr;
    ebs_FloatArr actArr; // tblSize for each
    int32 tblSize = 0;

private:
    struct Work
    {
        egc_FFT2D fft;
        eim_FloatImage patch;
    };
    ebs_Cache<Work> workE;
};
