#pragma once

#include "ebs_ObjectRef.h"
#include "evc_Relator.h"

// Two cues of one face, made in different ways. The second one may be missing.
class vfh_TwinCue : public evc_Cue
{
    K_OBJECT( vfh_TwinCue, evc_Cue )
    void fields( ebs_Fields& f ) override;

    int32 exportSize() const override;
    int32 exportArr( uint32* arrA, int32 arrSizeA ) const override;
    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override; // the mean of both; that of the first ones if a second is missing

    ebs_ObjectRef cue1Ref;
    ebs_ObjectRef cue2Ref;
};

// The cue as a twin, which it must be.
const vfh_TwinCue& vfh_twinCue( const evc_Cue& cueA, const char* nameA, const char* signatureA );

// Compares two cues by a relator, or by themselves when there is none. Both must be there.
float vfh_sim( const ebs_ObjectRef& relatorA, const ebs_ObjectRef& cue1A, const ebs_ObjectRef& cue2A );

// Compares the first cues of two twins.
class vfh_TwinCue1Relator : public evc_Relator
{
    K_OBJECT( vfh_TwinCue1Relator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;

private:
    ebs_ObjectRef relatorE; // an evc_Relator; may be missing
};

// Compares the second ones; -1 when one is missing.
class vfh_TwinCue2Relator : public evc_Relator
{
    K_OBJECT( vfh_TwinCue2Relator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;

private:
    ebs_ObjectRef relatorE;
};
