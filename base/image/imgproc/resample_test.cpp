/*
 * Tests of resizing, tiling, halving and matrix sampling. Small inputs are checked against values
 * worked out by hand, larger ones against a second way to the same result: tiles against the whole
 * image, and halving against a full convolution of which every second pixel is taken.
 */
#include "base/image/imgproc/resample.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "base/image/imgproc/convolution.h"
#include "base/image/imgproc/imgproc_testing.h"
#include "base/thread/pool_processor_testing.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

using testing::ElementsAre;

// At scale 2 the places are 0, 0.5, 1, 1.5, 2 and 2.5. The last is moved back to 2, hence 200
// twice; kNearest rounds 0.5 up to pixel 1.
TEST(Resample, PutsTheFirstPixelsOnEachOther) {
  uint8_t row[] = {0, 100, 200};
  PixelStorage from, to;
  from.Init(3, 1, 1, ElementType::kUint8, row);
  ASSERT_TRUE(ResizePixelStorage(from, &to, 6, 1));
  EXPECT_THAT(Bytes(to), ElementsAre(0, 50, 100, 150, 200, 200));
  ASSERT_TRUE(ResizePixelStorage(from, &to, 6, 1, ResampleMode::kNearest));
  EXPECT_THAT(Bytes(to), ElementsAre(0, 100, 100, 200, 200, 200));
}

TEST(Resample, TreatsAlphaAsAsked) {
  uint8_t pixels[] = {10, 20, 30, 40}, result[] = {0, 0, 0, 7};
  PixelStorage from, to;
  from.Init(1, 1, 4, ElementType::kUint8, pixels);
  to.Init(1, 1, 4, ElementType::kUint8, result);
  // kUntouched must come first, because the other modes overwrite the 7 in the shared result.
  for (const auto& [mode, alpha] :
       {std::pair{AlphaMode::kUntouched, 7}, {AlphaMode::kOpaque, 255}, {AlphaMode::kResampled, 40}}) {
    ASSERT_TRUE(ResizePixelStorage(from, &to, 1, 1, ResampleMode::kBilinear, mode));
    EXPECT_THAT(result, ElementsAre(10, 20, 30, alpha));
  }
}

TEST(Resample, TilesFitTogether) {
  PixelStorage small(37, 29, 1, ElementType::kFloat);
  for (int32_t r = 0; r < 29; ++r) {
    for (int32_t c = 0; c < 37; ++c) *small.Pixel<float>(r, c) = (r * 31 + c * 17) % 101;
  }
  for (const auto& [width, height] : {std::pair{150, 131}, {20, 17}, {37, 90}}) {
    PixelStorage whole, tiled(width, height, 1, ElementType::kFloat);
    ASSERT_TRUE(ResizePixelStorage(small, &whole, width, height));
    constexpr int32_t kTile = 16;
    for (int32_t y = 0; y < height; y += kTile) {
      for (int32_t x = 0; x < width; x += kTile) {
        const PixelRect tile = {x, y, std::min(kTile, width - x), std::min(kTile, height - y)};
        // A tile is made from nothing but its own part of the source. If the rectangle were a
        // pixel too small, the edge would be repeated and a seam would show against the whole
        // image.
        const ScaledSource source = SourceRectForScaledRect(tile, 37, 29, width, height);
        PixelStorage part(source.rect.width, source.rect.height, 1, ElementType::kFloat), resampled;
        ASSERT_TRUE(small.CopyRegion(source.rect, &part, 0, 0));
        ASSERT_TRUE(ResamplePixelStorage(part, &resampled, source.rect, tile, source.scale_x, source.scale_y));
        ASSERT_TRUE(resampled.CopyRegion({0, 0, tile.width, tile.height}, &tiled, x, y));
      }
    }
    for (int32_t y = 0; y < height; ++y) {
      for (int32_t x = 0; x < width; ++x) {
        // Places in a tile are counted from another origin, so rounding may differ slightly.
        ASSERT_NEAR(*tiled.Pixel<float>(y, x), *whole.Pixel<float>(y, x), 1e-3) << x << ", " << y;
      }
    }
  }
  // Column 40 is the first beyond a destination 40 wide, so nothing of the source is needed.
  EXPECT_EQ(SourceRectForScaledRect({40, 0, 5, 5}, 10, 10, 40, 40).rect, PixelRect());
}

// Even columns are 0 and odd ones 100. Taking every second pixel without a blur would give 0
// throughout, while a proper mean is near 50.
TEST(Resample, ScalesDownWithoutSkippingAnything) {
  PixelStorage stripes(1000, 800, 1, ElementType::kFloat), small;
  for (int32_t r = 0; r < 800; ++r) {
    for (int32_t c = 0; c < 1000; ++c) *stripes.Pixel<float>(r, c) = c % 2 * 100;
  }
  for (const auto& [width, height] : {std::pair{250, 200}, {333, 267}}) {
    ASSERT_TRUE(DownscalePixelStorage(stripes, width, height, 5, &small));
    EXPECT_EQ(small.columns(), width);
    EXPECT_NEAR(*small.Pixel<float>(100, 100), 50, 8);
  }
}

TEST(Resample, HalvesToEverySecondPixelOfABlurredImage) {
  PixelStorage image(22, 18, 1, ElementType::kFloat);
  for (int32_t i = 0; i < 22 * 18; ++i) image.Pixel<float>(0, 0)[i] = i * 7919 % 4093 / 4093.0f;
  thread::PoolProcessor processor;
  // Without a border the image is whole and of even size, so HalveBlurred() does the work. With 2
  // around an 18 x 14 region, the general way through ResampleRows() does.
  for (const int32_t border : {0, 2}) {  // around the region
    image.GrowRegion(-border, -border, -border, -border);
    // 31 taps reach past both edges at once, since the image is smaller than that.
    for (const int32_t n : {2, 4, 5, 7, 31}) {
      const std::vector<float> kernel = GaussianKernel(n);
      PixelStorage half, blurred(image.columns(), image.rows(), 1, ElementType::kFloat);
      ASSERT_TRUE(ConvolveSeparable(image, &blurred, kernel, kernel));
      ASSERT_TRUE(HalvePixelStorage(image, n, &half, {3, &processor}));
      for (int32_t r = 0; r < half.rows(); ++r) {
        for (int32_t c = 0; c < half.columns(); ++c) {
          // Equality is exact, so both ways of halving must add up in the same order as the
          // convolution.
          ASSERT_EQ(*half.Pixel<float>(r, c), *blurred.Pixel<float>(2 * r, 2 * c)) << n << ": " << c << ", " << r;
        }
      }
    }
  }
}

TEST(Resample, TakesNothingFromEmptyImages) {
  const PixelStorage image(0, 4, 1, ElementType::kFloat);
  PixelStorage half;
  // Both the plain and the blurring variant must refuse, although the halved width would be raised
  // to 1.
  for (const int32_t n : {0, 5}) EXPECT_FALSE(HalvePixelStorage(image, n, &half)) << n;
  MatrixMN halved;
  EXPECT_FALSE(DownsampleMatrix(MatrixMN(4, 0), &halved, DownsampleMode::kEverySecond));
}

TEST(Resample, DoublesAndHalvesMatrices) {
  const MatrixMN matrix = Matrix(2, 2, {1, 2, 3, 4});
  MatrixMN doubled, halved;
  ASSERT_TRUE(UpsampleMatrix(matrix, &doubled, 3, 3, UpsampleMode::kZeros));
  EXPECT_THAT(Elements(doubled), ElementsAre(1, 0, 2, 0, 0, 0, 3, 0, 4));
  ASSERT_TRUE(UpsampleMatrix(matrix, &doubled, 4, 4, UpsampleMode::kBilinear));
  EXPECT_THAT(Elements(doubled), ElementsAre(1, 1.5, 2, 2, 2, 2.5, 3, 3, 3, 3.5, 4, 4, 3, 3.5, 4, 4));
  // Both modes agree, since halving an even size puts places right on elements 0 and 2. The border
  // of zeros makes the result 4 x 4.
  for (const DownsampleMode mode : {DownsampleMode::kEverySecond, DownsampleMode::kBilinear}) {
    ASSERT_TRUE(DownsampleMatrix(doubled, &halved, mode, {kConstantBorder, 1, 0}));
    EXPECT_THAT(Elements(halved), ElementsAre(0, 0, 0, 0, 0, 1, 2, 0, 0, 3, 4, 0, 0, 0, 0, 0));
  }
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image::imgproc
