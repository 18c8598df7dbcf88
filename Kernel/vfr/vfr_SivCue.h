#pragma once

#include "ebs_ObjectArr.h"
#include "evc_FloatCue.h"

// A face as the features of its regions. They are compared one by one, and their similarities added by their weights.
class vfr_SivCue : public evc_Cue
{
    K_OBJECT( vfr_SivCue, evc_Cue )
    void fields( ebs_Fields& f ) override;

    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override;
    void simArr( const evc_Cue& cueA, ebs_FloatArr& arrA ) const; // of each region, without the weights

    int32 id = 0;         // tells which regions and features these are; only cues with the same id can be compared
    ebs_ObjectArr vecArr; // cues, or an ets_FloatVec or ets_CompactVec for each region
    ebs_FloatArr thrArr;  // kept for others, as the status
    ebs_FloatArr wgtArr;
    evc_Fermi fermi{ 0.5f, 4 };
    ebs_FloatArr statusArr;

private:
    const vfr_SivCue& comparable( const evc_Cue& cueA, const char* signatureA ) const;
};
