#pragma once

#include "egc_HomCueArr.h"

#include <vector>

// A bunch: alternative jets for one landmark, say those of many faces. It is as similar to a jet as its best member.
class egc_APhBunchCue : public egc_APhHomCueArr
{
    K_OBJECT( egc_APhBunchCue, egc_APhHomCueArr )
    void fields( ebs_Fields& f ) override;

    using egc_APhHomCueArr::sim;
    float sim( const evc_Cue& cueA ) const override;                        // by the magnitudes
    float disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const override; // that of bestDisp()

    // The similarity of the first member that fits best when it is moved, and how far that is. If none is similar, both
    // are 0. The second form goes by some of the wavelets.
    float bestDisp( const egc_APhCue& cueA, ets_Float2DVec& vecA ) const;
    float bestDisp( const egc_APhCue& cueA, int32 startA, int32 countA, ets_Float2DVec& vecA ) const;

    // The same, but only that share of the members is moved whose magnitudes are most similar. Fills the arrays with
    // the similarities of the magnitudes, the greatest first, and whose they are.
    float fractionDisp( const egc_APhCue& cueA, float fractionA, ets_Float2DVec& vecA, ebs_FloatArr& simArrA,
                        ebs_IntArr& indexArrA ) const;
    float fractionDisp( const egc_APhCue& cueA, float fractionA, int32 startA, int32 countA, ets_Float2DVec& vecA,
                        ebs_FloatArr& simArrA, ebs_IntArr& indexArrA ) const;

protected:
    bool convert( const ebs_Object& objectA );
};

// The bunches of all landmarks.
class egc_APhBunchCueArr : public evc_CueCollection
{
    K_OBJECT( egc_APhBunchCueArr, evc_CueCollection )
    void fields( ebs_Fields& f ) override;
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override;

    void setup( int32 countA, const egc_GaborParam& gaborParamA ); // all bunches are empty
    void setCue( int32 indexA, const egc_APhHomCueArr& bunchA );

    const egc_GaborParam& gaborParam() const { return gaborParamE; }
    int32 count() const override { return bunchSizeArrE.size(); }
    const egc_APhBunchCue& cue( int32 indexA ) const override; // one object shows all bunches in turn

private:
    egc_GaborParam gaborParamE;
    ebs_IntArr bunchSizeArrE;
    std::vector<ebs_AbsPhaseArr> bunchesE; // the jets of each, one behind the other
    ebs_Cache<egc_APhBunchCue> viewE;
};
