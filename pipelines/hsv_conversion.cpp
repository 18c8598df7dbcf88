#include "pipelines/hsv_conversion.h"

#include <algorithm>
#include <cstddef>

namespace {

struct Planes {
  int16_t* hue;
  uint16_t* saturation;
  uint16_t* value;
};

void ConvertRow(const uint8_t* reds, const uint8_t* greens, const uint8_t* blues, int width, Planes result) {
  constexpr float kByte = 0.003921568859f;  // 1 / 255
  constexpr float kTiny = 1e-6f;
  for (int x = 0; x < width; ++x) {
    const int red = reds[x], green = greens[x], blue = blues[x];
    const int largest = std::max(red, std::max(green, blue));
    const int smallest = std::min(red, std::min(green, blue));
    const float value = largest * kByte;
    const float chroma = std::max(value - smallest * kByte, kTiny);

    // In units of 180 degrees. Of equal channels red comes first, then green.
    const bool is_red = red == largest, is_green = green == largest;
    const int difference = is_red ? green - blue : is_green ? blue - red : red - green;
    const float start = is_red ? 0 : is_green ? 0.6666667f : 1.3333334f;
    const float turned = difference * kByte * (1 / (chroma * 3)) + start;
    const float hue = turned - (turned >= 1 ? 2.0f : 0.0f);

    const float brightness = std::min(value + value, 1.0f);
    const float saturation = chroma / std::max(value, kTiny) * brightness + chroma * (1 - brightness);

    result.hue[x] = static_cast<int>(hue * 32768);
    result.saturation[x] = static_cast<int>(saturation * 65535);
    result.value[x] = 257 * largest;
  }
}

template <class Element>
Element* At(const buffer_t& buffer, int x, int y, int channel = 0) {
  return reinterpret_cast<Element*>(buffer.host) + (x - buffer.min[0]) +
         ptrdiff_t{y - buffer.min[1]} * buffer.stride[1] + ptrdiff_t{channel - buffer.min[2]} * buffer.stride[2];
}

bool Covers(const buffer_t& buffer, const buffer_t& region, int dimension) {
  return buffer.min[dimension] <= region.min[dimension] &&
         buffer.min[dimension] + buffer.extent[dimension] >= region.min[dimension] + region.extent[dimension];
}

}  // namespace

int hsv_conversion(buffer_t* input, buffer_t* hsv_result_0, buffer_t* hsv_result_1, buffer_t* hsv_result_2) {
  const buffer_t* const buffers[] = {hsv_result_0, hsv_result_1, hsv_result_2, input};
  for (const buffer_t* buffer : buffers) {
    if (!buffer) return -12;
  }
  for (const buffer_t* buffer : buffers) {
    if (buffer->elem_size != (buffer == input ? 1 : 2)) return -3;
  }
  const buffer_t& region = *hsv_result_0;
  if (region.extent[0] < 4 || input->min[2] > 0 || input->min[2] + input->extent[2] < 3) return -4;
  for (const buffer_t* buffer : buffers) {
    if (!Covers(*buffer, region, 0) || !Covers(*buffer, region, 1)) return -4;
  }
  for (const buffer_t* buffer : buffers) {
    if (buffer->stride[0] != 1) return -8;
  }

  const int x = region.min[0];
  for (int y = region.min[1]; y < region.min[1] + region.extent[1]; ++y) {
    ConvertRow(
        At<const uint8_t>(*input, x, y, 0), At<const uint8_t>(*input, x, y, 1), At<const uint8_t>(*input, x, y, 2),
        region.extent[0],
        {At<int16_t>(*hsv_result_0, x, y), At<uint16_t>(*hsv_result_1, x, y), At<uint16_t>(*hsv_result_2, x, y)});
  }
  return 0;
}
