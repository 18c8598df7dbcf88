#pragma once

#include "eim_IntImage.h"

// The order in which places are visited, of which the first of the best ones counts.
enum vfh_Order
{
    vfh_ROWS,
    vfh_COLUMNS
};

// Looks for a patch of 16 or 32 bits a side, as vfh_BitImgCue packs them, in the rows of a bit image. It fits at all of
// the places. Tells the fewest bits that differ and where; without a place all bits are set, and the best one stays.
uint32 vfh_searchBits( const eim_IntImage& imageA, const ets_IntRect& placesA, int32 sideA, const uint32* patchA,
                       vfh_Order orderA, ets_Int2DVec& bestA );
