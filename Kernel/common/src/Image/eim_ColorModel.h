#pragma once

#include "ebs_RGBByte.h"

#include <algorithm>

// Between RGB and luminance with chrominance, in fixed point of 16 bits. The luminance is ebs_RGBByte::gray(); u and v
// of 128 are no colour.

inline uint8 eim_clipByte( int32 valueA )
{
    return uint8( std::clamp( valueA, 0, 255 ) );
}

inline ebs_RGBByte eim_yuvToRGB( uint8 yA, const ebs_UVByte& uvA )
{
    const int32 y = ( yA << 16 ) + 32768, u = uvA.u - 128, v = uvA.v - 128;
    return { eim_clipByte( ( y + 74442 * v ) >> 16 ), eim_clipByte( ( y - 25947 * u - 37899 * v ) >> 16 ),
             eim_clipByte( ( y + 133770 * u ) >> 16 ) };
}

inline ebs_UVByte eim_rgbToUV( const ebs_RGBByte& rgbA )
{
    const int32 r = rgbA.r, g = rgbA.g, b = rgbA.b;
    return { eim_clipByte( ( ( -9568 * r - 18874 * g + 28443 * b + 32768 ) >> 16 ) + 128 ),
             eim_clipByte( ( ( 40436 * r - 33883 * g - 6554 * b + 32768 ) >> 16 ) + 128 ) };
}
