#pragma once

#include "ebs_ByteArr.h"
#include "ebs_FloatArr.h"
#include "ebs_ShortArr.h"
#include "vpf_Feature.h"

// Small features that look at each pixel of a patch: at its distance from the mean in standard deviations, unless they
// say otherwise. Arrays have an element for each pixel, row by row.

int32 vpf_bin( float valueA, int32 sizeA ); // the place in a table: the value rounded and cut to 16 bits

// Each pixel votes with its weight: for when it is above its threshold, against when it is not.
class vpf_PixelFeature : public vpf_PatchFeature
{
    K_OBJECT( vpf_PixelFeature, vpf_Feature )
    void fields( ebs_Fields& f ) override;
    using vpf_Feature::activity;
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    ebs_FloatArr thrArr;
    ebs_FloatArr wgtArr;
};

// Each pixel has a table of hSize weights and picks the one at ( value - thr ) * fac.
class vpf_NdpFeature : public vpf_PatchFeature
{
    K_OBJECT( vpf_NdpFeature, vpf_Feature )
    void fields( ebs_Fields& f ) override;
    using vpf_Feature::activity;
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    int32 hSize = 0;
    float thr = 0;
    float fac = 0;
    ebs_FloatArr wgtArr;
};

// The patch is compared with a template, as a whole.
class vpf_LogisticFeature : public vpf_PatchFeature
{
    K_OBJECT( vpf_LogisticFeature, vpf_Feature )
    void fields( ebs_Fields& f ) override;
    using vpf_Feature::activity;
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    ebs_ByteArr data; // the template
    float ffc = 0;    // a factor of the match
    float sum = 0;    // what a patch of 1s would give
    float thr = 0;
    float postFac = 1; // the largest activity
};

// Parts of the patch are compared with small templates, whatever their brightness and contrast. Each has a table of
// activities and picks the one at correlation * fac - thr.
class vpf_GlpFeature : public vpf_PatchFeature
{
    K_OBJECT( vpf_GlpFeature, vpf_Feature )
    void fields( ebs_Fields& f ) override;
    using vpf_Feature::activity;
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    ebs_ByteArr ptcArr;  // the templates, one after the other
    ebs_ShortArr idxArr; // the pixel of the patch where each of them begins
    ebs_FloatArr facArr;
    ebs_FloatArr thrArr;
    ebs_FloatArr actArr; // tblSize for each template
    int32 width = 0;     // of a template
    int32 height = 0;
    int32 tblSize = 0;
};
