#include "base/image/convert.h"

#include <cstring>

namespace brisel_mobile_tamm::base::image {

std::unique_ptr<ImageDataWrapper> ConvertPixels(const uint8_t* rgba, int width, int height, int stride, int32_t type) {
  auto converted = std::make_unique<ImageDataWrapper>(width, height, type);
  for (int y = 0; y < height; ++y) {
    const uint8_t* in = rgba + size_t{1} * stride * y;
    uint8_t* out = converted->RowPointer(y);
    switch (type) {
      case ImageDataType_RGBA8:
        std::memcpy(out, in, size_t{4} * width);
        break;
      case ImageDataType_Luma8:
        for (int x = 0; x < width; ++x, in += 4) {
          out[x] = static_cast<uint8_t>(static_cast<int>(0.587f * in[1] + 0.299f * in[0] + 0.5f + 0.114f * in[2]));
        }
        break;
      default:
        for (int x = 0; x < width; ++x) out[x] = in[4 * x];
    }
  }
  return converted;
}

}  // namespace brisel_mobile_tamm::base::image
