/*
 * Tests the estimate on small striped pictures of known hue, saturation and position, and the hue
 * matrices by what they do to single colours. Estimate takes a picture through the whole path,
 * from conversion over statistics to parameters; Apply multiplies a colour by one matrix of a
 * result.
 */
#include "editing/auto_enhance/halide/selective_color_pop_parameter_estimation.h"

#include <gtest/gtest.h>

#include <vector>

namespace brisel_editing_auto_enhance_halide {
namespace {

struct Color {
  uint8_t red, green, blue;
};
constexpr Color kBlueSky = {80, 110, 200}, kFoliage = {170, 200, 80}, kBrick = {200, 80, 80};  // saturation 0.6
// The vivid blue has saturation 1. The glaring one has the sky's hue and saturation, but its value
// of 255 lies beyond the brightest that is counted.
constexpr Color kVividBlue = {0, 50, 200}, kGlaringBlue = {102, 140, 255}, kGrey = {128, 128, 128};

// Ten rows of brick, some of them of another colour.
AutoEnhancePipelineParams Estimate(Color color, int first_row, int end_row, int level, Color background = kBrick) {
  AlignedImageBuffer image;
  EXPECT_TRUE(image.InitFromDimensions(9, 10, 3, 1, 32));
  const buffer_t& pixels = *image.buffer();
  for (int y = 0; y < 10; ++y) {
    const Color& row_color = y >= first_row && y < end_row ? color : background;
    const uint8_t channels[] = {row_color.red, row_color.green, row_color.blue};
    for (int c = 0; c < 3; ++c) std::fill_n(pixels.host + y * pixels.stride[1] + c * pixels.stride[2], 9, channels[c]);
  }
  HueStatistics hues;
  // Unequal strips show whether rows are counted on across them: row 0 of the second has to count
  // as row 4, or the mean row and with it the sky's factor would be off.
  const int strips[][2] = {{0, 4}, {4, 10}};
  for (const auto& [first, end] : strips) {
    buffer_t strip = pixels;
    strip.host += first * strip.stride[1];
    strip.extent[1] = end - first;
    PerceptualHSV planes;
    EXPECT_TRUE(planes.Init(&strip));
    hues.Add(planes);
  }
  AutoEnhancePipelineParams params;
  // A leftover that the estimate has to replace, not append to.
  params.hsv_params = {5};
  EXPECT_TRUE(EstimateSelectiveColorPopParams(hues, level, &params));
  return params;
}

TEST(SelectiveColorPop, LiftsDullSkiesAndFoliage) {
  // Three rows of ten are a share of 0.3, enough for full weight, and brick is as saturated as the
  // sky, so nothing restrains the factor: 0.99 / 0.6 = 1.65. In rows 3 to 5 the mean row is 0.4,
  // which leaves (0.5 - 0.4) / 0.15 = 2/3 of the gain. The vivid blue has its mean row at 0.55 and
  // a factor below 1; were the remainder not clamped at 0, two negative numbers would multiply to
  // a gain.
  const struct {
    const char* what;
    AutoEnhancePipelineParams params;
    float sky_factor, foliage_factor;
  } cases[] = {
      {"sky", Estimate(kBlueSky, 0, 3, 1), 0.99f / 0.6f, 1},
      {"sky, level 2", Estimate(kBlueSky, 0, 3, 2), 1.2f / 0.6f, 1},
      {"foliage", Estimate(kFoliage, 7, 10, 1), 1, 0.99f / 0.6f},
      {"foliage, level 2", Estimate(kFoliage, 7, 10, 2), 1, 1.3f / 0.6f},
      {"sky a third of the way to where it ends", Estimate(kBlueSky, 3, 6, 1), 1 + 0.65f * 2 / 3, 1},
      {"blue ground", Estimate(kBlueSky, 7, 10, 1), 1, 1},
      {"a vivid blue just below the sky", Estimate(kVividBlue, 5, 7, 1), 1, 1},
      {"too little of it", Estimate(kBlueSky, 0, 1, 1), 1, 1},
      {"too bright to tell", Estimate(kGlaringBlue, 0, 3, 1), 1, 1},
      {"a picture without other colours", Estimate(kBlueSky, 0, 3, 1, kGrey), 1, 1},
      {"black", Estimate({0, 0, 0}, 0, 10, 1), 1, 1},
  };
  for (const auto& [what, params, sky_factor, foliage_factor] : cases) {
    SCOPED_TRACE(what);
    ASSERT_EQ(params.hsv_params.size(), 2u * kHSVParamsSize);
    // Sky comes first, foliage second, with the saturation factor at index 1 of each set. Computed
    // factors below 1 are stored as 1.
    EXPECT_NEAR(params.hsv_params[1], sky_factor, 2e-3);
    EXPECT_NEAR(params.hsv_params[kHSVParamsSize + 1], foliage_factor, 2e-3);
    EXPECT_EQ(params.selective_color_pop_strength, sky_factor > 1 || foliage_factor > 1 ? 0.5f : 0);
  }
}

TEST(SelectiveColorPop, NeedsALevelAndAnImage) {
  AutoEnhancePipelineParams params;
  params.hsv_params = {5};
  params.selective_color_pop_strength = 1;
  // The failure must still clear what an earlier estimate left, so that no stale strength is
  // applied.
  EXPECT_FALSE(EstimateSelectiveColorPopParams({}, 0, &params));
  EXPECT_TRUE(params.hsv_params.empty());
  EXPECT_EQ(params.selective_color_pop_strength, 0);
  const buffer_t nothing = {};
  EXPECT_FALSE(PerceptualHSV().Init(&nothing));
}

// What the matrix makes of a colour.
std::vector<float> Apply(const buffer_t& matrices, int sector, const std::vector<float>& rgb) {
  std::vector<float> changed;
  const auto at = [&](int row, int column) {
    return reinterpret_cast<const float*>(
        matrices.host)[row + column * matrices.stride[1] + sector * matrices.stride[2]];
  };
  for (int row = 0; row < 3; ++row) {
    changed.push_back(at(row, 0) * rgb[0] + at(row, 1) * rgb[1] + at(row, 2) * rgb[2] + at(row, 3));
  }
  return changed;
}

TEST(HueMatrices, TurnSaturateAndLighten) {
  // A turn by 120 degrees hands each channel's value to the next. Saturation scales the distance
  // from the channels' mean: with factor 2 and mean 0.5, 0.4 becomes 0.3. Value scales from black,
  // which therefore stays put.
  const struct {
    float rotation, saturation, value;
    std::vector<float> color, expected;
  } cases[] = {
      {0, 1, 1, {0.2f, 0.5f, 0.9f}, {0.2f, 0.5f, 0.9f}}, {120, 1, 1, {0.9f, 0.1f, 0.2f}, {0.2f, 0.9f, 0.1f}},
      {0, 0, 1, {0.3f, 0.6f, 0.9f}, {0.6f, 0.6f, 0.6f}}, {0, 2, 1, {0.4f, 0.5f, 0.6f}, {0.3f, 0.5f, 0.7f}},
      {0, 1, 0.5f, {1, 1, 1}, {0.5f, 0.5f, 0.5f}},       {0, 1, 0.5f, {0, 0, 0}, {0, 0, 0}},
  };
  constexpr int kCount = sizeof(cases) / sizeof(cases[0]);
  AlignedImageBuffer inputs, result;
  ASSERT_TRUE(result.InitFromDimensions(4, 4, kCount, 4, 32));
  // Without memory this is a size query: it comes back as 3 floats by kCount rows, from which the
  // real inputs are allocated.
  buffer_t question = {};
  ASSERT_EQ(ComputeHueMatrices(&question, result.buffer()), 0);
  ASSERT_TRUE(inputs.InitFromDimensions(question.extent[0], question.extent[1], 1, question.elem_size, 32));
  for (int i = 0; i < kCount; ++i) {
    float* row = reinterpret_cast<float*>(inputs.buffer()->host) + i * inputs.buffer()->stride[1];
    row[0] = cases[i].rotation, row[1] = cases[i].saturation, row[2] = cases[i].value;
  }
  ASSERT_EQ(ComputeHueMatrices(inputs.buffer(), result.buffer()), 0);
  for (int i = 0; i < kCount; ++i) {
    const std::vector<float> color = Apply(*result.buffer(), i, cases[i].color);
    for (int c = 0; c < 3; ++c) EXPECT_NEAR(color[c], cases[i].expected[c], 1e-6) << i << " " << c;
  }

  // Now the inputs have one row more than the result has planes, which must be refused before
  // anything is written past the end.
  ASSERT_TRUE(result.InitFromDimensions(4, 4, kCount - 1, 4, 32));
  EXPECT_NE(ComputeHueMatrices(inputs.buffer(), result.buffer()), 0);
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
