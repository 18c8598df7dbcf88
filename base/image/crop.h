#pragma once

#include "base/image/imagedata_wrapper.h"
#include "base/image/pixel_rect.h"
#include "base/image/reorient.h"

namespace brisel_mobile_tamm::base::thread {
class WorkerThreadPool;
}

namespace brisel_mobile_tamm::base::image {

// The rectangle's pixels without gaps between the rows: a view of the image where they lie so there, else a copy. None
// when the rectangle is empty or not inside the image.
std::unique_ptr<ImageDataWrapper> CropImage(const ImageDataWrapper& image, const PixelRect& rect);

// Shrinks the image to the rectangle; a bad one ends the process.
void CropImageInPlace(const PixelRect& rect, ImageDataWrapper* image);

// The rectangle of the image turned about its centre. Beyond its edges the edge pixels are repeated. The pool shares
// the work; the pixels don't depend on it.
std::unique_ptr<ImageDataWrapper> StraightenImage(const ImageDataWrapper& image, float degrees, const PixelRect& rect,
                                                  thread::WorkerThreadPool* pool);

// Crops alone when there is (nearly) nothing to turn.
void StraightenImageInPlace(float degrees, const PixelRect& rect, thread::WorkerThreadPool* pool,
                            ImageDataWrapper* image);

// What a user does to a picture's format, in this order.
struct CropGeometryState {
  Orientation orientation = {};  // only its quarter turns count
  float angle = 0;               // degrees
  NormalizedRect crop = {};
  int minimumSize = 0;  // pixels
};

// False, and the turned image stays whole, when a crop of the minimum size would leave it. Takes RGBA images.
bool ApplyCropStraightenToImage(const CropGeometryState& state, thread::WorkerThreadPool* pool,
                                ImageDataWrapper* image);

}  // namespace brisel_mobile_tamm::base::image
