#include "base/image/imgproc/gradient_attenuation.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "base/thread/pool_processor_testing.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

PixelStorage Bytes(int32_t rows, int32_t columns, const std::function<int(int32_t, int32_t)>& value) {
  PixelStorage image(columns, rows, 1, ElementType::kUint8);
  for (int32_t r = 0; r < rows; ++r) {
    for (int32_t c = 0; c < columns; ++c) *image.Pixel(r, c) = value(r, c);
  }
  return image;
}

TEST(GradientAttenuation, WeakensWhatExceedsTheMean) {
  // The gradients beside the step are twice the mean, as half of all pixels have none.
  const PixelStorage step = Bytes(4, 4, [](int32_t, int32_t c) { return c < 2 ? 50 : 150; });
  PixelStorage factors;
  ASSERT_TRUE(ComputeGradientAttenuation({&step, 0.5f, 0.75f, 2}, &factors));
  ASSERT_EQ(factors.columns(), 4);
  for (int32_t r = 0; r < 4; ++r) {
    EXPECT_EQ(*factors.Pixel<float>(r, 0), 1);
    EXPECT_NEAR(*factors.Pixel<float>(r, 1), std::pow(2 / 0.5, 0.75 - 1), 1e-5);
    EXPECT_EQ(*factors.Pixel<float>(r, 3), 1);
  }
}

TEST(GradientAttenuation, LeavesEqualGradientsAlone) {
  // Differences are one-sided at the edges, so a plain image is the only one whose gradients are all equal.
  const PixelStorage plain = Bytes(9, 40, [](int32_t, int32_t) { return 77; });
  PixelStorage factors;
  ASSERT_TRUE(ComputeGradientAttenuation({&plain, 1, 0.5f, 0}, &factors));
  for (int32_t c = 0; c < 40; ++c) EXPECT_EQ(*factors.Pixel<float>(4, c), 1);
}

TEST(GradientAttenuation, GivesTheSameOnAnyNumberOfCores) {
  thread::PoolProcessor processor;
  const PixelStorage rough = Bytes(90, 150, [](int32_t r, int32_t c) { return (37 * c + 91 * r + r * c) % 251; });
  PixelStorage alone, shared;
  ASSERT_TRUE(ComputeGradientAttenuation({&rough, 0.65f, 0.875f, 4}, &alone));
  ASSERT_TRUE(ComputeGradientAttenuation({&rough, 0.65f, 0.875f, 4}, &shared, {7, &processor}));
  for (int32_t i = 0; i < 90 * 150; ++i) ASSERT_EQ(alone.Pixel<float>(0, 0)[i], shared.Pixel<float>(0, 0)[i]) << i;
  EXPECT_FALSE(ComputeGradientAttenuation({&alone, 0.65f, 0.875f, 4}, &shared));
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image::imgproc
