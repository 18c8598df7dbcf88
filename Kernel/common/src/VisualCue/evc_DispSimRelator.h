#pragma once

#include "ets_Float2DVec.h"
#include "evc_Relator.h"

// Compares two cues where they fit best.
class evc_DispSimRelator : public evc_Relator
{
    K_OBJECT( evc_DispSimRelator, evc_Relator )
    void fields( ebs_Fields& ) override {}
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override
    {
        ets_Float2DVec vec;
        return disp( cue1A, cue2A, vec );
    }
};
