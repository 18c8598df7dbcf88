#pragma once

// What a point of a cue model finds in an image at a given place, in a given frame: the linear map from the plane of
// the skin to the image. Errors name a function by its signature.

#include "ebs_ByteArr.h"
#include "eim_ByteImage.h"
#include "ets_Float2DMat.h"
#include "ets_Float3DMat.h"
#include "ets_FloatVec.h"
#include "vfv_CueInfo.h"

// Of a surface under a pose. If it is seen more obliquely than maxDepthAngleA, in degrees, it is turned back to that.
ets_Float2DMat vfv_frame( const ets_Float3DVec& surfaceA, const ets_Float3DMat& poseA, float maxDepthAngleA = 180 );

// The magnitudes of the wavelets, level by level. The second form refuses wavelets without a width, and brings the jet
// to length 1.
void vfv_jetAt( const ets_Float2DVec& placeA, const ets_Float2DMat& frameA, const vfv_CueInfo& infoA,
                const eim_ByteImage& imageA, const vfv_Gabor& gaborA, ets_FloatVec& jetA, const char* signatureA );
void vfv_unitJetAt( const ets_Float2DVec& placeA, const ets_Float2DMat& frameA, const vfv_CueInfo& infoA,
                    const eim_ByteImage& imageA, const vfv_Gabor& gaborA, ets_FloatVec& jetA, const char* signatureA );

// The pixels around the place, as if the skin were seen from the front. Used again, it keeps its memory.
class vfv_Patch
{
public:
    void take( const ets_Float2DVec& placeA, const ets_Float2DMat& frameA, const vfv_CueInfo& infoA,
               const eim_ByteImage& imageA, const char* signatureA );
    // The vector that an eim_ImageVecMap makes of them; without one they themselves, whatever their light and contrast.
    // Then the point's own map follows.
    void toVec( const ebs_ObjectRef& imageVecMapA, const vfv_CueInfo& infoA, ets_FloatVec& vecA,
                const char* signatureA ) const;

private:
    eim_ByteImage imageE;
    ebs_ByteArr bufferE;
};
