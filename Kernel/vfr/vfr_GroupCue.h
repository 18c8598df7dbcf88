#pragma once

#include "ebs_ObjectArr.h"
#include "evc_CueCollection.h"
#include "evc_Relator.h"
#include "vfr_Names.h"

// Several cues of one person. It is as similar to another cue, or to another group, as its best member, and at least 0.
class vfr_GroupCue : public evc_CueCollection
{
    K_OBJECT( vfr_GroupCue, evc_CueCollection )
    void fields( ebs_Fields& f ) override;
    void free() override { cueArr.free(); }

    using evc_CueCollection::sim;
    float sim( const evc_Cue& cueA ) const override;
    int32 count() const override { return cueArr.size(); }
    const evc_Cue& cue( int32 indexA ) const override { return cueArr[indexA].object<evc_Cue>(); }

    ebs_ObjectArr cueArr;
};

// Compares groups with one another and with single cues, and single cues by another relator if it has one. Groups may
// hold groups: the inner ones count as one cue each.
class vfr_GroupRelator : public evc_Relator
{
    K_OBJECT( vfr_GroupRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;

private:
    float combined( const ebs_FloatArr& simsA ) const;
    float meanOfPositive( const ebs_FloatArr& simsA ) const;

    vfr_GroupSimType simTypeE = vfr_GS_MAX;
    bool negSimHandlingE = false; // the mean leaves out what is below 0
    ebs_ObjectRef subRelatorE;
};
