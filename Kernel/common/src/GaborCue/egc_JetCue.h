#pragma once

#include "ebs_ComplexArr.h"
#include "egc_GaborParam.h"
#include "evc_Cue.h"

// Makes the length of a jet 1, unless it is 0, and returns the square of the former one.
float egc_normalize( ebs_AbsPhase* jetA, int32 countA );
float egc_normalize( float* jetA, int32 countA );

// A jet: how the wavelets of a bank respond at one point of an image. Only jets of the same bank can be compared.
template<class ElementArr>
class egc_JetCue : public evc_Cue
{
public:
    using evc_Cue::operator=;
    using Elements = ElementArr;

    float normalize() { return egc_normalize( jet.data(), jet.size() ); }

    egc_GaborParam gaborParam;
    Elements jet;

protected:
    void jetFields( ebs_Fields& f );
};

// Magnitudes and phases.
class egc_APhCue : public egc_JetCue<ebs_AbsPhaseArr>
{
    K_OBJECT( egc_APhCue, evc_Cue )
    void fields( ebs_Fields& f ) override;
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override;

    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override;                        // by the magnitudes, as that of egc_AbsCue
    float disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const override; // as egc_phaseDisp() tells

    // The same by some of the wavelets; the jets may have any length.
    float magnitudeSim( const egc_APhCue& cueA, int32 startA, int32 countA ) const;
    float disp( const egc_APhCue& cueA, int32 startA, int32 countA, ets_Float2DVec& vecA ) const;
};

// Magnitudes alone.
class egc_AbsCue : public egc_JetCue<ebs_FloatArr>
{
    K_OBJECT( egc_AbsCue, evc_Cue )
    void fields( ebs_Fields& f ) override;
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override;

    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override;

protected:
    bool convert( const ebs_Object& objectA );
};
