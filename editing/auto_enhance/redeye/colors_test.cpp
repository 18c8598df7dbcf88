#include "editing/auto_enhance/redeye/colors.h"

#include <gmock/gmock.h>

#include <cstdlib>

#include "editing/auto_enhance/redeye/color_clusters.h"

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

ColorImage Row(const std::vector<Color>& colors) {
  ColorImage image(colors.size(), 1);
  image.pixels = colors;
  return image;
}

Region PointsOf(const ColorImage& row) {
  Region points;
  for (int x = 0; x < row.width; ++x) points.push_back({x, 0});
  return points;
}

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
  const PixelMap<uint8_t> redness = RednessMap(Row({{255, 0, 0}, {0, 255, 255}, {80, 80, 80}, {200, 100, 100}}));
  EXPECT_THAT(redness.pixels, ElementsAre(255, 0, 128, 178));
}

TEST(ColorClusters, FindTheColorsOfAPicture) {
  std::vector<Color> colors;
  for (int i = 0; i < 300; ++i) {
    const uint8_t noise = i % 3;
    colors.push_back(i < 200 ? Color{static_cast<uint8_t>(200 + noise), 30, 30}
                             : Color{20, 40, static_cast<uint8_t>(90 + noise)});
  }
  const ColorImage row = Row(colors);
  const std::vector<Color> centers = ClusterColors(row, PointsOf(row));
  const FloatMap distance =
      ColorDistanceMap(Row({{201, 30, 30}, {20, 40, 91}, {201, 75, 30}, {255, 255, 255}}), centers);
  EXPECT_LT(distance.pixels[0], 0.03);
  EXPECT_LT(distance.pixels[1], 0.03);
  EXPECT_NEAR(distance.pixels[2], 45 / 90.0, 0.03);
  EXPECT_EQ(distance.pixels[3], 1);
}

TEST(ColorClusters, AreNoMoreThanTheColors) {
  const ColorImage row = Row({{1, 2, 3}, {100, 100, 100}, {200, 0, 0}});
  EXPECT_THAT(ClusterColors(row, PointsOf(row)), UnorderedElementsAre(row.pixels[0], row.pixels[1], row.pixels[2]));
  EXPECT_THAT(ClusterColors(row, {}), IsEmpty());
  const ColorImage plain = Row(std::vector<Color>(50, {9, 8, 7}));
  EXPECT_THAT(ClusterColors(plain, PointsOf(plain)), ElementsAre(Color{9, 8, 7}));
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide::redeye
