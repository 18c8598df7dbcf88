#include "base/image/histogram.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/image/image_testing.h"

namespace brisel_mobile_tamm::base::image {
namespace {

TEST(ImageHistogram, CountsEveryChannel) {
  const ImageHistogram histogram = ComputeImageHistogram(*MakeImage(5, 3, [](int x, int) {
    return x == 4 ? 0xFFFFFFFF : 0xFF0000FF;  // red but for a white column
  }));
  EXPECT_EQ(histogram.red[255], 15u);
  EXPECT_EQ(histogram.green[0], 12u);
  EXPECT_EQ(histogram.blue[255], 3u);
  EXPECT_EQ(histogram.luma[(306 * 255 + 512) >> 10], 12u);
  EXPECT_EQ(histogram.luma[255], 3u);

  ImageHistogram other = histogram;
  other.luma[3] = other.width = 1;
  EXPECT_TRUE(HistogramsEqual(histogram, other));
  other.blue[3] = 1;
  EXPECT_FALSE(HistogramsEqual(histogram, other));
}

TEST(ImageHistogram, SmoothsRoundingUp) {
  ImageHistogram histogram;
  histogram.red[0] = 8;
  histogram.blue.fill(7);
  SmoothImageHistogram(&histogram);
  for (int i = 0; i < 5; ++i) EXPECT_GT(histogram.red[i], 0u);
  EXPECT_EQ(histogram.red[200], 0u);
  EXPECT_EQ(histogram.green[0], 0u);
  EXPECT_EQ(histogram.blue[0], 7u);
}

TEST(ImageHistogram, ShowsANegativeMirrored) {
  const auto smoothed = [](uint32_t negative) {
    ImageHistogram histogram =
        ComputeImageHistogram(*MakeImage(40, 30, [&](int x, int y) { return (x < 9 ? 0 : x * y) ^ negative; }));
    SmoothImageHistogram(&histogram);
    return histogram;
  };
  ImageHistogram negative = smoothed(0xFF);
  std::reverse(negative.red.begin(), negative.red.end());
  EXPECT_EQ(negative.red, smoothed(0).red);
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image
