#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ObjectArr.h"
#include "evc_Relator.h"

// The cues that several methods make of one face, in the order of the methods.
class vfr_FusedCue : public evc_Cue
{
    K_OBJECT( vfr_FusedCue, evc_Cue )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { cueArr.collectivate(); }
    void free() override { cueArr.free(); }

    int32 exportSize() const override;
    int32 exportArr( uint32* arrA, int32 arrSizeA ) const override;
    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override; // the mean of the members

    const evc_Cue& cue( int32 indexA ) const { return cueArr[indexA].object<evc_Cue>(); }
    ebs_ObjectArr cueArr;
};

// Compares fused cues, or their templates, with a relator for each member. A map makes one similarity of them, or else
// their weighted mean, which leaves out what is below 0.
class vfr_FusedRelator : public evc_Relator
{
    K_OBJECT( vfr_FusedRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { relatorArr.collectivate(); }
    void free() override;

    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;
    float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const override;
    void vec( const evc_Cue& cue1A, const evc_Cue& cue2A, ets_FloatVec& vecA ) const override;

    ebs_ObjectArr relatorArr;
    ebs_FloatArr weightArr;
    ebs_ObjectRef sclMap;

private:
    const evc_Relator& relator( int32 indexA ) const { return relatorArr[indexA].object<evc_Relator>(); }
    ebs_FloatArr memberSims( const evc_Cue& cue1A, const evc_Cue& cue2A, const char* functionA ) const;
    ets_FloatVec weighted( const ebs_FloatArr& simsA ) const;
    float fused( const ebs_FloatArr& simsA ) const;
};
