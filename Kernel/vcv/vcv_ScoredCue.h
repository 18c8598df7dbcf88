#pragma once

#include "ebs_ObjectRef.h"
#include "evc_Cue.h"

// Another cue with a score.
class vcv_ScoredCue : public evc_Cue
{
    K_OBJECT( vcv_ScoredCue, evc_Cue )
    void fields( ebs_Fields& f ) override;
    float score() const override { return scoreE; }
    void score( float scoreA ) override { scoreE = scoreA; }
    using evc_Cue::sim;
    float sim( const evc_Cue& cueA, const evc_Relator& relatorA ) const override; // of the inner cues

private:
    ebs_ObjectRef cueRefE;
    float scoreE = 0;
};
