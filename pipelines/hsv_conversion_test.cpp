#include "pipelines/hsv_conversion.h"

#include <gtest/gtest.h>

#include <tuple>

#include "pipelines/picture_testing.h"

namespace {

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
  for (const int width : {kCount, 4}) {
    Picture<uint8_t> input(kCount, 1, 3);
    for (int i = 0; i < kCount; ++i) {
      input(i, 0, 0) = cases[i].red, input(i, 0, 1) = cases[i].green, input(i, 0, 2) = cases[i].blue;
    }
    Picture<int16_t> hue(width);
    Picture<uint16_t> saturation(width), value(width);
    ASSERT_EQ(hsv_conversion(&input, &hue, &saturation, &value), 0);
    for (int i = 0; i < width; ++i) EXPECT_EQ(std::make_tuple(hue(i), saturation(i), value(i)), cases[i].hsv) << i;
  }
}

TEST(HsvConversion, WantsThreePlanesOfOneSizeAtLeast4Wide) {
  const auto convert = [](int width, int hue_rows, int saturation_rows) {
    Picture<uint8_t> input(8, 8, 3);
    Picture<int16_t> hue(width, hue_rows);
    Picture<uint16_t> saturation(width, saturation_rows), value(width, hue_rows);
    return hsv_conversion(&input, &hue, &saturation, &value);
  };
  EXPECT_EQ(convert(4, 2, 2), 0);
  EXPECT_EQ(convert(3, 2, 2), -4);
  EXPECT_EQ(convert(4, 2, 1), -4);
  EXPECT_EQ(convert(4, 2, 3), -8);
}

}  // namespace
