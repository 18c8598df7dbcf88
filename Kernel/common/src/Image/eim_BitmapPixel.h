#pragma once

#include "ebs_RGBByte.h"
#include "egr_Bitmap.h"
#include "eim_Image.h"
#include "esm_OutStream.h"

// Between images, bitmaps and picture files.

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

// Writes a picture file in which the pixels are of typeA, or what a format of one type only wants.
template<class Image>
esm_OutStream& eim_writePicture( esm_OutStream& outA, const Image& imageA, egr_PixelType typeA )
{
    const egr_PixelType type = outA.ioType() == esm_IO_PGM   ? egr_BYTE_GRAY
                               : outA.ioType() == esm_IO_PPM ? egr_LONG_RGB
                                                             : typeA;
    egr_Bitmap bitmap;
    bitmap.size( type, imageA.width(), imageA.height(), 2 );
    return imageA.convertTo( bitmap ).write( outA );
}

template<class Image>
esm_InStream& eim_readPicture( esm_InStream& inA, Image& imageA )
{
    egr_Bitmap bitmap;
    bitmap.read( inA );
    imageA = bitmap;
    return inA;
}
