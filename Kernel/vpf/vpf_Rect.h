#pragma once

#include "ert_Types.h"

// How a patch is turned by a quarter, which exchanges its sides, or mirrored.
enum vpf_Turn
{
    vpf_TURN_RIGHT,
    vpf_TURN_LEFT,
    vpf_MIRROR_X, // left and right change places
    vpf_MIRROR_Y
};

// A rectangle within a patch, with the weight of its pixels.
struct vpf_Rect
{
    // Where it comes to lie when a patch of that size is turned.
    vpf_Rect turned( vpf_Turn turnA, int32 patchWidthA, int32 patchHeightA ) const
    {
        switch( turnA )
        {
        case vpf_TURN_RIGHT:
            return { patchHeightA - y - height, x, height, width, weight };
        case vpf_TURN_LEFT:
            return { y, patchWidthA - x - width, height, width, weight };
        case vpf_MIRROR_X:
            return { patchWidthA - x - width, y, width, height, weight };
        default:
            return { x, patchHeightA - y - height, width, height, weight };
        }
    }
    bool isWithin( int32 patchWidthA, int32 patchHeightA ) const
    {
        return x >= 0 && y >= 0 && width >= 0 && height >= 0 && width <= patchWidthA - x && height <= patchHeightA - y;
    }

    int32 x, y, width, height;
    float weight;
};
