/*
 * Checks the size limit, the guard on rows and the passing of ownership.
 */
#include "base/image/imagedata_wrapper.h"

#include <gtest/gtest.h>

#include "base/image/image_testing.h"

namespace brisel_mobile_tamm::base::image {
namespace {

// Two negative sides have a positive product, so the signs need a check of their own.
TEST(ImageDataWrapper, GuardsItsSizeAndRows) {
  ImageDataWrapper image(3, 2);
  EXPECT_DEATH(image.RowPointer(2), "Check failed: y < height ");
  EXPECT_DEATH(ImageDataWrapper(65536, 65536), "Check failed: SizeIsSafe\\(inWidth, inHeight, 4 \\) ");
  EXPECT_FALSE(SizeIsSafe(-2, -3));
  EXPECT_TRUE(SizeIsSafe(0x1FFFFFFE, 1));
  EXPECT_FALSE(SizeIsSafe(0x1FFFFFFF, 1));
}

TEST(ImageDataWrapper, MovesItsPixelsOnce) {
  ImageDataWrapper target(1, 1);
  {
    // Dies before the comparison, which therefore reads memory that the target alone keeps alive.
    const Image source = MakeImage(5, 4, Noise);
    source->MoveTo(&target);
    EXPECT_FALSE(source->owns());
  }
  ExpectPixels(target, 5, 4, Noise);
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image
