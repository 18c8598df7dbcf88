#pragma once

#include "base/image/imagedata_wrapper.h"
#include "base/image/pixel_rect.h"

namespace brisel_mobile_tamm::base::image {

// The image turned or mirrored.
std::unique_ptr<ImageDataWrapper> ReorientImage(const ImageDataWrapper& image, Orientation orientation);
void ReorientImageInPlace(Orientation orientation, ImageDataWrapper* image);

std::unique_ptr<ImageDataWrapper> RotateImage90(const ImageDataWrapper& image, bool clockwise);

}  // namespace brisel_mobile_tamm::base::image
