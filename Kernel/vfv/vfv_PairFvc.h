#pragma once

#include "ebs_ByteArr.h"
#include "vfv_CueModelFvc.h"

// The base of creators that look at each point together with its mirror image. The more a side faces the camera, the
// more it counts. The head keeps its pose in the normalised picture, but for the roll.
class vfv_PairFvc : public vfv_HeadFvc
{
public:
    using vfv_HeadFvc::operator=;

protected:
    void normalize( const eim_ByteImage& imageA, const egp_SpatialGraph& headA, const vfv_CueModel& pointsA,
                    egp_SpatialGraph& landmarksA, eim_ByteImage& faceA ) const override;
    void describe( const eim_ByteImage& faceA, const vfv_HeadFit& fitA, const vfv_CueModel& pointsA,
                   ets_FloatVec& vecA ) const override;
    // The vector of a single point.
    virtual void sample( const vfv_CueInfo& infoA, const eim_ByteImage& faceA, const vfv_HeadFit& fitA,
                         ets_FloatVec& vecA ) const = 0;

    float borderE = 0;          // around the points
    float maxDepthAngleE = 200; // in degrees: surfaces are not taken for more oblique; 180 and more for no limit
    float weightExpE = 1;       // how much the direction of the surface counts

private:
    ebs_Cache<ebs_ByteArr> warpBufferE;
};
