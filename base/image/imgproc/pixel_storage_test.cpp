/*
 * Tests of borders, channel fills, failed allocation and copies between layouts. Each sets a
 * region first and compares bytes afterwards, so the expected lists show which pixels an operation
 * reached and which it left alone.
 */
#include "base/image/imgproc/pixel_storage.h"

#include <gmock/gmock.h>

#include "base/image/imgproc/imgproc_testing.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

using testing::ElementsAre;

TEST(PixelStorage, FillsWhatLiesAroundItsRegion) {
  uint8_t pixels[] = {1, 2, 3, 4, 5, 6, 7, 8, 9};
  PixelStorage image;
  ASSERT_TRUE(image.Init(3, 3, 1, ElementType::kUint8, pixels, 0, 0, false, true));
  // Rows 1 to 2 and columns 0 to 1, holding 4, 5, 7 and 8, are kept; the rest repeats the nearest
  // of them.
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
  // These sizes multiply to 2^64 bytes, which would wrap to 0 in 64 bits.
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
  EXPECT_FALSE(from.CopyRegion({0, 0, -1, 2}, &to, 0, 0));
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image::imgproc
