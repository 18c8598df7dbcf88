#include "editing/auto_enhance/halide/aligned_image_buffer.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <numeric>

#include "pipelines/runtime/pixel_memory.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

// The part of one dimension that two images share.
struct Overlap {
  int64_t first, end;
};
Overlap FindOverlap(const buffer_t& a, const buffer_t& b, int dimension) {
  const int64_t end_a = int64_t{a.min[dimension]} + a.extent[dimension];
  const int64_t end_b = int64_t{b.min[dimension]} + b.extent[dimension];
  return {std::max(a.min[dimension], b.min[dimension]), std::min(end_a, end_b)};
}

template <class Element>
Element* ElementAt(const buffer_t& buffer, int64_t x, int64_t y, int channel) {
  return reinterpret_cast<Element*>(buffer.host) + (x - buffer.min[0]) * buffer.stride[0] +
         (y - buffer.min[1]) * buffer.stride[1] + int64_t{channel} * buffer.stride[2];
}

bool HasPackedPixels(const buffer_t& buffer, int channels) {
  return buffer.stride[0] == channels && buffer.stride[2] == 1;
}

template <class Element>
void CopyOverlap(const buffer_t& source, const buffer_t& destination) {
  const Overlap columns = FindOverlap(source, destination, 0);
  const Overlap rows = FindOverlap(source, destination, 1);
  const int64_t width = columns.end - columns.first;
  const int channels = std::min(source.extent[2], destination.extent[2]);
  if (width <= 0) return;
  const bool whole_pixels = HasPackedPixels(source, channels) && HasPackedPixels(destination, channels);
  const bool whole_rows = source.stride[0] == 1 && destination.stride[0] == 1;
  for (int64_t y = rows.first; y < rows.end; ++y) {
    for (int channel = 0; channel < channels; ++channel) {
      const Element* from = ElementAt<const Element>(source, columns.first, y, channel);
      Element* to = ElementAt<Element>(destination, columns.first, y, channel);
      if (whole_pixels) {
        std::memcpy(to, from, width * channels * sizeof(Element));
        break;
      }
      if (whole_rows) {
        std::memcpy(to, from, width * sizeof(Element));
        continue;
      }
      for (int64_t x = 0; x < width; ++x) to[x * destination.stride[0]] = from[x * source.stride[0]];
    }
  }
}

}  // namespace

AlignedImageBuffer::AlignedImageBuffer(Layout layout) : layout_(layout) { InitFromDimensions(1, 1, 1, 1, 32); }

bool AlignedImageBuffer::InitFromDimensions(int width, int height, int channels, int element_size, int alignment) {
  if (memory_ && width == buffer_.extent[0] && height == buffer_.extent[1] && channels == buffer_.extent[2] &&
      element_size == buffer_.elem_size) {
    std::fill_n(buffer_.min, 4, 0);
    return true;
  }
  Free();
  const bool element_fits = element_size == 1 || element_size == 2 || element_size == 4 || element_size == 8;
  if (width < 1 || height < 1 || channels < 1 || alignment < 1 || !element_fits) return false;

  const Layout layout = channels == 1 ? PLANAR : layout_;
  const int64_t row_elements = layout == INTERLEAVED ? int64_t{width} * channels : width;
  const int64_t row = (row_elements + alignment - 1) / alignment * alignment;
  const int64_t planes = layout == INTERLEAVED ? 1 : channels;
  constexpr int64_t limit = std::numeric_limits<int32_t>::max();
  if (row > limit / element_size / planes / height) return false;

  const int64_t elements = row * height * planes;
  memory_.reset(AllocatePixels(elements * element_size));
  if (!memory_) return false;
  buffer_.host = memory_.get();
  buffer_.elem_size = element_size;
  const auto set = [this](int dimension, int64_t extent, int64_t stride) {
    buffer_.extent[dimension] = static_cast<int32_t>(extent);
    buffer_.stride[dimension] = static_cast<int32_t>(stride);
  };
  set(0, width, layout == INTERLEAVED ? channels : 1);
  set(1, height, layout == ROW_INTERLEAVED ? channels * row : row);
  set(2, channels, layout == INTERLEAVED ? 1 : layout == PLANAR ? height * row : row);
  set(3, 0, elements);
  return true;
}

bool AlignedImageBuffer::InitFromBuffer(const buffer_t* source) {
  if (!source || !InitFromDimensions(source->extent[0], source->extent[1], source->extent[2], source->elem_size, 32)) {
    return false;
  }
  std::copy_n(source->min, 4, buffer_.min);
  return CopyBufferContents(source, &buffer_);
}

void AlignedImageBuffer::Free() {
  memory_.reset();
  buffer_ = {};
}

bool CopyBufferContents(const buffer_t* source, buffer_t* destination) {
  if (source == nullptr || destination == nullptr || source->host == nullptr || destination->host == nullptr ||
      source->elem_size != destination->elem_size) {
    return false;
  }
  switch (source->elem_size) {
    case 1:
      CopyOverlap<uint8_t>(*source, *destination);
      return true;
    case 2:
      CopyOverlap<uint16_t>(*source, *destination);
      return true;
    case 4:
      CopyOverlap<uint32_t>(*source, *destination);
      return true;
    case 8:
      CopyOverlap<uint64_t>(*source, *destination);
      return true;
    default:
      return false;
  }
}

buffer_t Window(const buffer_t& image, int x, int y, int width, int height) {
  buffer_t window = image;
  window.host +=
      image.elem_size * (int64_t{x - image.min[0]} * image.stride[0] + int64_t{y - image.min[1]} * image.stride[1]);
  window.min[0] = x, window.extent[0] = width;
  window.min[1] = y, window.extent[1] = height;
  return window;
}

namespace internal {

std::vector<int> IdentityPermutation(int size) {
  std::vector<int> permutation(size);
  std::iota(permutation.begin(), permutation.end(), 0);
  return permutation;
}

bool IsPermutation(const std::vector<int>& permutation) {
  const std::vector<int> identity = IdentityPermutation(permutation.size());
  return std::is_permutation(permutation.begin(), permutation.end(), identity.begin());
}

}  // namespace internal
}  // namespace brisel_editing_auto_enhance_halide
