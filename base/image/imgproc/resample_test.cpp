#include "base/image/imgproc/resample.h"

#include <gmock/gmock.h>

#include <cmath>

#include "base/image/imgproc/stretch.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

std::vector<int> Bytes(const PixelStorage& image) {
  std::vector<int> bytes;
  for (int32_t r = 0; r < image.rows(); ++r) {
    for (int32_t c = 0; c < image.columns(); ++c) {
      bytes.insert(bytes.end(), image.Pixel(r, c), image.Pixel(r, c) + image.channels());
    }
  }
  return bytes;
}

TEST(PixelStorage, FillsWhatLiesAroundItsRegion) {
  uint8_t pixels[] = {1, 2, 3, 4, 5, 6, 7, 8, 9};
  PixelStorage image;
  ASSERT_TRUE(image.Init(3, 3, 1, ElementType::kUint8, pixels, 0, 0, false, true));
  image.SetRegion({1, 2, 0, 1});
  image.FillBorderReplicate();
  image.ResetRegion();
  EXPECT_THAT(Bytes(image), ElementsAre(4, 5, 5, 4, 5, 5, 7, 8, 8));
  image.SetRegion({1, 1, 1, 1});
  image.FillBorderValue(&pixels[0]);
  image.ResetRegion();
  EXPECT_THAT(Bytes(image), ElementsAre(1, 1, 1, 1, 5, 1, 1, 1, 1));
  image.FillChannel(0, 99.9);
  EXPECT_THAT(Bytes(image), testing::Each(99));
  EXPECT_FALSE(image.AsMatrixMN());
  EXPECT_FALSE(image.Allocate(1 << 30, 1 << 30, 4, ElementType::kFloat));
}

TEST(PixelStorage, CopiesBetweenLayouts) {
  uint8_t rgba[] = {1, 2, 3, 0, 4, 5, 6, 0, 7, 8, 9, 0, 10, 11, 12, 0};
  PixelStorage from, to(3, 2, 3, ElementType::kUint8);
  ASSERT_TRUE(from.Init(2, 2, 3, ElementType::kUint8, rgba, 8, 4));
  to.SetRegion({0, 1, 1, 2});
  ASSERT_TRUE(from.CopyRegion({0, 0, 2, 2}, &to, 0, 0));
  EXPECT_THAT(Bytes(to), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12));
  EXPECT_FALSE(from.CopyRegion({1, 0, 2, 2}, &to, 0, 0));
  EXPECT_FALSE(from.CopyRegion({0, 0, 2, 2}, &to, 0, 1));
}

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
        const ScaledSource source = SourceRectForScaledRect(tile, 37, 29, width, height);
        PixelStorage part(source.rect.width, source.rect.height, 1, ElementType::kFloat), resampled;
        ASSERT_TRUE(small.CopyRegion(source.rect, &part, 0, 0));
        ASSERT_TRUE(ResamplePixelStorage(part, &resampled, source.rect, tile, source.scale_x, source.scale_y));
        ASSERT_TRUE(resampled.CopyRegion({0, 0, tile.width, tile.height}, &tiled, x, y));
      }
    }
    for (int32_t y = 0; y < height; ++y) {
      for (int32_t x = 0; x < width; ++x) {
        ASSERT_NEAR(*tiled.Pixel<float>(y, x), *whole.Pixel<float>(y, x), 1e-3) << x << ", " << y;
      }
    }
  }
  EXPECT_EQ(SourceRectForScaledRect({40, 0, 5, 5}, 10, 10, 40, 40).rect, PixelRect());
}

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

TEST(StretchToBytes, SpreadsWhatLiesBetweenTwoFractions) {
  std::vector<float> values(100);
  for (int i = 0; i < 100; ++i) values[i] = i / 10.0f - 3;
  PixelStorage source, output(100, 1, 1, ElementType::kUint8);
  source.Init(100, 1, 1, ElementType::kFloat, values.data());
  StretchJob job{&source};
  ASSERT_TRUE(StretchToBytes(&job, &output));
  EXPECT_EQ(Bytes(output)[0], 0);
  EXPECT_EQ(Bytes(output)[50], 128);
  EXPECT_EQ(Bytes(output)[99], 255);

  StretchJob robust{&source, nullptr, 0.095f, 0.895f};  // of the values, the lowest counts for none
  ASSERT_TRUE(StretchToBytes(&robust, &output));
  EXPECT_EQ(Bytes(output)[9], 0);
  EXPECT_NEAR(Bytes(output)[50], 127, 2);
  EXPECT_EQ(Bytes(output)[91], 255);
}

TEST(StretchToBytes, StaysNearTheReference) {
  float values[] = {0, 60, 200, 255};
  uint8_t levels[] = {0, 10, 250, 255};
  PixelStorage source, reference, output(4, 1, 1, ElementType::kUint8);
  source.Init(4, 1, 1, ElementType::kFloat, values);
  reference.Init(4, 1, 1, ElementType::kUint8, levels);
  StretchJob job{&source, &reference};
  ASSERT_TRUE(StretchToBytes(&job, &output));
  EXPECT_THAT(Bytes(output), ElementsAre(0, 45, 240, 255));

  std::fill_n(values, 4, 0.3f);
  StretchJob flat{&source, &reference};
  ASSERT_TRUE(StretchToBytes(&flat, &output));
  EXPECT_THAT(Bytes(output), ElementsAreArray(levels));
  StretchJob misfit{&source, &reference};
  EXPECT_FALSE(StretchToBytes(&misfit, &source));
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image::imgproc
