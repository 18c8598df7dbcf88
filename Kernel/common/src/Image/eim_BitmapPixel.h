#pragma once

#include "ebs_RGBByte.h"
#include "egr_Bitmap.h"
#include "eim_Image.h"

// Between images and bitmaps.

inline ebs_RGBByte eim_bitmapPixel( const egr_Bitmap& bitmapA, int32 xA, int32 yA )
{
    ebs_RGBByte pixel;
    uint8 alpha;
    egr_decompose( bitmapA.pixelType(), bitmapA.getPixel( xA, yA ), pixel.r, pixel.g, pixel.b, alpha );
    return pixel;
}

// Gives the bitmap the size of the image.
inline void eim_fitBitmap( egr_Bitmap& bitmapA, const eim_Image& imageA )
{
    if( bitmapA.width() != imageA.width() || bitmapA.height() != imageA.height() )
        bitmapA.size( bitmapA.pixelType(), imageA.width(), imageA.height(), bitmapA.alignmentExponent() );
}
