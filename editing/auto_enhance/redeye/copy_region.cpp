#include "editing/auto_enhance/redeye/copy_region.h"

#include <algorithm>

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

// Counted from the given place in it.
Rect EdgesFrom(Point place, const ColorImage& image) {
  return {-place.x, -place.y, image.width - place.x, image.height - place.y};
}

}  // namespace

Rect IntersectRects(const Rect& a, const Rect& b) {
  return {std::max(a.x0, b.x0), std::max(a.y0, b.y0), std::min(a.x1, b.x1), std::min(a.y1, b.y1)};
}

void CopyBufferRegion(int width, int height, const ColorImage& source, Point from, ColorImage* destination, Point to) {
  const Rect held = IntersectRects(EdgesFrom(from, source), EdgesFrom(to, *destination));
  const Rect block = IntersectRects({0, 0, width, height}, held);
  if (block.x0 >= block.x1) return;
  for (int y = block.y0; y < block.y1; ++y) {
    std::copy_n(&source[{from.x + block.x0, from.y + y}], block.x1 - block.x0,
                &(*destination)[{to.x + block.x0, to.y + y}]);
  }
}

ColorImage CropExclusive(const ColorImage& image, const Rect& rect) {
  ColorImage crop(rect.x1 - rect.x0, rect.y1 - rect.y0);
  CopyBufferRegion(crop.width, crop.height, image, {rect.x0, rect.y0}, &crop, {0, 0});
  return crop;
}

void PasteRegion(const ColorImage& source, Point offset, const Rect& clip, ColorImage* destination) {
  const Rect visible = IntersectRects({offset.x, offset.y, offset.x + source.width, offset.y + source.height}, clip);
  CopyBufferRegion(visible.x1 - visible.x0, visible.y1 - visible.y0, source,
                   {visible.x0 - offset.x, visible.y0 - offset.y}, destination, {visible.x0, visible.y0});
}

}  // namespace brisel_editing_auto_enhance_halide::redeye
