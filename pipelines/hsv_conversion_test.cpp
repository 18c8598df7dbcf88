#include "pipelines/hsv_conversion.h"

#include <gtest/gtest.h>

#include <tuple>
#include <vector>

namespace {

buffer_t Describe(void* elements, int elem_size, int width, int height, int channels) {
  buffer_t buffer = {};
  buffer.host = static_cast<uint8_t*>(elements);
  buffer.elem_size = elem_size;
  buffer.extent[0] = width, buffer.extent[1] = height, buffer.extent[2] = channels;
  buffer.stride[0] = 1, buffer.stride[1] = width, buffer.stride[2] = width * height;
  return buffer;
}

TEST(HsvConversion, SplitsColors) {
  const struct {
    int red, green, blue;
    std::tuple<int, int, int> hsv;
  } cases[] = {
      {0, 0, 0, {0, 0, 0}},
      {255, 255, 255, {0, 0, 65535}},
      {255, 0, 0, {0, 65535, 65535}},
      {0, 0, 255, {-21845, 65535, 65535}},
      {255, 0, 255, {-10922, 65535, 65535}},
      {255, 255, 0, {10922, 65535, 65535}},
      {0, 255, 255, {-32768, 65535, 65535}},
      {1, 0, 0, {0, 768, 257}},
      {10, 20, 30, {-27306, 14210, 7710}},
  };
  constexpr int kCount = sizeof(cases) / sizeof(cases[0]);
  std::vector<uint8_t> rgb(3 * kCount);
  std::vector<int16_t> hues(kCount);
  std::vector<uint16_t> saturations(kCount), values(kCount);
  for (int i = 0; i < kCount; ++i) {
    rgb[i] = cases[i].red, rgb[kCount + i] = cases[i].green, rgb[2 * kCount + i] = cases[i].blue;
  }
  buffer_t input = Describe(rgb.data(), 1, kCount, 1, 3);
  buffer_t hue = Describe(hues.data(), 2, kCount, 1, 1);
  buffer_t saturation = Describe(saturations.data(), 2, kCount, 1, 1);
  buffer_t value = Describe(values.data(), 2, kCount, 1, 1);
  ASSERT_EQ(hsv_conversion(&input, &hue, &saturation, &value), 0);
  for (int i = 0; i < kCount; ++i) {
    EXPECT_EQ(std::make_tuple(hues[i], saturations[i], values[i]), cases[i].hsv) << i;
  }

  input.extent[2] = 2;
  EXPECT_EQ(hsv_conversion(&input, &hue, &saturation, &value), -4);
}

}  // namespace
