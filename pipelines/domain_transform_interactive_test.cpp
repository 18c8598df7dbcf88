#include "pipelines/domain_transform_interactive.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>

#include "pipelines/picture_testing.h"

namespace {

// Two noisy halves with an edge between them.
Picture<uint8_t> Halves(int width, int height) {
  Picture<uint8_t> picture(width, height, 3);
  for (int c = 0; c < 3; ++c) {
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) picture(x, y, c) = (x < width / 2 ? 60 : 180) + (x * 7 + y * 5 + c) % 9;
    }
  }
  return picture;
}

// Sweeps a line to and fro, in double precision.
void Sweep(double* line, int stride, int length, const double* weights) {
  for (int i = 1; i < length; ++i) line[i * stride] += weights[i] * (line[(i - 1) * stride] - line[i * stride]);
  for (int i = length - 2; i >= 0; --i) {
    line[i * stride] += weights[i + 1] * (line[(i + 1) * stride] - line[i * stride]);
  }
}

TEST(DomainTransformInteractive, SweepsRowsAndColumnsThreeTimes) {
  constexpr int kWidth = 45, kHeight = 19;
  constexpr double kRange = 0.6, kSpace = 9;
  Picture<uint8_t> input = Halves(kWidth, kHeight), output(kWidth, kHeight, 3);
  ASSERT_EQ(domain_transform_interactive(&input, kRange, kSpace, &output), 0);

  std::vector<double> expected(input.elements.begin(), input.elements.end());
  for (int i = 0; i < 3; ++i) {
    const double sigma = kSpace * std::sqrt(3) * std::pow(2, 2 - i) / std::sqrt(63);
    const auto weight = [&](int x, int y, int before_x, int before_y) {
      int difference = 0;
      for (int c = 0; c < 3; ++c) difference += std::abs(input(x, y, c) - input(before_x, before_y, c));
      return std::exp(-std::sqrt(2) / sigma * (1 + kSpace / kRange * difference / 255));
    };
    double weights[kWidth];
    for (int y = 0; y < kHeight; ++y) {
      for (int x = 1; x < kWidth; ++x) weights[x] = weight(x, y, x - 1, y);
      for (int c = 0; c < 3; ++c) Sweep(&expected[(c * kHeight + y) * kWidth], 1, kWidth, weights);
    }
    for (int x = 0; x < kWidth; ++x) {
      for (int y = 1; y < kHeight; ++y) weights[y] = weight(x, y, x, y - 1);
      for (int c = 0; c < 3; ++c) Sweep(&expected[c * kHeight * kWidth + x], kWidth, kHeight, weights);
    }
  }
  for (size_t i = 0; i < expected.size(); ++i) ASSERT_NEAR(output.elements[i], expected[i], 0.51) << i;
}

TEST(DomainTransformInteractive, SigmasAtTheirLeast) {
  Picture<uint8_t> input = Halves(20, 9), output(20, 9, 3);
  ASSERT_EQ(domain_transform_interactive(&input, 1, 0, &output), 0);
  EXPECT_EQ(output.elements, input.elements);
  ASSERT_EQ(domain_transform_interactive(&input, 0, 50, &output), 0);
  EXPECT_EQ(output.elements, input.elements);
}

TEST(DomainTransformInteractive, AWindowIsAPartOfTheWhole) {
  Picture<uint8_t> input = Halves(40, 30), whole(40, 30, 3), window(4, 4, 3);
  input.min[0] = whole.min[0] = 100;
  window.min[0] = 118, window.min[1] = 11;
  ASSERT_EQ(domain_transform_interactive(&input, 2, 20, &whole), 0);
  ASSERT_EQ(domain_transform_interactive(&input, 2, 20, &window), 0);
  for (int y = 11; y < 15; ++y) {
    for (int x = 118; x < 122; ++x) EXPECT_EQ(window(x, y, 1), whole(x, y, 1));
  }
  window.min[0] = 137;
  EXPECT_EQ(domain_transform_interactive(&input, 2, 20, &window), -4);
}

TEST(DomainTransformInteractive, Refuses) {
  const struct {
    int code, width, output_width, output_height, output_channels;
  } cases[] = {{0, 8, 4, 4, 3}, {-4, 7, 4, 4, 3}, {-4, 8, 3, 4, 3}, {-4, 8, 4, 3, 3}, {-2, 8, 4, 4, 4}};
  for (const auto& [code, width, output_width, output_height, output_channels] : cases) {
    Picture<uint8_t> input(width, 4, 3), output(output_width, output_height, output_channels);
    EXPECT_EQ(domain_transform_interactive(&input, 1, 1, &output), code) << width << " " << output_width;
  }
}

}  // namespace
