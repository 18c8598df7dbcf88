#include "base/image/imgproc/pixel_storage.h"

#include <algorithm>
#include <cstring>
#include <limits>

#include "base/math/trunc_to_int.h"
#include "base/port/logging.h"

namespace brisel_mobile_tamm::base::image::imgproc {

bool PixelStorage::Init(int32_t width, int32_t height, int32_t channels, ElementType type, void* data,
                        int32_t row_stride, int32_t pixel_stride, bool owns, bool copies) {
  if (!data) return Allocate(width, height, channels, type);
  PixelStorage given;
  given.data_ = static_cast<uint8_t*>(data);
  given.channels_ = channels;
  given.type_ = type;
  given.pixel_stride_ = pixel_stride != 0 ? pixel_stride : channels * ElementSize(type);
  given.row_stride_ = row_stride > 0 ? row_stride : given.pixel_stride_ * width;
  given.SetAllocation(height, width);
  if (!copies) {
    if (owns) given.block_.reset(data);
    *this = std::move(given);
    return true;
  }
  return Allocate(width, height, channels, type) && given.CopyRegion({0, 0, width, height}, this, 0, 0);
}

bool PixelStorage::Allocate(int32_t width, int32_t height, int32_t channels, ElementType type, bool zero) {
  *this = PixelStorage();
  const int64_t pixel = int64_t{channels} * ElementSize(type);
  constexpr int64_t kMost = std::numeric_limits<int32_t>::max();
  const bool has_size = width >= 0 && height >= 0 && pixel > 0 && pixel <= kMost / std::max(width, 1);
  const uint64_t size = has_size ? uint64_t(pixel) * uint64_t(width) * uint64_t(height) : 0;
  if (has_size && size <= PTRDIFF_MAX) block_.reset(ScratchMemory::Allocate(size));
  if (!block_) {
    LOG(ERROR) << "PixelStorage::Allocate failed for " << width << " x " << height << " pixels.";
    return false;
  }
  data_ = static_cast<uint8_t*>(block_.get());
  channels_ = channels;
  type_ = type;
  pixel_stride_ = static_cast<int32_t>(pixel);
  row_stride_ = pixel_stride_ * width;
  SetAllocation(height, width);
  if (zero) std::memset(data_, 0, size);
  return true;
}

PixelStorage PixelStorage::View() const {
  PixelStorage view;
  view.data_ = data_;
  view.channels_ = channels_;
  view.type_ = type_;
  view.row_stride_ = row_stride_, view.pixel_stride_ = pixel_stride_;
  view.SetAllocation(allocated_rows(), allocated_columns());
  view.SetRegion(region());
  return view;
}

std::optional<MatrixMN> PixelStorage::AsMatrixMN() const {
  if (type_ != ElementType::kFloat || pixel_stride_ != sizeof(float)) return std::nullopt;
  MatrixMN matrix;
  matrix.Init(allocated_rows(), allocated_columns(), reinterpret_cast<float*>(data_), row_stride_);
  matrix.SetRegion(region());
  return matrix;
}

PixelStorage PixelStorage::FromMatrixMN(const MatrixMN& matrix) {
  PixelStorage storage;
  const Region& region = matrix.region();
  float* const data = const_cast<float*>(matrix.Row(-region.first_row)) - region.first_column;
  storage.Init(matrix.allocated_columns(), matrix.allocated_rows(), 1, ElementType::kFloat, data,
               matrix.stride() * int32_t{sizeof(float)});
  storage.SetRegion(region);
  return storage;
}

template <class PixelFor>
void PixelStorage::FillBorder(const PixelFor& pixel_for) {
  const int32_t top = region().first_row, left = region().first_column, size = channels_ * ElementSize(type_);
  const auto fill = [&](int32_t row, int32_t first, int32_t end) {
    for (int32_t c = first; c < end; ++c) std::memcpy(Pixel(row, c), pixel_for(row, c), size);
  };
  for (int32_t r = -top; r < allocated_rows() - top; ++r) {
    fill(r, -left, 0);
    fill(r, r >= 0 && r < rows() ? columns() : 0, allocated_columns() - left);
  }
}

void PixelStorage::FillBorderReplicate() {
  if (IsEmpty()) return;
  FillBorder([this](int32_t row, int32_t column) {
    return Pixel(std::clamp(row, 0, rows() - 1), std::clamp(column, 0, columns() - 1));
  });
}

void PixelStorage::FillBorderValue(const void* pixel) {
  FillBorder([pixel](int32_t, int32_t) { return pixel; });
}

void PixelStorage::FillChannel(int32_t channel, double value) {
  const auto fill = [&](auto element) {
    for (int32_t r = 0; r < rows(); ++r) {
      for (int32_t c = 0; c < columns(); ++c) Pixel<decltype(element)>(r, c)[channel] = element;
    }
  };
  if (type_ == ElementType::kUint8) fill(TruncToInt<uint8_t>(value));
  if (type_ == ElementType::kUint16) fill(TruncToInt<uint16_t>(value));
  if (type_ == ElementType::kFloat) fill(static_cast<float>(value));
}

bool PixelStorage::CopyRegion(const PixelRect& source, PixelStorage* destination, int32_t x, int32_t y) const {
  const auto holds = [&](const PixelStorage& image, int64_t left, int64_t top) {
    return left >= 0 && top >= 0 && left + source.width <= image.columns() && top + source.height <= image.rows();
  };
  if (source.width < 0 || source.height < 0 || channels_ != destination->channels_ || type_ != destination->type_ ||
      !holds(*this, source.x, source.y) || !holds(*destination, x, y)) {
    LOG(ERROR) << "PixelStorage::CopyRegion: the pixels don't fit.";
    return false;
  }
  const size_t size = channels_ * ElementSize(type_);
  for (int32_t r = 0; r < source.height; ++r) {
    const uint8_t* from = Pixel(source.y + r, source.x);
    uint8_t* to = destination->Pixel(y + r, x);
    if (IsDense() && destination->IsDense()) {
      std::memcpy(to, from, source.width * size);
      continue;
    }
    for (int32_t c = 0; c < source.width; ++c, from += pixel_stride_, to += destination->pixel_stride_) {
      std::memcpy(to, from, size);
    }
  }
  return true;
}

}  // namespace brisel_mobile_tamm::base::image::imgproc
