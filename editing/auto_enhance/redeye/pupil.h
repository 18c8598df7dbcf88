#pragma once

#include "editing/auto_enhance/redeye/region.h"

namespace brisel_editing_auto_enhance_halide::redeye {

// The disc of the pupil inside the eye region of a tile that has lost its red; empty when light runs out of the eye at
// every level.
Region FindPupil(const FloatMap& luminance, const Region& eye);

// Makes the pupil as dark as the darkest of the eye, most in its middle. Only what was as red as the eye's red core
// changes: `redness` tells how red the tile was at first.
void DarkenPupil(const Region& pupil, const Region& eye, const FloatMap& luminance, const PixelMap<uint8_t>& redness,
                 ColorImage* tile);

}  // namespace brisel_editing_auto_enhance_halide::redeye
