#include "editing/auto_enhance/redeye/colors.h"

#include <gmock/gmock.h>

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

TEST(Colors, HueSaturationValueOfOneByteEach) {
  const struct {
    Color color;
    int hue, saturation, value;
  } cases[] = {
      {{255, 0, 0}, 0, 255, 255},       {{0, 255, 0}, 85, 255, 255},  // 60 of 179 half-degrees
      {{0, 0, 128}, 171, 255, 128},                                   // 120 of 179
      {{200, 100, 120}, 248, 127, 200},                               // -12 degrees are 174 of 180, rounded
      {{90, 90, 90}, 0, 0, 90},         {{0, 0, 0}, 0, 0, 0},
  };
  for (const auto& [color, hue, saturation, value] : cases) {
    const Hsv hsv = RgbToHsv8(color);
    EXPECT_EQ(hsv.hue, hue);
    EXPECT_EQ(hsv.saturation, saturation);
    EXPECT_EQ(hsv.value, value);
  }
}

TEST(Colors, SurviveTheWayToHsvAndBack) {
  for (int grey = 0; grey < 256; ++grey) {
    const Color color = {static_cast<uint8_t>(grey), static_cast<uint8_t>(grey), static_cast<uint8_t>(grey)};
    EXPECT_EQ(Hsv8ToRgb(RgbToHsv8(color)), color);
  }
  for (int i = 0; i < 4096; ++i) {  // 16 levels a channel
    const Color color = {static_cast<uint8_t>(i / 256 * 17), static_cast<uint8_t>(i / 16 % 16 * 17),
                         static_cast<uint8_t>(i % 16 * 17)};
    const Color back = Hsv8ToRgb(RgbToHsv8(color));
    EXPECT_LE(ColorDistanceSquared(color, back), 10 * 10) << i;  // a step of the hue is 2 degrees
  }
}

TEST(Colors, RednessIsTheCrChannel) {
  // 0.713 (R - Y) + 128 with Y = 0.299 R + 0.587 G + 0.114 B
  ColorImage row(4, 1);
  row.pixels = {{255, 0, 0}, {0, 255, 255}, {80, 80, 80}, {200, 100, 100}};
  EXPECT_THAT(RednessMap(row).pixels, testing::ElementsAre(255, 0, 128, 178));
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide::redeye
