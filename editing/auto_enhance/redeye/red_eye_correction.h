#pragma once

#include "editing/auto_enhance/redeye/red_region.h"

namespace brisel_editing_auto_enhance_halide::redeye {

// The eye tile with a dark pupil in place of the red one; its highlight stays.
ColorImage CorrectRedEye(const ColorImage& tile, const RedRegion& red);

}  // namespace brisel_editing_auto_enhance_halide::redeye
