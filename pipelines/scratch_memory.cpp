/*
 * Stands in for Halide's malloc and free. Blocks of 4 MB and more go on a list behind a mutex and
 * serve later requests; smaller ones go straight back to the system. ScratchMemory objects are
 * counted, and the last one to go empties the list, so one has to live until the pipelines are
 * done.
 */
#include "pipelines/scratch_memory.h"

#include <HalideRuntime.h>

#include <cstdint>
#include <cstdlib>
#include <mutex>
#include <vector>

#include "pipelines/pixel_memory.h"

namespace {

struct Block {
  void* memory;
  size_t size;
  bool is_used;
};

struct {
  std::mutex mutex;
  int users = 0;
  std::vector<Block> blocks;
} large;

}  // namespace

ScratchMemory::ScratchMemory() {
  const std::lock_guard lock(large.mutex);
  ++large.users;
}

ScratchMemory::~ScratchMemory() {
  const std::lock_guard lock(large.mutex);
  if (--large.users > 0) return;
  for (const Block& block : large.blocks) std::free(block.memory);
  large.blocks.clear();
}

// The runtime's own versions of these are weak.

void* halide_malloc(void*, size_t size) {
  if (size < 2 * kLargePage) return AllocatePixels(size);
  size = PixelMemorySize(size);

  const std::lock_guard lock(large.mutex);
  for (Block& block : large.blocks) {
    // A block of 12 MB serves a request for 6 MB, but not one for 4, which would leave more than
    // half of it idle.
    if (block.is_used || block.size < size || block.size > 2 * size) continue;
    block.is_used = true;
    return block.memory;
  }
  void* const memory = AllocatePixels(size);
  if (memory) large.blocks.push_back({memory, size, true});
  return memory;
}

void halide_free(void*, void* memory) {
  // An address off the large page boundary can't be in the list. An aligned one that isn't found
  // there goes to free() as well.
  if (reinterpret_cast<uintptr_t>(memory) % kLargePage == 0) {
    const std::lock_guard lock(large.mutex);
    for (Block& block : large.blocks) {
      if (block.memory != memory) continue;
      block.is_used = false;
      return;
    }
  }
  std::free(memory);
}
