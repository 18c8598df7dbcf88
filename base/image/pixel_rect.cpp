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

}  // namespace brisel_mobile_tamm::base::image
