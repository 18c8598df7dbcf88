#pragma once

#include "ebs_ObjectRef.h"
#include "evc_ArrRelator.h"
#include "evc_Relator.h"

#include <optional>

// Makes one similarity of two. The first one decides alone unless it lies between two thresholds; only then the second
// one counts, if there is any. What comes out has a range of its own for each case.
struct vfh_TwinFusion
{
    void fields( ebs_Fields& f, size_t tagLengthA = 0 ); // tags are filled up to that length
    bool isUnsure( float sim1A ) const { return !( sim1A < ls1Thr ) && !( sim1A > us1Thr ); }
    float fuse( float sim1A, const std::optional<float>& sim2A ) const;

    float ls1Bound = 0, us1Bound = 0; // between which the first similarity counts
    float ls2Bound = 0, us2Bound = 0; // and the second
    float ls1Thr = 0, us1Thr = 0;
    float minSim = 0, lthSim = 0, uthSim = 0, maxSim = 0; // at the bounds and the thresholds
    float wgt1 = 0, wgt2 = 0;
};

// Compares twin cues, or their templates.
class vfh_TwinRelator : public evc_Relator
{
    K_OBJECT( vfh_TwinRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;
    float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const override;

private:
    ebs_ObjectRef rel1RefE; // an evc_Relator for each pair. Templates need both; cues may do without.
    ebs_ObjectRef rel2RefE;
    vfh_TwinFusion fusionE;
};

// Compares a cue with each of many by two relators.
class vfh_TwinArrRelator : public evc_ArrRelator
{
    K_OBJECT( vfh_TwinArrRelator, evc_ArrRelator )
    void fields( ebs_Fields& f ) override;
    void sim( const evc_Cue& cueA, const ebs_ObjectCollection& cueArrA, ebs_FloatArr& simArrA ) const override;

private:
    ebs_ObjectRef rel1RefE;       // an evc_Relator or evc_ArrRelator
    ebs_ObjectRef simNormer1RefE; // a vfs_SimNormer for its similarities; may be missing
    ebs_ObjectRef rel2RefE;       // an evc_Relator, which gives less than 0 for what it cannot compare
    ebs_ObjectRef simNormer2RefE; // for the result
    vfh_TwinFusion fusionE;
};
