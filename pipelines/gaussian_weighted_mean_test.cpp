#include "pipelines/gaussian_weighted_mean.h"

#include <gtest/gtest.h>

#include <cmath>

#include "pipelines/picture_testing.h"

namespace {

TEST(GaussianWeightedMean, CountsTheCenterMost) {
  Picture<uint8_t> image(31, 20, 2);
  double weights = 0, sum = 0;
  for (int y = 0; y < 20; ++y) {
    for (int x = 0; x < 31; ++x) {
      image(x, y, 0) = x * y % 256, image(x, y, 1) = 255 - 8 * x;
      const double weight = std::exp(-std::pow((x - 12.5) / (31 / 4.0), 2) / 2 - std::pow((y - 3) / 5.0, 2) / 2);
      weights += weight;
      sum += weight * (image(x, y, 0) + image(x, y, 1)) / 2.0;
    }
  }
  Picture<float> mean(1);
  ASSERT_EQ(gaussian_weighted_mean(&image, 12.5f, 3, &mean), 0);
  EXPECT_NEAR(mean(0), sum / weights, 0.001);

  // So far away that nothing counts.
  ASSERT_EQ(gaussian_weighted_mean(&image, 1000, 3, &mean), 0);
  EXPECT_EQ(mean(0), 0);
}

TEST(GaussianWeightedMean, GivesOneNumber) {
  Picture<uint8_t> pixel(1);
  pixel(0) = 77;
  Picture<float> mean(1), two(2);
  ASSERT_EQ(gaussian_weighted_mean(&pixel, 0, 0, &mean), 0);
  EXPECT_EQ(mean(0), 77);
  EXPECT_EQ(gaussian_weighted_mean(&pixel, 0, 0, &two), -2);
}

}  // namespace
