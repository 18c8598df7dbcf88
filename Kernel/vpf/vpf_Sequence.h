#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ObjectArr.h"
#include "vpf_Feature.h"

// Features whose activities add up, one after the other. The sum ends the sequence as soon as it is below the stage's
// threshold for rejection or has reached the one for acceptance; stages may lack either.
class vpf_Sequence : public vpf_PatchFeature
{
    K_OBJECT( vpf_Sequence, vpf_Feature )
    void fields( ebs_Fields& f ) override;
    using vpf_Feature::activity;
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    ebs_ObjectArr featureArr; // of vpf_Feature
    ebs_FloatArr accThrArr;
    ebs_FloatArr rejThrArr;
    // Whether to tell the end of the sequence: the activity is below -0.5 for a patch that was rejected early, at least
    // 0.5 for one that was accepted early, and between them for the others.
    bool normalizedOutput = false;
};
