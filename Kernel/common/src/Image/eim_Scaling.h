#pragma once

#include "ebs_RGBByte.h"
#include "ebs_ShortArr.h"
#include "eim_ByteImage.h"
#include "eim_IntImage.h"

// What scanners do with a grey image before they look for something in it, scale by scale: halve it while that leaves
// enough, resample it by the rest, and sum it up. All of it is integer arithmetic, but for the rounding of blocks.

// Means of 2 x 2 pixels, packed without gaps; the source's rows are strideA pixels apart. An odd last column or row
// drops out. The planes may be one.
void eim_halveBytePlane( uint8* dstA, const uint8* srcA, int32 strideA, int32 widthA, int32 heightA );
void eim_halveUVPlane( ebs_UVByte* dstA, const ebs_UVByte* srcA, int32 strideA, int32 widthA, int32 heightA );
void eim_halveRGBPlane( ebs_RGBByte* dstA, const ebs_RGBByte* srcA, int32 strideA, int32 widthA, int32 heightA );

// The same in place, from a pixel of the image on.
void eim_halve( eim_ByteImage& imageA, int32 xA = 0, int32 yA = 0 );

// Means of sideA x sideA pixels, as many as the region holds whole.
void eim_averageBlocks( const eim_ByteImage& srcA, const ets_IntRect& regionA, int32 sideA, eim_ByteImage& dstA );

// Puts means between the pixels and repeats the last ones; and takes these out again.
void eim_double( eim_ByteImage& imageA );
void eim_undouble( eim_ByteImage& imageA );

// Resamples an image at steps of factorA pixels, as far as both neighbours of a position lie within it, and puts a
// border of one value around the result. Below a factor of 1 the last pixels repeat. The buffer keeps its memory.
void eim_resample( const eim_ByteImage& srcA, double factorA, eim_ByteImage& dstA, ebs_ShortArr& rowBufA,
                   int32 borderWidthA = 0, int32 borderHeightA = 0, uint8 borderA = 0 );
// The same up to positions that lie on the last column and row, so that a factor of 1 gives a copy.
void eim_resampleWhole( const eim_ByteImage& srcA, double factorA, eim_ByteImage& dstA, ebs_ShortArr& rowBufA );

// Continues a picture into the border around it, up to the edges of the pixels: each line repeats the one before it,
// blurred, and keeps only that share of its difference from grey. With a share of 0, or where the picture has no two
// pixels each way, the border stays as it is.
void eim_softenBorder( uint8* pixelsA, int32 widthA, int32 heightA, int32 channelsA, const ets_IntRect& pictureA,
                       float shareA );

// Sums over all pixels above and to the left of a position, and sums of their squares: one row and one column more than
// the image has, which are 0. Sums wrap around; the sum of a rectangle, taken from its corners, is right if it fits.
void eim_integrate( const eim_ByteImage& imageA, eim_IntImage& sumsA );
void eim_integrate( const eim_ByteImage& imageA, eim_IntImage& sumsA, eim_IntImage& squaresA );
// Goes on with so many rows of the image, from firstA on, below a row of both tables that has the sums up to there. So
// tables can hold a part of a large image, which moves down.
void eim_integrateRows( const eim_ByteImage& imageA, int32 firstA, int32 countA, eim_IntImage& sumsA,
                        eim_IntImage& squaresA, int32 aboveA );
