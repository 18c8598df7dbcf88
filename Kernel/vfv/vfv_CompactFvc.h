#pragma once

#include "vfv_CueModelFvc.h"
#include "vfv_Gabor.h"

// Describes a face by the magnitudes of Gabor wavelets as it stands in the image: only what they cover is cut out, and
// shrunk where the face is large. A point counts the more, the more its surface faces the camera.
class vfv_CompactFvc : public vfv_HeadFvc
{
    K_OBJECT( vfv_CompactFvc, vfv_CueModelFvc )
    vfv_CompactFvc()
    {
        eyeDistanceE = 0;
        equalizeHistogramE = false;
    }
    void fields( ebs_Fields& f ) override;

protected:
    bool isSymmetric() const override { return isSymmetricE; }
    void normalize( const eim_ByteImage& imageA, const egp_SpatialGraph& headA, const vfv_CueModel& pointsA,
                    egp_SpatialGraph& landmarksA, eim_ByteImage& faceA ) const override;
    void describe( const eim_ByteImage& faceA, const vfv_HeadFit& fitA, const vfv_CueModel& pointsA,
                   ets_FloatVec& vecA ) const override;

private:
    float scaleMarginE = 0; // a face is shrunk when it is larger than the model by more than that
    bool isSymmetricE = false;
    float maxDepthAngleE = 0;   // in degrees; what is seen more obliquely doesn't count
    float weightInfluenceE = 1; // 0 lets all points count alike
    vfv_Gabor gaborE;
};
