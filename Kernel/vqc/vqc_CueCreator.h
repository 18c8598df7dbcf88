#pragma once

#include "vcv_CueCreator.h"
#include "vqc_Cue.h"

// Makes quantised cues of either kind.
class vqc_CueCreator : public vcv_CueCreator
{
    K_OBJECT( vqc_CueCreator, vcv_CueCreator )
    void fields( ebs_Fields& f ) override;
    const ebs_ClassId& cueClassId() const override { return *cuePidE; }
    const ebs_ClassId& imageClassId() const override;
    int32 templateId() const override { return cueFormatIdE; }
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, float scoreA,
                   evc_Cue& cueA ) const override;

private:
    ebs_ObjectRef fvcE; // a vcv_FeatureVectorCreator
    ebs_ObjectRef qtzE; // a vqc_Quantizer
    ebs_ObjectRef relE; // the relator of such cues, if any
    int32 cueFormatIdE = 0;
    const ebs_ClassId* cuePidE = &vqc_Cue::record();
};
