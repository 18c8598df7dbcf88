#pragma once

#include "base/image/imagedata_wrapper.h"
#include "base/image/pixel_rect.h"

namespace brisel_mobile_tamm::base::thread {
class WorkerThreadPool;
}

namespace brisel_mobile_tamm::base::image {

// None when the rectangle is empty or not inside the image.
std::unique_ptr<ImageDataWrapper> CropImage(const ImageDataWrapper& image, const PixelRect& rect);

// The same without a second image in memory; a bad rectangle ends the process.
void CropImageInPlace(const PixelRect& rect, ImageDataWrapper* image);

// The rectangle of the image turned about its centre. Beyond its edges the edge pixels are repeated. The pool shares
// the work; the pixels don't depend on it.
std::unique_ptr<ImageDataWrapper> StraightenImage(const ImageDataWrapper& image, float degrees, const PixelRect& rect,
                                                  thread::WorkerThreadPool* pool);

// Crops alone when there is (nearly) nothing to turn.
void StraightenImageInPlace(float degrees, const PixelRect& rect, thread::WorkerThreadPool* pool,
                            ImageDataWrapper* image);

}  // namespace brisel_mobile_tamm::base::image
