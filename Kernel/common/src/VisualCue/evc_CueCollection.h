#pragma once

#include "evc_Cue.h"

class ebs_FloatArr;
class ets_Float2DVecArr;

// A cue made of cues. Two collections are compared member by member as far as both go, another cue with each member;
// what counts is the mean, and 0 when there is none.
class evc_CueCollection : public evc_Cue
{
    K_OBJECT( evc_CueCollection, evc_Cue )
    virtual int32 count() const = 0;
    virtual const evc_Cue& cue( int32 indexA ) const = 0; // some show all through the same object, one at a time
    void checkCount( int32 leastA ) const;                // fails when there are fewer

    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override;
    float disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const override;
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override; // that of the first member

    // For each member; the other collection has as many, at least.
    virtual ets_Float2DVecArr& disps( const evc_CueCollection& cueArrA, ets_Float2DVecArr& vecArrA,
                                      ebs_FloatArr& simArrA ) const;
};
