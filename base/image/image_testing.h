/*
 * Lets image tests state both input and expected result as a function of x and y. MakeImage
 * evaluates the function into an RGBA image, and ExpectPixels compares an image with it through
 * At.
 */
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>

#include "base/image/imagedata_wrapper.h"

// For tests: images whose pixels follow a formula.
namespace brisel_mobile_tamm::base::image {

using Image = std::unique_ptr<ImageDataWrapper>;
using Formula = std::function<uint32_t(int x, int y)>;

inline Image MakeImage(int width, int height, const Formula& pixel) {
  auto image = std::make_unique<ImageDataWrapper>(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) *reinterpret_cast<uint32_t*>(image->PixelPointer(x, y)) = pixel(x, y);
  }
  return image;
}

// Unsigned arithmetic wraps, so the values repeat on every run; alpha is 255.
inline uint32_t Noise(int x, int y) { return (x * 2654435761u ^ y * 40503u) * 2246822519u | 0xFF000000; }

inline uint32_t At(const ImageDataWrapper& image, int x, int y) {
  return *reinterpret_cast<const uint32_t*>(image.PixelPointer(x, y));
}

// Compares sizes before pixels, since a row outside the image ends the process. The first
// difference ends the helper but not its caller.
inline void ExpectPixels(const ImageDataWrapper& image, int width, int height, const Formula& pixel) {
  ASSERT_EQ(image.width(), width);
  ASSERT_EQ(image.height(), height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) ASSERT_EQ(At(image, x, y), pixel(x, y)) << x << ", " << y;
  }
}

}  // namespace brisel_mobile_tamm::base::image
