#pragma once

#include <cstdint>
#include <cstdlib>
#include <memory>
#include <vector>

#include "pipelines/runtime/buffer.h"

namespace brisel_editing_auto_enhance_halide {

// An image's memory with the descriptor that pipelines take. The first pixel lies on 32 bytes, and rows begin at
// multiples of the alignment, so that vectors load whole.
class AlignedImageBuffer {
 public:
  enum Layout {
    INTERLEAVED = 0,      // pixel by pixel
    PLANAR = 1,           // channel by channel
    ROW_INTERLEAVED = 2,  // for each row, the rows of all channels
  };

  explicit AlignedImageBuffer(Layout layout = PLANAR);

  // Memory for an image of this form, not cleared; kept when the form stays the same. Elements have 1, 2, 4 or 8 bytes.
  // On failure the buffer holds nothing.
  bool InitFromDimensions(int width, int height, int channels, int element_size, int alignment);

  // A copy of another image, in this buffer's layout.
  bool InitFromBuffer(const buffer_t* source);

  void Free();

  buffer_t* buffer() { return &buffer_; }
  const buffer_t* buffer() const { return &buffer_; }

 private:
  Layout layout_;
  std::unique_ptr<uint8_t, void (*)(void*)> memory_{nullptr, std::free};
  buffer_t buffer_ = {};
};

// Copies what both images cover, whatever their layouts; each pixel keeps its coordinates. Fails when one has no memory
// or their elements differ in size.
bool CopyBufferContents(const buffer_t* source, buffer_t* destination);

// A part of an image, whose pixels keep their coordinates.
buffer_t Window(const buffer_t& image, int x, int y, int width, int height);

namespace internal {

// 0, 1, ... in this order.
std::vector<int> IdentityPermutation(int size);

// Whether every number below the size is there.
bool IsPermutation(const std::vector<int>& permutation);

}  // namespace internal
}  // namespace brisel_editing_auto_enhance_halide
