#pragma once

#include "editing/auto_enhance/redeye/pixel_map.h"

namespace brisel_editing_auto_enhance_halide::redeye {

// The pixels from (x0, y0) up to, but without, (x1, y1).
struct Rect {
  int x0, y0, x1, y1;
};

Rect IntersectRects(const Rect& a, const Rect& b);

// Copies a block of pixels to another place, as far as both pictures hold it.
void CopyBufferRegion(int width, int height, const ColorImage& source, Point from, ColorImage* destination, Point to);

// A picture of what the rectangle shows; black beyond the edges.
ColorImage CropExclusive(const ColorImage& image, const Rect& rect);

// Puts a picture with its corner at the offset into another one, but only inside the clip.
void PasteRegion(const ColorImage& source, Point offset, const Rect& clip, ColorImage* destination);

}  // namespace brisel_editing_auto_enhance_halide::redeye
