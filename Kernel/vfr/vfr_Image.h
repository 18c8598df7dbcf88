#pragma once

#include "ebs_Object.h"

class egc_FFT2D;
class egp_SpatialGraph;
class eim_ByteImage;
class eim_FloatImage;
class eim_Image;
class ets_Float2DAlt;
struct ets_Float2DVec;
class ets_FloatVec;
class ets_IntRect;

// Pictures for the features of recognition.
void vfr_standardize( eim_FloatImage& imageA ); // to a mean of 0 and a variance of 1; a plain picture becomes 0
void vfr_subtractMean( ets_FloatVec& vecA );
int32 vfr_imageStamp( const eim_ByteImage& imageA, int32 sampleCountA ); // tells pictures apart; never 0

// A square patch around a point, and the magnitudes of the frequencies in it, whatever its light and contrast.
ets_IntRect vfr_patchRect( const eim_Image& imageA, const ets_Float2DVec& centerA, int32 widthA );
void vfr_patchSpectrum( const eim_ByteImage& imageA, const ets_Float2DVec& centerA, int32 widthA, const egc_FFT2D& fftA,
                        eim_FloatImage& spectrumA );

int32 vfr_nodeId( const egp_SpatialGraph& graphA, int32 indexA );
float vfr_eyeDistance( const egp_SpatialGraph& graphA ); // in the plane; -1 when an eye is missing

// Becomes the source turned by an angle in radians, all of it. The map goes from the source's positions to these.
ets_Float2DAlt vfr_rotateImage( const eim_ByteImage& srcA, eim_ByteImage& dstA, float angleA );
