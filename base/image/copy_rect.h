#pragma once

#include "base/image/imagedata_wrapper.h"
#include "base/image/pixel_rect.h"

namespace brisel_mobile_tamm::base::image {

// Copies a rectangle to a place in another image of the same type. False, and nothing is copied, when it doesn't lie
// inside both.
bool CopyRect(const ImageDataWrapper& source, const PixelRect& rect, int x, int y, ImageDataWrapper* destination);

// The whole source.
bool CopyIntoRegion(const ImageDataWrapper& source, int x, int y, ImageDataWrapper* destination);

// Sets one byte of each pixel; the rectangle must lie inside the image.
void FillChannel(const PixelRect& rect, int channel, uint8_t value, ImageDataWrapper* image);

}  // namespace brisel_mobile_tamm::base::image
