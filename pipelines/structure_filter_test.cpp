#include "pipelines/structure_filter.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <functional>

#include "pipelines/picture_testing.h"

namespace {

using testing::ElementsAre;

Picture<uint8_t> Draw(int width, int height, const std::function<int(int x, int y, int c)>& value) {
  Picture<uint8_t> picture(width, height, 3);
  for (int c = 0; c < 3; ++c) {
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) picture(x, y, c) = value(x, y, c);
    }
  }
  return picture;
}

struct Strengths {
  float fill_light = 0, structure = 0, warmth = 0;
  bool preview = true, scurve = false;
};

Picture<uint8_t> Filter(Picture<uint8_t>& input, const Strengths& strengths, int mask = 255) {
  const int width = input.extent[0], height = input.extent[1];
  Picture<uint8_t> structure_mask(width, height), output(width, height, 3);
  std::fill_n(structure_mask.host, width * height, mask);
  EXPECT_EQ(structure_filter(&input, &structure_mask, strengths.fill_light, strengths.preview, strengths.scurve,
                             strengths.structure, strengths.warmth, &output),
            0);
  return output;
}

TEST(StructureFilter, ChangesNothingWithoutStrength) {
  auto input = Draw(256, 5, [](int x, int y, int c) { return x + 50 * y * c; });
  EXPECT_EQ(Filter(input, {}).elements, input.elements);
  EXPECT_EQ(Filter(input, {NAN, NAN, NAN, false, true}).elements, input.elements);
}

// A tone to the power of the channel's exponent, by way of a table that is coarse for dark ones. These lose part of the
// tint.
TEST(StructureFilter, WarmsAndCools) {
  struct {
    float warmth;
    double exponents[3], tint;
  } const cases[] = {{1, {0.70328, 1.19244, 1.69554}, 50705}, {-1, {1.77181, 1.04498, 0.73492}, 51709}};
  for (const auto& [warmth, exponents, tint] : cases) {
    auto input = Draw(256, 1, [](int x, int, int) { return x; });
    auto output = Filter(input, {0, 0, warmth});
    for (int x = 0; x < 256; ++x) {
      const double tone = x / 255.0, weight = tint / 65535 + (1 - tint / 65535) * tone;
      double powered[3], grey = 0;
      for (int c = 0; c < 3; ++c) grey += (powered[c] = std::pow(tone, exponents[c])) / 3;
      for (int c = 0; c < 3; ++c) {
        EXPECT_NEAR(output(x, 0, c), 255 * (grey + (powered[c] - grey) * weight), 2) << x << " " << c;
      }
    }
  }
}

TEST(StructureFilter, LightsUpWhatIsDark) {
  for (const int grey : {25, 60, 100, 160, 230}) {
    auto input = Draw(40, 30, [&](int, int, int) { return grey; });
    const double level = grey / 255.0, dark = 1 / (1 + 800 * level * level);
    const double power = std::pow((1 - std::cos(M_PI * level)) / 2, 0.4) + 1;
    const double lit = 1 - (1 - level) * (dark + power) / 2;
    // The local level is a mean of tones nearby, which tells most where the curve is steep.
    EXPECT_NEAR(Filter(input, {1})(20, 15, 1), 255 * lit, grey == 25 ? 8 : 1.5) << grey;
  }
}

// The pixels expected were worked out one by one, by a plain program that takes every step on its own.
TEST(StructureFilter, WorkedPixels) {
  struct {
    Strengths strengths;
    std::vector<int> pixels;
  } const cases[] = {
      {{0.8, 0, 0, true, false}, {66, 94, 120, 80, 103, 125, 177, 197, 217}},
      {{-0.5, 0, 0, true, true}, {28, 44, 61, 58, 77, 96, 176, 196, 216}},
      {{0, 1, 0, true, false}, {39, 64, 90, 43, 64, 84, 149, 177, 205}},
      {{0, 1, 0, false, false}, {34, 57, 81, 52, 74, 96, 149, 177, 205}},
      {{0, -1, 0, false, false}, {36, 55, 75, 73, 94, 115, 188, 206, 224}},
      {{0.6, 0.7, 0.5, false, true}, {62, 72, 85, 77, 82, 93, 167, 179, 199}},
  };
  auto input =
      Draw(48, 40, [](int x, int y, int c) { return x / 12 % 2 * 90 + y * 2 + 20 * c + (7 * x + 13 * y) % 5 * 8; });
  for (const auto& [strengths, pixels] : cases) {
    auto output = Filter(input, strengths);
    auto expected = pixels.begin();
    for (const auto& [x, y] : {std::pair(11, 7), {24, 20}, {47, 39}}) {
      for (int c = 0; c < 3; ++c) {
        EXPECT_NEAR(output(x, y, c), *expected++, 1) << strengths.fill_light << " " << strengths.structure;
      }
    }
  }
}

TEST(StructureFilter, BringsOutStructureOnlyWhereTheMaskLetsIt) {
  auto input = Draw(64, 48, [](int x, int y, int) { return (x + y) % 8 < 4 ? 110 : 140; });
  const auto contrast = [&](float structure, bool preview, int mask) {
    auto output = Filter(input, {0, structure, 0, preview}, mask);
    return output(30, 22, 1) - output(30, 26, 1);
  };
  const int before = input(30, 22, 1) - input(30, 26, 1);
  for (const bool preview : {true, false}) {
    EXPECT_EQ(contrast(1, preview, 0), before);
    EXPECT_GT(std::abs(contrast(1, preview, 255)), std::abs(before) * 1.3);
    EXPECT_LT(std::abs(contrast(-1, preview, 255)), std::abs(before) * 0.9);
  }
}

TEST(StructureFilter, TakesPartsOfAPictureAndRefusesTheRest) {
  struct {
    int code, input_width, first, width, channels;
  } const cases[] = {
      {0, 4, 0, 4, 3},     // the smallest
      {-4, 3, 0, 3, 3},    // too small
      {0, 20, 5, 4, 3},    // a part
      {-4, 20, 5, 3, 3},   // too small a part
      {-4, 20, 0, 21, 3},  // more than there is
      {-4, 20, 0, 20, 2}, {-2, 20, 0, 20, 4},
  };
  for (const auto& [code, input_width, first, width, channels] : cases) {
    Picture<uint8_t> input(input_width, 1, 3), structure_mask(30), output(width, 1, channels);
    structure_mask.stride[1] = 0;
    output.min[0] = first;
    EXPECT_EQ(structure_filter(&input, &structure_mask, 0.5, true, true, 0.5, 0, &output), code) << width;
  }
  buffer_t input, structure_mask;
  Picture<uint8_t> output(7, 6, 3);
  output.min[0] = 3;
  EXPECT_EQ(structure_filter(&input, &structure_mask, 0, true, true, 0, 0, &output), 0);
  EXPECT_THAT(input.min, ElementsAre(0, 0, 0, 0));
  EXPECT_THAT(input.extent, ElementsAre(10, 6, 3, 0));
  EXPECT_THAT(structure_mask.min, ElementsAre(3, 0, 0, 0));
  EXPECT_THAT(structure_mask.extent, ElementsAre(7, 6, 0, 0));
}

}  // namespace
