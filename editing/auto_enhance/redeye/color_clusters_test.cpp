#include "editing/auto_enhance/redeye/color_clusters.h"

#include <gmock/gmock.h>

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
