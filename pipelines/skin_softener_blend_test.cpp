/*
 * Checks the blend's arithmetic on one pixel, its use with the photo as its own output, and the
 * narrowest output that it takes. The fixture holds the inputs and an output of one size, which
 * Blend hands to the pipeline.
 */
#include "pipelines/skin_softener_blend.h"

#include <gtest/gtest.h>

#include <cmath>

#include "pipelines/picture_testing.h"

namespace {

class SkinSoftenerBlend : public testing::Test {
 protected:
  static constexpr int kWidth = 21;

  int Blend(float scale_coarse, float scale_fine, buffer_t* to) {
    return skin_softener_blend(&coarse, &fine, &input, &mask, scale_coarse, scale_fine, to);
  }

  Picture<uint8_t> coarse{kWidth, 2, 3}, fine{kWidth, 2, 3}, input{kWidth, 2, 3}, output{kWidth, 2, 3};
  Picture<uint8_t> mask{kWidth, 2};
};

TEST_F(SkinSoftenerBlend, WorkedPixels) {
  // Halves round up: at a weight of 8192 a step of 1 gives (8192 + 8192) >> 14 = 1, and a step of
  // -1 gives 0. A mask of 128 at strength 0.5 weighs 4112, and 200 * 4112 / 16384 is 50.2.
  // Strengths of 9 and -1 act as 1 and 0, NaN as 0.
  const struct {
    uint8_t input, fine, coarse, mask;
    float scale_fine, scale_coarse;
    uint8_t output;
  } cases[] = {
      {100, 50, 200, 0, 1, 1, 100},    {100, 50, 200, 255, 1, 0, 50},    {100, 50, 200, 255, 1, 1, 200},
      {100, 50, 200, 255, 9, -1, 50},  {100, 50, 200, 255, NAN, 0, 100}, {0, 1, 1, 255, 0.5f, 0, 1},
      {1, 0, 0, 255, 0.5f, 0, 1},      {0, 200, 200, 128, 0.5f, 0, 50},  {250, 250, 255, 255, 0, 1, 255},
      {250, 100, 255, 255, 0, 1, 255},
  };
  for (const auto& [own, finely, coarsely, strength, scale_fine, scale_coarse, expected] : cases) {
    // The last column, row and channel, where the end of a vectorized row is handled.
    input(kWidth - 1, 1, 2) = own;
    fine(kWidth - 1, 1, 2) = finely;
    coarse(kWidth - 1, 1, 2) = coarsely;
    mask(kWidth - 1, 1) = strength;
    ASSERT_EQ(Blend(scale_coarse, scale_fine, &output), 0);
    EXPECT_EQ(output(kWidth - 1, 1, 2), expected) << int{own} << " " << int{finely} << " " << int{coarsely};
  }
}

TEST_F(SkinSoftenerBlend, WorksInPlace) {
  for (size_t i = 0; i < input.elements.size(); ++i) {
    input.elements[i] = i * 7, fine.elements[i] = i * 5, coarse.elements[i] = i * 3;
  }
  for (size_t i = 0; i < mask.elements.size(); ++i) mask.elements[i] = i * 11;
  // Has to run before the next call, which overwrites input.
  ASSERT_EQ(Blend(0.4f, 0.8f, &output), 0);
  ASSERT_EQ(Blend(0.4f, 0.8f, &input), 0);
  EXPECT_EQ(input.elements, output.elements);
}

TEST_F(SkinSoftenerBlend, TakesEightColumns) {
  output.extent[0] = 8;
  EXPECT_EQ(Blend(1, 1, &output), 0);
  // One column less than a vector of 8 needs; -4 is Halide's code for access out of bounds.
  output.extent[0] = 7;
  EXPECT_EQ(Blend(1, 1, &output), -4);
}

}  // namespace
