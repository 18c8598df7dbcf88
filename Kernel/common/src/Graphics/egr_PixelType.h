#pragma once

#include "ebs_Names.h"

// How a bitmap packs its pixels. Words of 16 and 32 bits are in the machine's byte order.
enum egr_PixelType : int32
{
    egr_BIT_MASK, // the leftmost pixel of a byte is bit 7
    egr_BYTE_GRAY,
    egr_SHORT_555_RGB, // red in the upper bits
    egr_SHORT_565_RGB,
    egr_LONG_RGB, // 0x00RRGGBB
    egr_LONG_ARGB // 0xAARRGGBB
};
const ebs_Names& ebs_names( egr_PixelType );

ebs_String egr_string( egr_PixelType pixelTypeA );
egr_PixelType egr_pixelType( const ebs_String& stringA );
int32 egr_bitsPerPixel( egr_PixelType pixelTypeA );

// A pixel's channels, and a pixel from them. Channels of fewer than eight bits leave the lower ones 0.
void egr_decompose( egr_PixelType pixelTypeA, uint32 pixelA, uint8& redA, uint8& greenA, uint8& blueA, uint8& alphaA );
uint32 egr_compose( egr_PixelType pixelTypeA, uint8 redA, uint8 greenA, uint8 blueA, uint8 alphaA );
