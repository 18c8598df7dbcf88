#pragma once

#include "ert_Types.h"

// A quarter turn of a patch, clockwise or not, or its mirror image: left and right exchanged, or top and bottom.
enum vde_Turn
{
    vde_RIGHT,
    vde_LEFT,
    vde_MIRROR_X,
    vde_MIRROR_Y
};
inline bool vde_isQuarter( vde_Turn turnA ) // exchanges width and height
{
    return turnA == vde_RIGHT || turnA == vde_LEFT;
}

// A rectangle within a patch.
struct vde_PatchRect
{
    // Where it comes to lie when a patch of that size is turned.
    vde_PatchRect turned( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA ) const
    {
        const int32 right = patchWidthA - x - width, below = patchHeightA - y - height;
        switch( turnA )
        {
        case vde_RIGHT:
            return { below, x, height, width };
        case vde_LEFT:
            return { y, right, height, width };
        case vde_MIRROR_X:
            return { right, y, width, height };
        default:
            return { x, below, width, height };
        }
    }
    bool isWithin( int32 patchWidthA, int32 patchHeightA ) const
    {
        return x >= 0 && y >= 0 && width >= 0 && height >= 0 && width <= patchWidthA - x && height <= patchHeightA - y;
    }

    int32 x, y, width, height;
};
