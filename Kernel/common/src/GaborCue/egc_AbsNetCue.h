#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ObjectArr.h"
#include "egc_GaborParam.h"
#include "evc_CueCollection.h"

// A network that has learned what a landmark looks like. It is as similar to a jet as it answers to the magnitudes.
class egc_AbsNetCue : public evc_Cue
{
    K_OBJECT( egc_AbsNetCue, evc_Cue )
    void fields( ebs_Fields& f ) override;
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override;

    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override;

    egc_GaborParam gaborParam;
    ebs_ObjectRef net; // an enn_Net

private:
    ebs_Cache<ebs_FloatArr> magnitudesE;
};

// The networks of all landmarks.
class egc_AbsNetCueArr : public evc_CueCollection
{
    K_OBJECT( egc_AbsNetCueArr, evc_CueCollection )
    void fields( ebs_Fields& f ) override;
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override;

    void setup( int32 countA, const egc_GaborParam& gaborParamA ); // without networks
    ebs_ObjectRef& net( int32 indexA ) { return netArrE[indexA]; }

    const egc_GaborParam& gaborParam() const { return gaborParamE; }
    int32 count() const override { return netArrE.size(); }
    const egc_AbsNetCue& cue( int32 indexA ) const override; // one object shows all networks in turn

private:
    egc_GaborParam gaborParamE;
    ebs_ObjectArr netArrE;
    ebs_Cache<egc_AbsNetCue> viewE;
};
