/*
 * Manages pixel memory that an image either owns or views. The owning flag decides who frees: the
 * destructor and MoveTo release a block only where it is set, and a move clears it in the source.
 */
#include "base/image/imagedata_wrapper.h"

#include <cstdlib>
#include <cstring>

#include "base/port/logging.h"
#include "pipelines/runtime/pixel_memory.h"

namespace brisel_mobile_tamm::base::image {

ImageDataWrapper::ImageDataWrapper(int width, int height, int32_t type) {
  // Comes before the products below, which could overflow an int.
  CHECK_AS(SizeIsSafe(width, height), "SizeIsSafe(inWidth, inHeight, 4 )");
  width_ = width;
  height_ = height;
  stride_ = width * BytesPerPixel(type);
  type_ = type;
  owns_ = true;
  data_ = AllocatePixels(size_t{1} * stride_ * height_);
  // An image without pixels may have a null pointer; only a real request that fails is fatal.
  if (!data_ && stride_ > 0 && height_ > 0) {
    LOG(FATAL) << "Could not allocate memory for image of requested size (" << width << ", " << height << ")";
  }
}

ImageDataWrapper::ImageDataWrapper(uint8_t* data, int width, int height, int stride, int32_t type, bool owns)
    : width_(width), height_(height), stride_(stride), type_(type), data_(data), owns_(owns) {
  CHECK_AS(SizeIsSafe(width, height), "SizeIsSafe(inWidth, inHeight, 4 )");
}

ImageDataWrapper::~ImageDataWrapper() {
  if (owns_) std::free(data_);
}

uint8_t* ImageDataWrapper::RowPointer(int y) {
  CHECK_AS(y >= 0, "y >= 0");
  CHECK_AS(y < height_, "y < height");
  // The size_t factor widens the product before it can overflow.
  return data_ + size_t{1} * stride_ * y;
}

const uint8_t* ImageDataWrapper::RowPointer(int y) const { return const_cast<ImageDataWrapper*>(this)->RowPointer(y); }

std::unique_ptr<ImageDataWrapper> ImageDataWrapper::Clone() const {
  auto clone = std::make_unique<ImageDataWrapper>(width_, height_, type_);
  // Copies only the pixels of a row: the clone is packed, even where the source has padding.
  for (int y = 0; y < height_; ++y) std::memcpy(clone->RowPointer(y), RowPointer(y), clone->stride_);
  return clone;
}

std::unique_ptr<ImageDataWrapper> ImageDataWrapper::View() const {
  return std::make_unique<ImageDataWrapper>(data_, width_, height_, stride_, type_, false);
}

void ImageDataWrapper::MoveTo(ImageDataWrapper* target) {
  // The target must be another image, as its old block goes first.
  if (target->owns_) std::free(target->data_);
  target->width_ = width_;
  target->height_ = height_;
  target->stride_ = stride_;
  target->type_ = type_;
  target->data_ = data_;
  target->owns_ = owns_;
  owns_ = false;
}

// A view only changes its measures. Owned memory may move, so pointers and views taken earlier are
// void afterwards.
void ImageDataWrapper::SetPacked(int width, int height) {
  width_ = width;
  height_ = height;
  stride_ = width * BytesPerPixel(type_);
  if (!owns_) return;
  // Should the smaller block not be had, the old one serves as well.
  if (void* smaller = std::realloc(data_, size_t{1} * stride_ * height_)) data_ = static_cast<uint8_t*>(smaller);
}

}  // namespace brisel_mobile_tamm::base::image
