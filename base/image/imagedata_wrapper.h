#pragma once

#include <cstdint>
#include <memory>

namespace brisel_mobile_tamm::base::image {

enum ImageDataType : int32_t {
  ImageDataType_RGBA8 = 0,  // bytes R, G, B, A
  ImageDataType_Luma8 = 1,
  ImageDataType_Red8 = 2,
};

constexpr int BytesPerPixel(int32_t type) { return type == ImageDataType_RGBA8 ? 4 : 1; }

// Whether four bytes a pixel stay below 2^31. Everything that sizes a buffer asks this first.
constexpr bool SizeIsSafe(int64_t width, int64_t height) {
  return width >= 0 && height >= 0 && (height == 0 || width <= 0x1FFFFFFE / height);
}

// A picture in memory, which it may own (malloc and free) or view.
class ImageDataWrapper {
 public:
  // A packed image with memory of its own, not cleared.
  ImageDataWrapper(int width, int height, int32_t type = ImageDataType_RGBA8);

  // Over given memory: owned from now on (it came from malloc), or only viewed.
  ImageDataWrapper(uint8_t* data, int width, int height, int stride, int32_t type, bool owns);

  virtual ~ImageDataWrapper();
  ImageDataWrapper(const ImageDataWrapper&) = delete;
  ImageDataWrapper& operator=(const ImageDataWrapper&) = delete;

  int width() const { return width_; }
  int height() const { return height_; }
  int stride() const { return stride_; }  // bytes from one row to the next
  int32_t type() const { return type_; }
  uint8_t* data() { return data_; }
  const uint8_t* data() const { return data_; }
  bool owns() const { return owns_; }
  bool IsPacked() const { return stride_ == width_ * BytesPerPixel(type_); }

  // Rows and pixels outside the image end the process.
  uint8_t* RowPointer(int y);
  const uint8_t* RowPointer(int y) const;
  uint8_t* PixelPointer(int x, int y) { return RowPointer(y) + x * BytesPerPixel(type_); }
  const uint8_t* PixelPointer(int x, int y) const { return RowPointer(y) + x * BytesPerPixel(type_); }

  std::unique_ptr<ImageDataWrapper> Clone() const;

  // An image over the same pixels, valid as long as this one.
  std::unique_ptr<ImageDataWrapper> View() const;

  // Gives the pixels, and their ownership if this image has it, to the target; this image goes on viewing them.
  void MoveTo(ImageDataWrapper* target);

  // After the rows were moved together at the front: gives back what is left of owned memory.
  void SetPacked(int width, int height);

 protected:
  ImageDataWrapper() = default;

  int32_t width_ = 0;
  int32_t height_ = 0;
  int32_t stride_ = 0;
  int32_t type_ = ImageDataType_RGBA8;
  uint8_t* data_ = nullptr;
  bool owns_ = false;
};

}  // namespace brisel_mobile_tamm::base::image
