#pragma once

#include "ebs_ObjectRef.h"
#include "ets_FloatVec.h"
#include "evc_Relator.h"

// Brings the similarity of two cues to another scale. A scalar map makes it of the similarities of their parts.
class vfr_ScalarMapRelator : public evc_Relator
{
    K_OBJECT( vfr_ScalarMapRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;

private:
    ebs_ObjectRef relatorE;   // an evc_Relator; without it the cues compare themselves
    ebs_ObjectRef scalarMapE; // an ets_ScalarMap
    float simOffsetE = 0;
    float simFactorE = 1;
    ebs_Cache<ets_FloatVec> vecE;
};
