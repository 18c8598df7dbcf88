/*
 * Checks the fast pyramid in two ways: against PlainPyramid, a slow version in double precision
 * that spells out each step, and by its purpose, recovering an image from its gradients. Draw
 * makes inputs with the border of zeros that Convolve asks for.
 */
#include "base/image/imgproc/conv_pyramid.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <tuple>
#include <vector>

#include "base/thread/pool_processor_testing.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

// The matrix is made with its border inside the region, narrowed so that row 0 is the first drawn
// one, and reset at the end. The result therefore has 2 * border more rows and columns than asked
// for.
MatrixMN Draw(int32_t rows, int32_t columns, int32_t border, const std::function<float(int32_t, int32_t)>& value) {
  MatrixMN matrix;
  matrix.Init(rows, columns, nullptr, 0, false, {kConstantBorder, border});
  matrix.GrowRegion(-border, -border, -border, -border);
  for (int32_t r = 0; r < rows; ++r) {
    for (int32_t c = 0; c < columns; ++c) matrix.Row(r)[c] = value(r, c);
  }
  matrix.ResetRegion();
  return matrix;
}

// 1000 / 8 = 125 lies between 2^6 and 2^7 and gives 7, as does 1024 / 8 = 128 exactly. 8 / 8 would
// need no halving, but one level is the least, also for size 0.
TEST(PyramidLevelCount, HalvesUntilTheCutoff) {
  EXPECT_EQ(PyramidLevelCount(1000, 0), 10);
  EXPECT_EQ(PyramidLevelCount(1000, 3), 7);
  EXPECT_EQ(PyramidLevelCount(1024, 3), 7);
  EXPECT_EQ(PyramidLevelCount(1, 0), 1);
  EXPECT_EQ(PyramidLevelCount(8, 3), 1);
  EXPECT_EQ(PyramidLevelCount(0, 3), 1);
}

// Convolves whole images with kernels that are written out, zeros between samples included.
class PlainPyramid {
 public:
  using Image = std::vector<std::vector<double>>;

  static Image Convolve(const Image& image, const std::vector<float>& kernel) {
    const int rows = image.size(), columns = image[0].size(), half = kernel.size() / 2;
    Image result(rows, std::vector<double>(columns));
    for (int r = 0; r < rows; ++r) {
      for (int c = 0; c < columns; ++c) {
        for (int i = -half; i <= half; ++i) {
          for (int j = -half; j <= half; ++j) {
            // Skipping a place outside the image is the same as reading 0 there.
            if (r + i < 0 || r + i >= rows || c + j < 0 || c + j >= columns) continue;
            result[r][c] += image[r + i][c + j] * kernel[half + i] * kernel[half + j];
          }
        }
      }
    }
    return result;
  }

  // Calls itself for the halved level until one is left. The frame is the length of the longest
  // kernel in the test's parameters, 7, and must match the one the pyramid uses or the edges would
  // differ.
  static Image Solve(const Image& level, int levels, const ConvPyrParams& params) {
    constexpr int kFrame = 7;
    Image sum = Convolve(level, params.g);
    if (levels == 1) return sum;
    const int rows = level.size() / 2, columns = level[0].size() / 2;
    const Image smooth = Convolve(level, params.h1);
    Image next(rows + 2 * kFrame, std::vector<double>(columns + 2 * kFrame));
    for (int r = 0; r < rows; ++r) {
      for (int c = 0; c < columns; ++c) next[r + kFrame][c + kFrame] = smooth[2 * r][2 * c];
    }
    next = Solve(next, levels - 1, params);
    Image up(level.size(), std::vector<double>(level[0].size()));
    for (int r = 0; r < rows; ++r) {
      // Drops the frame and spreads the samples to even places; the zeros between them are then
      // filled by the convolution with h2.
      for (int c = 0; c < columns; ++c) up[2 * r][2 * c] = next[r + kFrame][c + kFrame];
    }
    up = Convolve(up, params.h2);
    for (size_t r = 0; r < sum.size(); ++r) {
      for (size_t c = 0; c < sum[r].size(); ++c) sum[r][c] += up[r][c];
    }
    return sum;
  }
};

TEST(ConvPyr, IsWhatItsKernelsMakeOfEachLevel) {
  const ConvPyrParamsGradInt params;
  thread::PoolProcessor processor;
  // Odd and even sizes with 3, 4, 1 and 1 levels: 50 / 8 needs three halvings by the logarithm, 20
  // / 2 four, and 40 / 64 is already below one.
  const std::tuple<int, int, int> cases[] = {{37, 50, 3}, {20, 8, 1}, {1, 1, 0}, {5, 40, 6}};
  for (const auto& [rows, columns, cutoff] : cases) {
    const auto noise = [](int32_t r, int32_t c) { return (37 * r + 91 * c + r * c) % 23 - 11.0f; };
    // The ring is the padding that Convolve takes off its input, so the plain version starts with
    // 11 - 3 = 8 zeros on each side.
    constexpr int kBorder = 11, kRing = 3;
    const MatrixMN input = Draw(rows, columns, kBorder, noise);
    PlainPyramid::Image level(rows + 2 * (kBorder - kRing), std::vector<double>(columns + 2 * (kBorder - kRing)));
    for (int r = 0; r < rows; ++r) {
      for (int c = 0; c < columns; ++c) level[r + kBorder - kRing][c + kBorder - kRing] = noise(r, c);
    }
    const auto expected = PlainPyramid::Solve(level, PyramidLevelCount(std::max(rows, columns), cutoff), params);
    // Once without a processor and once split up; both must agree with the same expectation. The
    // tolerance covers float against double.
    for (const thread::Parallel& parallel : {thread::Parallel{}, {7, &processor}}) {
      MatrixMN output(rows, columns);
      ASSERT_TRUE(ConvPyrDefaultImpl(params, cutoff, parallel).Convolve(input, &output));
      for (int r = 0; r < rows; ++r) {
        for (int c = 0; c < columns; ++c) {
          ASSERT_NEAR(output.Row(r)[c], expected[r + kBorder - kRing][c + kBorder - kRing], 2e-4)
              << rows << " x " << columns << " at " << r << ", " << c;
        }
      }
    }
  }
  // The borders add up to 8 - 4 = 4, less than twice the padding of 3, so the call has to fail.
  MatrixMN tight(4, 4);
  EXPECT_FALSE(ConvPyrDefaultImpl(params, 3, {}).Convolve(MatrixMN(8, 8), &tight));
}

TEST(ConvPyr, PutsGradientsTogetherAgain) {
  const int rows = 150, columns = 200;
  const auto hills = [](int r, int c) { return std::sin(c * 0.05f) * std::cos(r * 0.04f) + 0.3f * std::sin(c * 0.4f); };
  // Sums the differences to the neighbours that exist. Leaving out the missing ones means nothing
  // flows over the edge, and the values add up to 0 over the image apart from rounding.
  const MatrixMN divergence = Draw(rows, columns, 11, [&](int r, int c) {
    const float here = hills(r, c);
    return (c > 0 ? here - hills(r, c - 1) : 0) + (c + 1 < columns ? here - hills(r, c + 1) : 0) +
           (r > 0 ? here - hills(r - 1, c) : 0) + (r + 1 < rows ? here - hills(r + 1, c) : 0);
  });
  MatrixMN solution(rows, columns);
  ASSERT_TRUE(ConvPyrDefaultImpl(ConvPyrParamsGradInt(), 3, {}).Convolve(divergence, &solution));
  // But for a constant, and a little for the approximation.
  double mean = 0, error = 0, spread = 0;
  const auto for_each = [&](const auto& visit) {
    for (int r = 0; r < rows; ++r) {
      for (int c = 0; c < columns; ++c) visit(solution.Row(r)[c], hills(r, c));
    }
  };
  // Gradients say nothing of the overall height, so the mean difference is found in a pass of its
  // own before errors are measured against it.
  for_each([&](double solved, double true_value) { mean += (solved - true_value) / (rows * columns); });
  for_each([&](double solved, double true_value) {
    error += std::pow(solved - true_value - mean, 2);
    spread += std::pow(true_value, 2);
  });
  // The root mean square error must stay below 30 percent of that of the hills themselves.
  EXPECT_LT(std::sqrt(error / spread), 0.3);
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image::imgproc
