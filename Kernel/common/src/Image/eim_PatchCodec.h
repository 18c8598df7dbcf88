#pragma once

#include "ebs_ByteArr.h"
#include "eim_TmplImage.h"

// The lossless packing of byte images. Each patch of 4 x 4 pixels, or what of it lies in the image, is stored as the
// number of bits that its range of values needs, its least value, and the differences from it.
// No side may be longer than 32767.
ebs_ByteArr eim_packPatches( const eim_TmplImage<uint8>& imageA );

// Fills an image of the right size. False when the bytes are not those of such an image.
bool eim_unpackPatches( const ebs_ByteArr& bytesA, eim_TmplImage<uint8>& imageA );

int64 eim_patchCount( int32 widthA, int32 heightA );
