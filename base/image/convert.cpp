#include "base/image/convert.h"

#include <cstring>

#include "base/port/processor_clones.h"

namespace brisel_mobile_tamm::base::image {
namespace {

// Of a whole pixel: loops over single bytes don't become vector instructions as well.
uint8_t Luma(uint32_t rgba) {
  const int red = rgba & 0xFF, green = rgba >> 8 & 0xFF, blue = rgba >> 16 & 0xFF;
  return static_cast<uint8_t>(static_cast<int>(0.587f * green + 0.299f * red + 0.5f + 0.114f * blue));
}

PROCESSOR_CLONES void LumaRow(const uint32_t* in, int width, uint8_t* out) {
  for (int x = 0; x < width; ++x) out[x] = Luma(in[x]);
}

}  // namespace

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
        LumaRow(reinterpret_cast<const uint32_t*>(in), width, out);
        break;
      default:
        for (int x = 0; x < width; ++x) out[x] = in[4 * x];
    }
  }
  return converted;
}

}  // namespace brisel_mobile_tamm::base::image
