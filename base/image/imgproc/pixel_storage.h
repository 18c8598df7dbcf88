#pragma once

#include <cstdint>
#include <optional>

#include "base/image/imgproc/matrix_mn.h"
#include "base/image/imgproc/region.h"
#include "base/image/pixel_rect.h"
#include "pipelines/runtime/scratch_memory.h"

namespace brisel_mobile_tamm::base::image::imgproc {

enum class ElementType : int32_t { kNone = 0, kUint8 = 1, kUint16 = 2, kFloat = 3 };

constexpr int32_t ElementSize(ElementType type) { return type == ElementType::kFloat ? 4 : static_cast<int32_t>(type); }

// An image of any number of channels, to be shared as std::shared_ptr. What can fail for want of memory, or since sizes
// don't fit, logs why and answers false.
class PixelStorage : public WithRegion {
 public:
  PixelStorage() = default;
  PixelStorage(int32_t width, int32_t height, int32_t channels, ElementType type) {
    Allocate(width, height, channels, type);
  }
  PixelStorage(PixelStorage&&) = default;
  PixelStorage& operator=(PixelStorage&&) = default;

  // Without data it allocates. Strides are in bytes; those that are not given leave no gaps. Data that it shall own
  // come from malloc() or ScratchMemory.
  bool Init(int32_t width, int32_t height, int32_t channels, ElementType type, void* data = nullptr,
            int32_t row_stride = 0, int32_t pixel_stride = 0, bool owns = false, bool copies = false);
  bool Allocate(int32_t width, int32_t height, int32_t channels, ElementType type, bool zero = false);

  // The same pixels and region. It must not outlive the owner.
  PixelStorage View() const;
  // Of floats with one channel, without a gap between them.
  std::optional<MatrixMN> AsMatrixMN() const;
  static PixelStorage FromMatrixMN(const MatrixMN& matrix);

  bool HasData() const { return data_ != nullptr; }
  bool OwnsData() const { return block_ != nullptr; }
  int32_t channels() const { return channels_; }
  ElementType type() const { return type_; }
  int32_t row_stride() const { return row_stride_; }
  int32_t pixel_stride() const { return pixel_stride_; }
  bool IsDense() const { return pixel_stride_ == channels_ * ElementSize(type_); }  // within a row

  // Counted from the region's first.
  template <class Element = uint8_t>
  Element* Pixel(int32_t row, int32_t column) const {
    return reinterpret_cast<Element*>(data_ + (int64_t{region().first_row} + row) * row_stride_ +
                                      (int64_t{region().first_column} + column) * pixel_stride_);
  }

  // All pixels around the region become the nearest of it, or one that is given.
  void FillBorderReplicate();
  void FillBorderValue(const void* pixel);
  void FillChannel(int32_t channel, double value);  // cut off to what the type holds
  // Between the regions of two images of one type.
  bool CopyRegion(const PixelRect& source, PixelStorage* destination, int32_t x, int32_t y) const;

 private:
  template <class PixelFor>
  void FillBorder(const PixelFor& pixel_for);

  uint8_t* data_ = nullptr;
  int32_t channels_ = 0;
  ElementType type_ = ElementType::kNone;
  int32_t row_stride_ = 0, pixel_stride_ = 0;
  ScratchBlock block_;
};

}  // namespace brisel_mobile_tamm::base::image::imgproc
