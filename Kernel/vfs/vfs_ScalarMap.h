#pragma once

#include "ebs_ObjectArr.h"
#include "eim_ByteImage.h"
#include "ets_FloatVec.h"
#include "ets_ScalarMap.h"
#include "evc_Relator.h"

// How feature vectors become scores.

// Stages that must all find more than their threshold: the first one that finds less decides. What passes has a score
// of 0 and above, half the mean margin; what fails has one below, the lower the earlier it fails.
class vfs_CascadeMap : public ets_ScalarMap
{
    K_OBJECT( vfs_CascadeMap, ets_ScalarMap )
    void fields( ebs_Fields& f ) override;
    float map( const ets_FloatVec& inVecA ) const override;

private:
    ebs_ObjectArr mapArrE; // without a stage the score is 1
    ebs_FloatArr thrArrE;
};

// Looks the score up in a picture, at the place that two projections tell.
class vfs_Hist2DScalarMap : public ets_ScalarMap
{
    K_OBJECT( vfs_Hist2DScalarMap, ets_ScalarMap )
    void fields( ebs_Fields& f ) override;
    float map( const ets_FloatVec& inVecA ) const override;

private:
    ets_FloatVec vxE;
    ets_FloatVec vyE;
    float txE = 0; // the projections in the middle of the picture, which reaches 1 to either side
    float tyE = 0;
    eim_ByteImage confImageE;
};

// The relation to a stored vector.
class vfs_KernelScalarMap : public ets_ScalarMap
{
    K_OBJECT( vfs_KernelScalarMap, ets_ScalarMap )
    void fields( ebs_Fields& f ) override;
    float map( const ets_FloatVec& inVecA ) const override;

private:
    ebs_ObjectRef kernelE; // an ets_ScalarRelation
    ets_FloatVec vecE;
};

// Makes one similarity of those of all parts of two cues.
class vfs_ScalarMapRelator : public evc_Relator
{
    K_OBJECT( vfs_ScalarMapRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;

private:
    ebs_ObjectRef scalarMapE; // without one, their sum
};
