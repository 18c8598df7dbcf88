#include "filtering/filter/tone_match.h"

#include <gtest/gtest.h>

namespace brisel_mobile_tamm::filtering::filter {
namespace {

TEST(ToneMatch, FindsTheCurveBetweenTwoPictures) {
  base::image::ImageHistogram before, after;
  for (int i = 0; i < 256; ++i) {
    before.red[i] = before.green[i] = before.blue[i] = 10;
    after.red[i / 2 + 64] += 10;
    after.green[i] = after.blue[i] = 10;
  }
  const auto curve = ToneMatch(before, after);
  ASSERT_TRUE(curve);
  EXPECT_NEAR((*curve)[128][0], 128, 2);
  EXPECT_NEAR((*curve)[60][0], 94, 4);
  EXPECT_NEAR((*curve)[60][1], 60, 1);
  EXPECT_FALSE(ToneMatch(before, before));

  // The brightest level that there is counts too.
  base::image::ImageHistogram light, dim;
  light.red[245] = light.green[245] = light.blue[245] = 10;
  dim.red[100] = dim.green[100] = dim.blue[100] = 10;
  EXPECT_TRUE(ToneMatch(light, dim));
}

TEST(ToneMatch, FillsGaps) {
  std::array<float, 256> curve;
  curve.fill(-1);
  FillCurveGaps(-1, &curve);
  EXPECT_EQ(curve[100], -1);
  curve[1] = 2;
  curve[4] = 8;
  FillCurveGaps(-1, &curve);
  EXPECT_EQ(curve[0], 2);
  EXPECT_EQ(curve[2], 4);
  EXPECT_EQ(curve[3], 6);
  EXPECT_EQ(curve[255], 8);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
