#include "base/image/pixel_rect.h"

#include <algorithm>

#include "base/math/trunc_to_int.h"

namespace brisel_mobile_tamm::base::image {

PixelRect NormalizedRectToPixelRect(const NormalizedRect& rect, int width, int height) {
  const PixelRect whole = {0, 0, width, height};
  const int x = TruncToInt(0.5f + width * rect.x);
  const int y = TruncToInt(0.5f + height * rect.y);
  if (x < 0 || y < 0 || x >= width || y >= height) return whole;
  return {x, y, std::clamp(TruncToInt(0.5f + width * rect.width), 1, width - x),
          std::clamp(TruncToInt(0.5f + height * rect.height), 1, height - y)};
}

std::vector<std::vector<PixelRect>> SplitIntoTiles(int width, int height, int tile_width, int tile_height) {
  std::vector<std::vector<PixelRect>> columns;
  for (int x = 0; x < width; x += tile_width) {
    std::vector<PixelRect>& column = columns.emplace_back();
    for (int y = 0; y < height; y += tile_height) {
      column.push_back({x, y, std::min(tile_width, width - x), std::min(tile_height, height - y)});
    }
  }
  return columns;
}

}  // namespace brisel_mobile_tamm::base::image
