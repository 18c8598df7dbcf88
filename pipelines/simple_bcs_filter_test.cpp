/*
 * Runs the filter on single pixels with results worked by hand, then on outputs narrower than the
 * 16 columns in which luminance is computed.
 */
#include "pipelines/simple_bcs_filter.h"

#include <gmock/gmock.h>

#include "pipelines/picture_testing.h"

namespace {

using testing::ElementsAre;

// The defaults change nothing, so a case names just the strengths up to the last one it needs. The
// order of the fields matters to the braces below.
struct Strengths {
  float brightness = 0, contrast = 0, red_saturation_scale = 1, saturation = 0;
};

int Adjust(buffer_t* input, const Strengths& with, buffer_t* output) {
  return simple_bcs_filter(input, with.brightness, with.contrast, with.red_saturation_scale, with.saturation, output);
}

TEST(SimpleBcsFilter, WorkedPixels) {
  // Brightness -1 takes 128 to 0.95 * 128 / 255 = 0.477, then to 1 - 0.523^(1/3) = 0.194, which is
  // 49.5 of 255 and rounds to 50.
  const struct {
    Strengths strengths;
    uint8_t from[3], to[3];
  } cases[] = {
      {{}, {200, 7, 99}, {200, 7, 99}},
      // Without saturation, the pixel's luminance.
      {{0, 0, 1, -1}, {255, 0, 0}, {76, 76, 76}},
      {{0, 0, 1, -1}, {0, 255, 0}, {150, 150, 150}},
      {{0, 0, 1, -1}, {1, 0, 0}, {1, 1, 1}},
      // Green and blue go 1.663 times as far from the luminance of 126.5; red stays.
      {{0, 0, 0, 0.7f}, {200, 100, 70}, {200, 82, 33}},
      // 1 - (1 - 0.95 x)^(1/3)
      {{-1}, {64, 64, 64}, {22, 22, 22}},
      {{-1}, {128, 128, 128}, {50, 50, 50}},
      {{-1}, {255, 255, 255}, {161, 161, 161}},
      // An S-curve: the middle stays, the rest moves away from it.
      {{0, 1}, {64, 64, 64}, {28, 28, 28}},
      {{0, 1}, {191, 191, 191}, {227, 227, 227}},
  };
  // Sixteen columns are the fewest that the luminance accepts; the pixel under test is the last.
  Picture<uint8_t> input(16, 1, 3), output(16, 1, 3);
  for (const auto& [strengths, from, to] : cases) {
    for (int c = 0; c < 3; ++c) input(15, 0, c) = from[c];
    ASSERT_EQ(Adjust(&input, strengths, &output), 0);
    EXPECT_THAT(to, ElementsAre(output(15, 0, 0), output(15, 0, 1), output(15, 0, 2)));
  }
}

TEST(SimpleBcsFilter, NarrowOutputsNeedSixteenColumnsOfTheInput) {
  Picture<uint8_t> input(20, 1, 3), output(3, 1, 3);
  input(17, 0, 1) = 55;
  // Columns 15 to 17 make the filter read 2 to 17, which the input has.
  output.min[0] = 15;
  EXPECT_EQ(Adjust(&input, {}, &output), 0);
  EXPECT_EQ(output(17, 0, 1), 55);
  // Columns 0 to 2 would need -13 to 2.
  output.min[0] = 0;
  EXPECT_EQ(Adjust(&input, {}, &output), -4);
}

}  // namespace
