#include "base/image/copy_image_buffer.h"

#include <gtest/gtest.h>

#include "pipelines/picture_testing.h"

namespace brisel_mobile_tamm::base::image {
namespace {

// The second size is not made of whole blocks, the last is small: they take the other road.
TEST(CopyImageBuffer, BringsBitmapsIntoPlanesAndBack) {
  const int sizes[][2] = {{1200, 900}, {1201, 901}, {30, 20}};
  for (const auto& [width, height] : sizes) {
    Picture<uint8_t> pixels(width, height, 4), copied(width, height, 4);
    FillWithNoise(&pixels);
    const buffer_t bitmap = PixelBuffer(pixels.host, width, height, 4, 4 * width);
    buffer_t copy = PixelBuffer(copied.host, width, height, 4, 4 * width);
    Picture<uint8_t> planes(width, height, 3);
    ASSERT_TRUE(CopyImageBuffer(&bitmap, &planes));
    ASSERT_TRUE(CopyImageBuffer(&planes, &copy));
    int wrong = 0;
    for (int i = 0; i < width * height; ++i) {
      for (int c = 0; c < 3; ++c) wrong += planes.elements[c * width * height + i] != pixels.elements[4 * i + c];
      pixels.elements[4 * i + 3] = 255;
    }
    EXPECT_EQ(wrong, 0) << width;
    EXPECT_TRUE(copied.elements == pixels.elements) << width;
  }
}

TEST(CopyImageBuffer, NeedsPixels) {
  Picture<uint8_t> image(30, 20, 3);
  buffer_t nothing = image;
  nothing.host = nullptr;
  for (const int width : {30, 60}) {  // copied, resized
    nothing.extent[0] = width;
    EXPECT_FALSE(CopyOrResizeImageBuffer(&nothing, &image));
    EXPECT_FALSE(CopyOrResizeImageBuffer(&image, &nothing));
  }
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image
