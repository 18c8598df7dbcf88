#include "pipelines/mouth_ellipse_generator.h"

#include <gmock/gmock.h>

#include <cmath>

#include "pipelines/mouth_mask_bounding_box.h"
#include "pipelines/picture_testing.h"

// The ellipse and the box around it.
namespace {

using testing::ElementsAre;
using testing::FloatNear;

struct Point {
  float x, y;
};
struct Mouth {
  Point center, left, lower, right, upper;
};

std::vector<float> Ellipse(const Mouth& mouth, int count = 5, int first = 0) {
  Picture<float> ellipse(count);
  ellipse.min[0] = first;
  EXPECT_EQ(
      mouth_ellipse_generator(200, 300, mouth.center.x, mouth.center.y, mouth.left.x, mouth.left.y, mouth.lower.x,
                              mouth.lower.y, mouth.right.x, mouth.right.y, mouth.upper.x, mouth.upper.y, &ellipse),
      0);
  return ellipse.elements;
}

std::vector<int16_t> Box(const Mouth& mouth, int width = 300, int count = 4) {
  Picture<int16_t> box(count);
  EXPECT_EQ(
      mouth_mask_bounding_box(200, width, mouth.center.x, mouth.center.y, mouth.left.x, mouth.left.y, mouth.lower.x,
                              mouth.lower.y, mouth.right.x, mouth.right.y, mouth.upper.x, mouth.upper.y, &box),
      0);
  return box.elements;
}

constexpr Mouth kLevel = {{100, 50}, {80, 50}, {100, 60}, {120, 50}, {100, 44}};
constexpr Mouth kOpen = {{100, 50}, {80, 50}, {100, 90}, {120, 50}, {100, 10}};
constexpr Mouth kTilted = {{100, 50}, {84, 38}, {100, 55}, {116, 62}, {100, 45}};  // 3 down, 4 across
constexpr Mouth kPoint = {{9, 9}, {9, 9}, {9, 9}, {9, 9}, {9, 9}};

TEST(MouthEllipseGenerator, LongerAxisFirst) {
  EXPECT_THAT(Ellipse(kLevel), ElementsAre(0, 100, 52, FloatNear(27, 1e-5), 15));
  EXPECT_THAT(Ellipse(kOpen), ElementsAre(90, 100, 50, 60, FloatNear(27, 1e-5)));
  EXPECT_THAT(Ellipse(kTilted), ElementsAre(FloatNear(36.8699f, 1e-4), 100, 50, FloatNear(27, 1e-5), 7.5f));
  EXPECT_THAT(Ellipse(kOpen, 4, 3), ElementsAre(60, FloatNear(27, 1e-5), FloatNear(27, 1e-5), FloatNear(27, 1e-5)));
  EXPECT_THAT(Ellipse(kPoint), ElementsAre(testing::IsNan(), 9, 9, 0.1f, 0.1f));
}

TEST(MouthEllipseGenerator, LandmarksOutsideTheImageCountAtItsEdge) {
  EXPECT_EQ(Ellipse({{10, 50}, {-5, 50}, {10, 60}, {20, 50}, {10, 44}}),
            Ellipse({{10, 50}, {0, 50}, {10, 60}, {20, 50}, {10, 44}}));
}

TEST(MouthMaskBoundingBox, EnclosesTheEllipse) {
  EXPECT_THAT(Box(kLevel), ElementsAre(128, 72, 68, 36));
  EXPECT_THAT(Box(kOpen), ElementsAre(128, 72, 111, 0));
  // The axes reach 21.6 and 4.5 columns, 16.2 and 6 rows.
  EXPECT_THAT(Box(kTilted), ElementsAre(124, 76, 69, 31));
  EXPECT_THAT(Box(kLevel, 125), ElementsAre(124, 72, 68, 36));
  EXPECT_THAT(Box(kLevel, 300, 6), ElementsAre(128, 72, 68, 36, 36, 36));
  EXPECT_THAT(Box(kPoint), ElementsAre(0, 0, 0, 0));
}

}  // namespace
