#pragma once

#include "ebs_Number.h"
#include "ebs_ObjectRef.h"
#include "egp_SpatialGraph.h"
#include "eim_checkSide.h"
#include "eim_Warp.h"
#include "vpi_CodedImage.h"

// What the creators of pre-cues share. Errors name the function by its signature.

// The planes of a picture, which is grey or segmented.
vpi_Planes vpt_planes( const eim_Image& imageA, bool allowColorA, const char* signatureA );

// The reference graph of a creator, which may lack it.
const egp_SpatialGraph& vpt_refGraph( const ebs_ObjectRef& refA, const char* signatureA );

// Passes on a scale that comes from graphs. When they don't fit it is no positive number, which is an error.
float vpt_checkedScale( double scaleA, const char* signatureA );
double vpt_scaleOf( const ets_Float3DMat& fitA );

// The size of the crop around a face that keeps its roll: between the upright one and a lying one.
ets_Float2DVec vpt_cropSize( const ets_Float3DMat& fitA, float widthA, float heightA );

// The map from the picture to a crop of that size. The other one leads from the centre of the crop to the picture.
ets_Float3DAlt vpt_cropAlt( ets_Float3DAlt altA, const ets_Float2DVec& sizeA );

// Takes over what the map shows of the picture, at that size.
template<class Image>
void vpt_crop( Image& imageA, const Image& sourceA, const ets_Float3DAlt& altA, const ets_Float2DVec& sizeA,
               const char* signatureA )
{
    const int32 width = ebs_round( sizeA.x ), height = ebs_round( sizeA.y );
    eim_checkSize( signatureA, width, height );
    eim_filterWarp( imageA, sourceA, altA.toFloat2DAlt(), width, height, 3, true );
}
