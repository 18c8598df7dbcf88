#include "pipelines/runtime/pixel_memory.h"

#include <sys/mman.h>

#include <cstdlib>

// Page by page the system needs longer to hand out a photo's memory than most operations to fill it; large pages spare
// nearly all of that.
uint8_t* AllocatePixels(size_t size) {
  constexpr size_t kVector = 128;
  size = PixelMemorySize(size);
  const bool is_large = size >= 2 * kLargePage;
  void* pixels;
  if (posix_memalign(&pixels, is_large ? kLargePage : kVector, size) != 0) return nullptr;
  if (is_large) madvise(pixels, size, MADV_HUGEPAGE);
  return static_cast<uint8_t*>(pixels);
}
