#pragma once

#include <optional>

#include "editing/auto_enhance/redeye/pixel_map.h"
#include "pipelines/runtime/buffer.h"

namespace brisel_editing_auto_enhance_halide::redeye {

// The pixels from (x0, y0) to (x1, y1), both included. May reach beyond the photo.
struct EyeBox {
  int x0, y0, x1, y1;
};

// An eye at the size at which it is searched and corrected, whatever the photo's size: 192 pixels on the longer side.
// Outside the photo its edge goes on. None for a box without pixels, or so narrow that the tile would have none.
std::optional<ColorImage> CutEyeTile(const buffer_t& photo, const EyeBox& box);

// Changes the photo inside the box as `after` differs from `before`. What matches a pixel's colour at the tile's scale
// counts most, so that the change stops at edges that the tile cannot resolve.
void BlendEyeTile(const ColorImage& before, const ColorImage& after, const EyeBox& box, buffer_t* photo);

}  // namespace brisel_editing_auto_enhance_halide::redeye
