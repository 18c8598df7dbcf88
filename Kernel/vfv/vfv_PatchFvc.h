/*
 * Declares a pair creator that samples patches, taking the place and tilt of each from the head
 * fit.
 */
#pragma once

#include "vfv_PairFvc.h"
#include "vfv_Sampling.h"

// Describes a face by small patches of it.
class vfv_PatchFvc : public vfv_PairFvc
{
    K_OBJECT( vfv_PatchFvc, vfv_CueModelFvc )
    void fields( ebs_Fields& f ) override;

protected:
    void describe( const eim_ByteImage& faceA, const vfv_HeadFit& fitA, const vfv_CueModel& pointsA,
                   ets_FloatVec& vecA ) const override;
    void sample( const vfv_CueInfo& infoA, const eim_ByteImage& faceA, const vfv_HeadFit& fitA,
                 ets_FloatVec& vecA ) const override;

private:
    // Working memory that sample() overwrites for each point.
    ebs_Cache<vfv_Patch> patchE;
};
