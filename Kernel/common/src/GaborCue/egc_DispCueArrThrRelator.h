#pragma once

#include "ebs_FloatArr.h"
#include "evc_DispSimRelator.h"

// Compares the jets of two faces (egc_APhHomCueArr) one by one, as egc_phaseDisp() does, which allows for landmarks
// that are a little off. Those that are less alike than the threshold count as 0.
class egc_DispCueArrThrRelator : public evc_DispSimRelator
{
    K_OBJECT( egc_DispCueArrThrRelator, evc_DispSimRelator )
    void fields( ebs_Fields& f ) override;
    bool acceptsCue1( const evc_Cue& cueA ) const override;
    bool acceptsCue2( const evc_Cue& cueA ) const override { return acceptsCue1( cueA ); }
    float threshold() const { return thresholdE; }

    using evc_DispSimRelator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;

private:
    float thresholdE = 0;
};

// The same with a weight for each jet. Jets without one count as they are, and the mean is that of all.
class egc_DispCueArrThrWgtRelator : public evc_DispSimRelator
{
    K_OBJECT( egc_DispCueArrThrWgtRelator, evc_DispSimRelator )
    void fields( ebs_Fields& f ) override;
    bool acceptsCue1( const evc_Cue& cueA ) const override;
    bool acceptsCue2( const evc_Cue& cueA ) const override { return acceptsCue1( cueA ); }

    using evc_DispSimRelator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;

private:
    float thresholdE = 0;
    ebs_FloatArr nodeWeightArrE;
};
