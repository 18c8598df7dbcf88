#pragma once

// What a point of a cue model finds in an image, at a given place and frame. The frame is the linear map from the plane
// of the skin to the image. Errors name the function with the signature.

#include "ebs_ByteArr.h"
#include "ets_Float2DMat.h"
#include "ets_Float3DMat.h"
#include "ets_FloatVec.h"
#include "vfv_CueInfo.h"

// Of a surface under a pose. If it is seen more obliquely than maxDepthAngleA, in degrees, it is turned back to that.
ets_Float2DMat vfv_frame( const ets_Float3DVec& surfaceA, const ets_Float3DMat& poseA, float maxDepthAngleA = 180 );

// The magnitudes of the wavelets, level by level.
void vfv_jetAt( const ets_Float2DVec& placeA, const ets_Float2DMat& frameA, const vfv_CueInfo& infoA,
                const eim_ByteImage& imageA, const vfv_Gabor& gaborA, ets_FloatVec& jetA, const char* signatureA );

// The pixels around the place, as if the skin were seen from the front. The buffer keeps its memory for the next call.
void vfv_patchAt( const ets_Float2DVec& placeA, const ets_Float2DMat& frameA, const vfv_CueInfo& infoA,
                  const eim_ByteImage& imageA, ebs_ByteArr& bufA, eim_ByteImage& patchA, const char* signatureA );
void vfv_patchVec( const eim_ByteImage& patchA, ets_FloatVec& vecA ); // whatever its light and contrast
