#include "base/image/reorient.h"

#include <gtest/gtest.h>

#include "base/image/convert.h"
#include "base/image/image_testing.h"

namespace brisel_mobile_tamm::base::image {
namespace {

TEST(ReorientImage, TurnsAndMirrors) {
  // In which pixel of a W x H source each pixel of the result lies.
  constexpr int W = 45, H = 67;
  const Formula sources[] = {
      Noise,
      [](int x, int y) { return Noise(y, H - 1 - x); },
      [](int x, int y) { return Noise(W - 1 - x, H - 1 - y); },
      [](int x, int y) { return Noise(W - 1 - y, x); },
      [](int x, int y) { return Noise(x, H - 1 - y); },
      [](int x, int y) { return Noise(y, x); },
      [](int x, int y) { return Noise(W - 1 - x, y); },
      [](int x, int y) { return Noise(W - 1 - y, H - 1 - x); },
  };
  const Image image = MakeImage(W, H, Noise);
  for (int code = 0; code < 8; ++code) {
    const Orientation orientation(code);
    const Image turned = ReorientImage(*image, orientation);
    ExpectPixels(*turned, orientation.SwapsSides() ? H : W, orientation.SwapsSides() ? W : H, sources[code]);
  }
  const Image red = ConvertPixels(image->data(), W, H, W * 4, ImageDataType_Red8);
  EXPECT_EQ(*ReorientImage(*red, Orientation(1))->PixelPointer(0, 0), Noise(0, H - 1) & 0xFF);
}

TEST(ReorientImage, TurnsInPlace) {
  Image image = MakeImage(5, 3, Noise);
  ExpectPixels(*RotateImage90(*image, false), 3, 5, [](int x, int y) { return Noise(4 - y, x); });
  ReorientImageInPlace(Orientation(1), image.get());
  ExpectPixels(*image, 3, 5, [](int x, int y) { return Noise(y, 2 - x); });
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image
