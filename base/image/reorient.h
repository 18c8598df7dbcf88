#pragma once

#include "base/image/imagedata_wrapper.h"

namespace brisel_mobile_tamm::base::image {

// How to turn and mirror an image: 0 as it is, 1 to 3 quarter turns clockwise, 4 rows reversed, 5 transposed,
// 6 columns reversed, 7 transposed and turned by 180 degrees.
class Orientation {
 public:
  Orientation() = default;
  explicit Orientation(int code) { Set(code); }

  // Codes above 7 leave it as it was.
  void Set(int code) {
    if (code >= 0 && code < 8) code_ = code;
  }
  int code() const { return code_; }
  bool SwapsSides() const { return code_ % 2 == 1; }

 private:
  int code_ = 0;
};

// The image turned or mirrored.
std::unique_ptr<ImageDataWrapper> ReorientImage(const ImageDataWrapper& image, Orientation orientation);
void ReorientImageInPlace(Orientation orientation, ImageDataWrapper* image);

std::unique_ptr<ImageDataWrapper> RotateImage90(const ImageDataWrapper& image, bool clockwise);

}  // namespace brisel_mobile_tamm::base::image
