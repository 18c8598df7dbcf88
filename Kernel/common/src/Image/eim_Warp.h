#pragma once

#include "ebs_ByteArr.h"
#include "eim_ByteImage.h"
#include "eim_UVByteImage.h"
#include "ets_Float2DAlt.h"

// Resample an image through an affine map from its positions to those of the result, in fixed point: how normalised
// patches are cut out of pictures. Beyond its border the source goes on as its border pixels. Where the map steps over
// more than scaleThresholdA source pixels, it reads a copy that was halved as often as that needs; 0 never halves. No
// side may exceed 32768. A singular map or an empty source gives zeros. The images may be one. The buffer keeps its
// memory for the next call.

void eim_filterWarpInterpolation( eim_ByteImage& dstImageA, const eim_ByteImage& srcImageA, const ets_Float2DAlt& altA,
                                  int32 widthA, int32 heightA, ebs_ByteArr& bufA, float scaleThresholdA );
void eim_filterWarpInterpolation( eim_UVByteImage& dstImageA, const eim_UVByteImage& srcImageA,
                                  const ets_Float2DAlt& altA, int32 widthA, int32 heightA, ebs_ByteArr& bufA,
                                  float scaleThresholdA );
void eim_filterWarpPixelReplication( eim_ByteImage& dstImageA, const eim_ByteImage& srcImageA,
                                     const ets_Float2DAlt& altA, int32 widthA, int32 heightA, ebs_ByteArr& bufA,
                                     float scaleThresholdA );

// The map back, which tells where a position of the result lies in the source.
inline ets_Float2DAlt eim_inverseAlt( const ets_Float2DAlt& altA )
{
    return ets_Float2DAlt( altA ).invert();
}

// The one or the other; chrominance is always interpolated.
void eim_filterWarp( eim_ByteImage& dstImageA, const eim_ByteImage& srcImageA, const ets_Float2DAlt& altA, int32 widthA,
                     int32 heightA, ebs_ByteArr& bufA, float scaleThresholdA, bool interpolateA );
void eim_filterWarp( eim_UVByteImage& dstImageA, const eim_UVByteImage& srcImageA, const ets_Float2DAlt& altA,
                     int32 widthA, int32 heightA, ebs_ByteArr& bufA, float scaleThresholdA, bool interpolateA );
template<class Image>
void eim_filterWarp( Image& dstImageA, const Image& srcImageA, const ets_Float2DAlt& altA, int32 widthA, int32 heightA,
                     float scaleThresholdA, bool interpolateA )
{
    ebs_ByteArr buf;
    eim_filterWarp( dstImageA, srcImageA, altA, widthA, heightA, buf, scaleThresholdA, interpolateA );
}
