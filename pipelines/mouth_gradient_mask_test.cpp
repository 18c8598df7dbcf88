#include "pipelines/mouth_gradient_mask.h"

#include <gtest/gtest.h>

#include "pipelines/picture_testing.h"

namespace {

TEST(MouthGradientMask, FallsFromTheMiddleToTheRim) {
  const struct {
    float angle;
    int x, y;
    float weight;
  } cases[] = {{0, 20, 20, 1},   {0, 30, 20, 0.01111f},  {0, 20, 25, 0.002187f}, {0, 31, 20, -1},
               {0, 20, 26, -1},  {90, 20, 29, 0.02612f}, {90, 29, 20, -1},       {45, 26, 26, 0.03916f},
               {45, 26, 14, -1}, {-45, 26, 14, 0.03916f}};
  for (const auto& [angle, x, y, weight] : cases) {
    Picture<float> mask(41, 41);
    ASSERT_EQ(mouth_gradient_mask(angle, 20, 20, 10, 5, &mask), 0);
    EXPECT_NEAR(mask(x, y), weight, 5e-6) << angle << ": " << x << ", " << y;
  }
}

TEST(MouthGradientMask, Needs4Columns) {
  Picture<float> four(4, 2), three(3, 2);
  EXPECT_EQ(mouth_gradient_mask(0, 90, 90, 10, 5, &four), 0);
  EXPECT_EQ(four.elements, std::vector<float>(8, -1));
  EXPECT_EQ(mouth_gradient_mask(0, 90, 90, 10, 5, &three), -4);
}

}  // namespace
