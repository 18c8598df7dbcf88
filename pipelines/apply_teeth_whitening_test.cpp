#include "pipelines/apply_teeth_whitening.h"

#include <gmock/gmock.h>

#include <array>

#include "pipelines/picture_testing.h"

namespace {

using Color = std::array<uint8_t, 3>;

TEST(ApplyTeethWhitening, TakesColorOut) {
  const struct {
    Color from;
    uint8_t mask;
    float strength;
    Color to;
  } cases[] = {{{200, 100, 50}, 255, 1, {204, 204, 204}},   {{200, 100, 50}, 128, 1, {204, 153, 128}},
               {{200, 100, 50}, 128, 0.5f, {202, 126, 89}}, {{200, 100, 50}, 128, 0, {200, 100, 50}},
               {{200, 100, 50}, 0, 1, {200, 100, 50}},      {{50, 100, 200}, 128, 1, {128, 153, 204}},
               {{100, 200, 50}, 128, 1, {153, 204, 128}},   {{90, 80, 70}, 1, 1, {92, 82, 71}},
               {{250, 240, 230}, 255, 1, {255, 255, 255}},  {{0, 0, 0}, 255, 1, {0, 0, 0}}};
  for (const int width : {4, 37}) {
    for (const auto& [from, weight, strength, to] : cases) {
      // Only the last column of the second row has teeth.
      Picture<uint8_t> input(width, 3, 3), mask(width, 3), output(width, 3, 3);
      for (int c = 0; c < 3; ++c) std::fill_n(&input(0, 0, c), width * 3, from[c]);
      mask(width - 1, 1) = weight;
      ASSERT_EQ(apply_teeth_whitening(&input, &mask, strength, &output), 0);
      for (int c = 0; c < 3; ++c) {
        EXPECT_EQ(output(width - 1, 1, c), to[c]) << int{from[0]} << " with " << int{weight};
        output(width - 1, 1, c) = from[c];
      }
      EXPECT_EQ(output.elements, input.elements);
    }
  }
}

TEST(ApplyTeethWhitening, Refusals) {
  Picture<uint8_t> input(8, 3, 3), mask(8, 3), narrow(3, 3, 3), four(8, 3, 4);
  EXPECT_EQ(apply_teeth_whitening(&input, &mask, 1.5f, &input), -10);
  EXPECT_EQ(apply_teeth_whitening(&input, &mask, -0.25f, &input), -9);
  EXPECT_EQ(apply_teeth_whitening(&input, &mask, 1, &narrow), -4);
  EXPECT_EQ(apply_teeth_whitening(&input, &mask, 1, &four), -2);
}

}  // namespace
