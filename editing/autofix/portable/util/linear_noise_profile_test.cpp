#include "editing/autofix/portable/util/linear_noise_profile.h"

#include <gtest/gtest.h>

#include <limits>
#include <utility>

#include "editing/autofix/portable/util/draw_image_testing.h"

namespace brisel_editing_autofix {
namespace {

using brisel_editing_signals::LinearNoiseFeature;
using brisel_editing_signals::LinearNoiseProfile;

constexpr float kNoLevel = std::numeric_limits<float>::max();

// One more or less than the grey, in turn.
Picture<uint8_t> Checkerboard(int width, int height, int grey) {
  return DrawImage(width, height, [=](int x, int y) {
    const int value = grey + ((x + y) % 2 ? 1 : -1);
    return Color{value, value, value};
  });
}

TEST(LinearNoiseProfile, PlacesTheGrid) {
  struct {
    int width, height, points;
    float x, y;  // the first point, in pixels
  } const cases[] = {{22, 22, 100, 6, 6}, {640, 480, 88, 158, 9}, {1811, 72, 54, 905, 9}};
  for (const auto& [width, height, points, x, y] : cases) {
    LinearNoiseProfile profile;
    ASSERT_TRUE(ComputeLinearNoiseProfileWithDefaults(Checkerboard(width, height, 120), &profile)) << width;
    EXPECT_EQ(profile.feature_size(), points) << width;
    EXPECT_FLOAT_EQ(profile.feature(0).x() * width, x);
    EXPECT_FLOAT_EQ(profile.feature(0).y() * height, y);
  }
  LinearNoiseProfile profile;
  for (const auto& [width, height] : {std::pair(21, 21), {12, 500}, {500, 11}, {1, 1}}) {
    EXPECT_FALSE(ComputeLinearNoiseProfileWithDefaults(Checkerboard(width, height, 120), &profile)) << width;
  }
}

TEST(LinearNoiseProfile, SeesNoNoiseInAnEvenRamp) {
  const auto ramp = DrawImage(100, 100, [](int x, int y) { return Color{50 + x, 60 + y, 40 + x}; });
  LinearNoiseProfile profile;
  ASSERT_TRUE(ComputeLinearNoiseProfileWithDefaults(ramp, &profile));
  EXPECT_EQ(profile.feature_size(), 0);
  EXPECT_EQ(profile.noise_level(), -1);
  EXPECT_EQ(profile.dark_noise_level(), kNoLevel);
}

TEST(LinearNoiseProfile, MeasuresNoiseByBrightness) {
  struct {
    int grey;
    LinearNoiseFeature::IntensityClass intensity;
  } const cases[] = {{40, LinearNoiseFeature::INTENSITY_CLASS_DARK},
                     {128, LinearNoiseFeature::INTENSITY_CLASS_MIDTONE},
                     {200, LinearNoiseFeature::INTENSITY_CLASS_BRIGHT}};
  for (const auto& [grey, intensity] : cases) {
    LinearNoiseProfile profile;
    ASSERT_TRUE(ComputeLinearNoiseProfileWithDefaults(Checkerboard(200, 200, grey), &profile));
    const float levels[] = {profile.dark_noise_level(), profile.midtone_noise_level(), profile.bright_noise_level()};
    for (int i = 0; i < 3; ++i) EXPECT_EQ(levels[i] != kNoLevel, i + 1 == intensity) << grey;
    EXPECT_EQ(profile.feature(0).intensity_class(), intensity);
    // The deviation is 1, and the further neighbours count less.
    EXPECT_GT(profile.noise_level(), 0.3f);
    EXPECT_LT(profile.noise_level(), 0.7f);
  }
  // Almost white is clipped.
  LinearNoiseProfile profile;
  ASSERT_TRUE(ComputeLinearNoiseProfileWithDefaults(Checkerboard(200, 200, 252), &profile));
  EXPECT_EQ(profile.noise_level(), -1);
}

}  // namespace
}  // namespace brisel_editing_autofix
