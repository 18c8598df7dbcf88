#pragma once

#include "eim_UVByteImage.h"

// Halves a plane; an odd last column or row stays. Smooth, each pixel has weights of 1, 2 and 1 in both directions.
void eim_halvePlane( const eim_TmplImage<uint8>& srcA, eim_TmplImage<uint8>& dstA, bool isSmoothA );
void eim_halvePlane( const eim_TmplImage<ebs_UVByte>& srcA, eim_TmplImage<ebs_UVByte>& dstA, bool isSmoothA );

// Doubles a plane by repeating its pixels or, smooth, by means of neighbours between them.
void eim_doublePlane( const eim_TmplImage<ebs_UVByte>& srcA, eim_TmplImage<ebs_UVByte>& dstA, bool isSmoothA );

// Stretches a plane of a coloured picture.
void eim_stretchPlane( const eim_TmplImage<uint8>& srcA, eim_TmplImage<uint8>& dstA, int32 widthA, int32 heightA );
void eim_stretchPlane( const eim_TmplImage<ebs_UVByte>& srcA, eim_TmplImage<ebs_UVByte>& dstA, int32 widthA,
                       int32 heightA );
