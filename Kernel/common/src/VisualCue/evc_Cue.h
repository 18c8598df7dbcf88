#pragma once

#include "ebs_Object.h"

#include <vector>

class ebs_ObjectCollection;
class ets_FloatVec;
struct ets_Float2DVec;
class evc_Relator;

// A feature template taken from a picture of a face. What a kind of cue does not offer fails with its name.
class evc_Cue : public ebs_Object
{
    K_OBJECT( evc_Cue )
    virtual int32 formatId() const { return -1; } // cues of one format can be compared; below 0 there is none
    virtual float score() const { return -1; }    // how good the cue is; below 0 it is unknown
    virtual void score( float scoreA );

    // The cue as words for outside code; how many are written or read.
    virtual int32 exportSize() const { return 0; }
    virtual int32 exportArr( uint32* arrA, int32 arrSizeA ) const;
    virtual int32 importArr( const uint32* arrA, int32 arrSizeA );

    virtual float sim( const evc_Cue& cueA ) const; // the similarity
    virtual float sim( const evc_Cue& cueA, const evc_Relator& relatorA ) const;
    virtual float disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const; // the same, moved to where it fits best
    virtual void vec( const evc_Cue& cueA, ets_FloatVec& vecA ) const;     // the similarity of each part

    virtual ebs_ObjectPtr createTrafo( int32 precisionA ) const; // what makes such cues from images; none when nothing
};

class evc_CuePtr : public ert_TmplPtr<evc_Cue>
{
public:
    using ert_TmplPtr<evc_Cue>::ert_TmplPtr;
    using ert_TmplPtr<evc_Cue>::operator=;
    evc_CuePtr& create( const ebs_ClassId& classIdA );
};

// What stands in that place of a collection, which must be a cue.
const evc_Cue& evc_cueAt( const ebs_ObjectCollection& cueArrA, int32 positionA );
std::vector<const evc_Cue*> evc_cues( const ebs_ObjectCollection& cueArrA ); // all of them
