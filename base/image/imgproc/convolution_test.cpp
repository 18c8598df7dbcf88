/*
 * Checks the passes against a plain weighted sum, computed pixel by pixel in Convolved, on
 * repeatable noise whose region is smaller than its allocation. Whole passes are compared with
 * that definition, and banded ones with the whole ones, which they must match exactly. Further
 * tests cover the cut-off of bytes, sizes that don't fit, the number of jobs, the raw rows the
 * second separable step sees, and matrices.
 */
#include "base/image/imgproc/convolution.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "base/thread/pool_processor_testing.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

using testing::ElementsAre;

// The seed is fixed, so each run gets the same pixels. The top byte of the 32-bit state gives
// whole numbers from 0 to 255, which floats hold exactly.
PixelStorage Noise(int32_t width, int32_t height, int32_t channels) {
  PixelStorage image(width, height, channels, ElementType::kFloat);
  uint32_t noise = 1;
  for (int32_t r = 0; r < height; ++r) {
    for (int32_t i = 0; i < width * channels; ++i) {
      image.Pixel<float>(r, 0)[i] = (noise = noise * 1664525 + 1013904223) >> 24;
    }
  }
  return image;
}

// One output of a pass, by definition.
float Convolved(const PixelStorage& image, int32_t r, int32_t c, int32_t channel, Direction direction,
                const std::vector<float>& kernel, const ConvolutionSpec& spec) {
  const int32_t half = kernel.size() / 2, top = image.region().first_row, left = image.region().first_column;
  float sum = 0;
  for (int32_t t = spec.first_tap; t < static_cast<int32_t>(kernel.size()); t += spec.tap_step) {
    const int32_t row = direction == Direction::kVertical ? r - half + t : r;
    const int32_t column = direction == Direction::kHorizontal ? c - half + t : c;
    // Rows and columns count from the region, so the allocation begins at -top and -left. For the
    // region in the first test, rows run from -1 to 9 and columns from -2 to 10.
    sum += kernel[t] * image.Pixel<float>(std::clamp(row, -top, image.allocated_rows() - 1 - top),
                                          std::clamp(column, -left, image.allocated_columns() - 1 - left))[channel];
  }
  return sum;
}

TEST(Convolution, ComputesWhatIsDueAndNothingElse) {
  thread::PoolProcessor processor;
  PixelStorage image = Noise(13, 11, 2);
  // Leaves one row above, two columns on the left, one on the right and nothing below, so kernels
  // meet real pixels around the region as well as repeated edges.
  image.SetRegion({1, 10, 2, 11});
  const std::vector<float> symmetric = {0.1f, 0.2f, 0.3f, 0.4f, 0.3f, 0.2f, 0.1f}, skewed = {0.5f, 0.3f, 0.2f};
  const std::vector<float> long_one = GaussianKernel(21);
  const ConvolutionSpec specs[] = {
      {}, {0, 0, 0, 2, 1, 1}, {1, 1, 1, 2, 2, 2}, {0, 1, 0, 1, 2, 2}, {2, 0, 1, 3, 3, 1}, {0, 4, 0, 1, 3, 1}};
  for (const auto& kernel : {symmetric, skewed, long_one}) {
    for (const ConvolutionSpec& spec : specs) {
      for (const Direction direction : {Direction::kHorizontal, Direction::kVertical}) {
        const auto convolve = direction == Direction::kHorizontal
                                  ? static_cast<decltype(&ConvolveHorizontal)>(ConvolveHorizontal)
                                  : ConvolveVertical;
        PixelStorage whole, banded;
        // Pixels that aren't due are compared with 0 below, so both results have to start out as
        // zeros.
        for (PixelStorage* result : {&whole, &banded}) result->Allocate(10, 10, 2, ElementType::kFloat, true);
        ASSERT_TRUE(convolve(image, &whole, kernel, spec));
        const auto jobs = MakeConvolutionJobs(image, banded, direction, kernel, spec, 4);
        std::vector<thread::Job*> list;
        for (const auto& job : jobs) list.push_back(job.get());
        processor.Process(list);
        for (int32_t r = 0; r < 10; ++r) {
          for (int32_t c = 0; c < 10; ++c) {
            const bool is_due = r >= spec.start_row && (r - spec.start_row) % spec.row_step == 0 &&
                                c >= spec.start_column && (c - spec.start_column) % spec.column_step == 0;
            for (int32_t i = 0; i < 2; ++i) {
              const float expected = is_due ? Convolved(image, r, c, i, direction, kernel, spec) : 0;
              ASSERT_NEAR(whole.Pixel<float>(r, c)[i], expected, 1e-3) << r << ", " << c;
              // Exact, since bands add up the same pixels in the same way. The definition may
              // round differently, hence the tolerance above.
              ASSERT_EQ(banded.Pixel<float>(r, c)[i], whole.Pixel<float>(r, c)[i]) << r << ", " << c;
            }
          }
        }
      }
    }
  }
}

TEST(Convolution, CutsBytesOff) {
  uint8_t row[] = {0, 100, 0}, result[3];
  PixelStorage from, to;
  from.Init(3, 1, 1, ElementType::kUint8, row);
  to.Init(3, 1, 1, ElementType::kUint8, result);
  ASSERT_TRUE(ConvolveHorizontal(from, &to, std::vector<float>{0.25f, 0.5f, 0.25f}));
  EXPECT_THAT(result, ElementsAre(25, 50, 25));
  // Before the cut-off, the middle gives 100 * 5.559 = 555.9 and the right one 100 * -1 = -100, so
  // both ends of the byte range are met.
  ASSERT_TRUE(ConvolveHorizontal(from, &to, std::vector<float>{-1, 5.559f, 0}));
  EXPECT_THAT(result, ElementsAre(0, 255, 0));
  to.GrowRegion(0, 0, 0, -1);
  EXPECT_FALSE(ConvolveVertical(from, &to, std::vector<float>{1}));
}

TEST(Convolution, SplitsNoRow) {
  const PixelStorage image = Noise(5, 3, 1);
  // Four jobs for 3 rows come down to 3. The jobs are counted but not run, so one image can serve
  // as both sides.
  EXPECT_EQ(MakeConvolutionJobs(image, image, Direction::kVertical, std::vector<float>{1}, {}, 4).size(), 3u);
  EXPECT_EQ(MakeConvolutionJobs({}, {}, Direction::kVertical, std::vector<float>{1}, {}, 4).size(), 0u);
}

TEST(Convolution, SecondPassSeesRowsAroundTheRegionUnfiltered) {
  thread::PoolProcessor processor;
  PixelStorage image = Noise(9, 12, 1), result(9, 6, 1, ElementType::kFloat), banded(9, 6, 1, ElementType::kFloat);
  image.SetRegion({1, 6, 0, 8});
  const std::vector<float> x = {0.25f, 0.5f, 0.25f}, y = {0.1f, 0.2f, 0.4f, 0.2f, 0.1f};
  // Row by row: one above the region, which the topmost repeats, and two below.
  PixelStorage between(9, 9, 1, ElementType::kFloat), expected(9, 6, 1, ElementType::kFloat);
  image.ResetRegion();
  ASSERT_TRUE(image.CopyRegion({0, 0, 9, 9}, &between, 0, 0));
  image.SetRegion({1, 6, 0, 8}), between.SetRegion({1, 6, 0, 8});
  // Writes the region's six rows only. Rows 0, 7 and 8 of `between` stay as copied, so the
  // vertical pass gets them unfiltered.
  ASSERT_TRUE(ConvolveHorizontal(image, &between, x));
  ASSERT_TRUE(ConvolveVertical(between, &expected, y));

  ASSERT_TRUE(ConvolveSeparable(image, &result, x, y));
  // Next to a border between bands, rows must still count filtered. Only those outside the whole
  // region count raw.
  ASSERT_TRUE(ConvolveSeparableJobs(image, &banded, x, y, {4, &processor}));
  for (int32_t r = 0; r < 6; ++r) {
    for (int32_t c = 0; c < 9; ++c) {
      EXPECT_FLOAT_EQ(*result.Pixel<float>(r, c), *expected.Pixel<float>(r, c)) << r << ", " << c;
      EXPECT_EQ(*banded.Pixel<float>(r, c), *result.Pixel<float>(r, c)) << r << ", " << c;
    }
  }
}

TEST(Convolution, TakesMatricesToo) {
  MatrixMN dot(5, 5), along_rows, both, blurred, inner;
  dot.Zero();
  // Along the rows, row 2 becomes 0, 16, 32, 16, 0. Down the columns, 0.125 of that lands in rows
  // 1 and 3, and 0.75 stays. The kernels differ, so mixed-up directions would show.
  dot.Row(2)[2] = 64;
  const std::vector<float> x = {0.25f, 0.5f, 0.25f}, y = {0.125f, 0.75f, 0.125f};
  ASSERT_TRUE(ConvolveHorizontalMatrix(dot, &along_rows, x));
  ASSERT_TRUE(ConvolveVerticalMatrix(along_rows, &both, y));
  // Cuts off the first and last row and the first column, so row 0 of `inner` is row 1 of `both`
  // from column 1 on.
  both.GrowRegion(-1, -1, -1, 0);
  ASSERT_TRUE(both.CopyRegionTo(&inner));
  EXPECT_EQ(inner.allocated_columns(), 4);
  EXPECT_THAT(std::vector<float>(inner.Row(0), inner.Row(0) + 4), ElementsAre(2, 4, 2, 0));
  EXPECT_THAT(std::vector<float>(inner.Row(1), inner.Row(1) + 4), ElementsAre(12, 24, 12, 0));

  ASSERT_TRUE(SeparableBlurMatrix(dot, &blurred, 3));
  EXPECT_NEAR(blurred.Row(2)[2], 64 * 0.5220f * 0.5220f, 0.01f);
  EXPECT_NEAR(blurred.Row(1)[3], 64 * 0.2390f * 0.2390f, 0.01f);
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image::imgproc
