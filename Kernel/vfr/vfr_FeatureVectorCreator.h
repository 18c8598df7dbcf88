#pragma once

#include "ebs_ObjectArr.h"
#include "ets_FloatVec.h"
#include "vcv_FeatureVectorCreator.h"

// Turns a face into a vector that converters make a cue of. The quality is 1 where a creator knows none.
class vfr_FeatureVectorCreator : public vcv_FeatureVectorCreator
{
    K_OBJECT( vfr_FeatureVectorCreator, vcv_FeatureVectorCreator )
    virtual int32 kernelCount() const { return -1; } // of the wavelets that it uses; -1 when it uses none

protected:
    // How vectors end: brought to length 1 if wanted, then sent through a map if there is one.
    static void finish( ets_FloatVec& vecA, bool normalizeA, const ebs_ObjectRef& vectorMapA );
};

// Several creators; their vectors stand one behind another.
class vfr_FeatureVectorCreatorArr : public vfr_FeatureVectorCreator
{
    K_OBJECT( vfr_FeatureVectorCreatorArr, vfr_FeatureVectorCreator )
    void fields( ebs_Fields& f ) override;
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const override;

private:
    struct Work
    {
        ets_FloatVec part; // of one creator
        int32 size = 0;    // of the last vector, so that the next one takes its memory at once
    };

    ebs_ObjectArr creatorsE;
    bool weightByConfidenceE = false;
    bool normalizeVectorE = true;
    ebs_ObjectRef vectorMapE; // an ets_VectorMap
    ebs_Cache<Work> workE;
};
