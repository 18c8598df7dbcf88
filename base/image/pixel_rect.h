#pragma once

#include <cstdint>
#include <vector>

namespace brisel_mobile_tamm::base::image {

struct PixelRect {
  int32_t x = 0, y = 0, width = 0, height = 0;

  bool operator==(const PixelRect& other) const {
    return x == other.x && y == other.y && width == other.width && height == other.height;
  }
};

// Whether it holds pixels and all of them belong to an image of that size.
constexpr bool IsInside(const PixelRect& rect, int width, int height) {
  return rect.x >= 0 && rect.y >= 0 && rect.width >= 1 && rect.height >= 1 && rect.width <= width - rect.x &&
         rect.height <= height - rect.y;
}

// In units of an image's width and height.
struct NormalizedRect {
  float x = 0, y = 0, width = 1, height = 1;
};

// Rounds to whole pixels, cuts at the right and bottom edge and keeps at least one pixel; a rectangle that does not
// begin inside the image stands for all of it.
PixelRect NormalizedRectToPixelRect(const NormalizedRect& rect, int width, int height);

// Column by column of tiles; the last ones are cut off at the right and bottom edge.
std::vector<std::vector<PixelRect>> SplitIntoTiles(int width, int height, int tile_width, int tile_height);

}  // namespace brisel_mobile_tamm::base::image
