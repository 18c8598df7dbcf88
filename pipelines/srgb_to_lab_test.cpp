/*
 * Compares converted colours with expected values to within 0.0001, and checks that an output with
 * a fourth channel is refused with a logged reason.
 */
#include "pipelines/srgb_to_lab.h"

#include <gmock/gmock.h>

#include "pipelines/picture_testing.h"
#include "platform/linux/log_lines.h"

namespace {

TEST(SrgbToLab, ConvertsColors) {
  // 10 is the last code on the straight part of the sRGB curve, and dark enough for the line that
  // replaces the cube root. White is not quite neutral, since its weights times scale give 1.00003
  // for f_x but 1.000001 for f_y.
  const struct {
    uint8_t red, green, blue;
    float lightness, a, b;
  } cases[] = {{0, 0, 0, 0, 0, 0},
               {255, 255, 255, 100.00005f, 0.0047f, -0.0020f},
               {255, 0, 0, 53.2328f, 80.1098f, 67.2221f},
               {0, 0, 255, 32.3026f, 79.1958f, -107.8555f},
               {128, 128, 128, 53.5850f, 0.0028f, -0.0012f},
               {10, 10, 10, 2.7417f, 0.0003f, -0.0002f}};
  for (const auto& [red, green, blue, lightness, a, b] : cases) {
    Picture<uint8_t> pixel(1, 1, 3);
    Picture<float> lab(1, 1, 3);
    pixel(0, 0, 0) = red, pixel(0, 0, 1) = green, pixel(0, 0, 2) = blue;
    ASSERT_EQ(srgb_to_lab(&pixel, &lab), 0);
    EXPECT_NEAR(lab(0, 0, 0), lightness, 1e-4);
    EXPECT_NEAR(lab(0, 0, 1), a, 1e-4);
    EXPECT_NEAR(lab(0, 0, 2), b, 1e-4);
  }
}

TEST(SrgbToLab, WritesThreeChannels) {
  Picture<uint8_t> input(4, 4, 3);
  Picture<float> lab(4, 4, 4);
  // Takes out earlier lines, so that the check below finds those of this call alone.
  TakeLogLines();
  EXPECT_EQ(srgb_to_lab(&input, &lab), -2);
  EXPECT_THAT(TakeLogLines(), testing::ElementsAre("4 halide Bounds given for c in f1 (from 0 to 2) do not cover "
                                                   "required region (from 0 to 3)"));
}

}  // namespace
