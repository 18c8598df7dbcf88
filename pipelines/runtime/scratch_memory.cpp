/*
 * Keeps blocks of 4 MB and more in one list behind a mutex and hands them out again while a
 * ScratchMemory object lives. Smaller requests pass the list by. Halide's malloc and free lead to
 * the same two functions, so pipelines and C++ containers share the blocks. When the last object
 * goes, unused blocks are freed; those still in use follow when they are given back.
 */
#include "pipelines/runtime/scratch_memory.h"

#include <HalideRuntime.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <mutex>
#include <vector>

#include "pipelines/runtime/pixel_memory.h"

namespace {

struct Block {
  void* memory;
  size_t size;
  bool is_used;
};

struct LargeBlocks {
  std::mutex mutex;
  int users = 0;
  std::vector<Block> blocks;
};

// Never destroyed: workers may still compute when the process ends.
auto& large = *new LargeBlocks;

}  // namespace

ScratchMemory::ScratchMemory() {
  const std::lock_guard lock(large.mutex);
  ++large.users;
}

ScratchMemory::~ScratchMemory() {
  const std::lock_guard lock(large.mutex);
  if (--large.users > 0) return;
  // Blocks in use move to the front and stay listed, so that Free() can still find them.
  const auto spare = std::partition(large.blocks.begin(), large.blocks.end(), [](const Block& b) { return b.is_used; });
  std::for_each(spare, large.blocks.end(), [](const Block& block) { std::free(block.memory); });
  large.blocks.erase(spare, large.blocks.end());
}

void* ScratchMemory::Allocate(size_t size) {
  if (size < 2 * kLargePage) return AllocatePixels(size);
  size = PixelMemorySize(size);

  const std::lock_guard lock(large.mutex);
  for (Block& block : large.blocks) {
    // At least half of a block must be needed. A request for 5 MB is rounded up to 6 and takes the
    // first free block of 6 to 12 MB.
    if (block.is_used || block.size < size || block.size > 2 * size) continue;
    block.is_used = true;
    return block.memory;
  }
  void* const memory = AllocatePixels(size);
  if (!memory) return nullptr;
  try {
    large.blocks.push_back({memory, size, true});
  } catch (const std::bad_alloc&) {
    // Free() gives what stands in no list straight back to the system.
  }
  return memory;
}

void ScratchMemory::Free(void* memory) {
  // Listed blocks start on a large page, so most small ones get by without the lock. Null passes
  // this test too, matches no block and reaches free(), which ignores it.
  if (reinterpret_cast<uintptr_t>(memory) % kLargePage == 0) {
    const std::lock_guard lock(large.mutex);
    const auto block = std::find_if(large.blocks.begin(), large.blocks.end(),
                                    [memory](const Block& block) { return block.memory == memory; });
    if (block != large.blocks.end()) {
      block->is_used = false;
      if (large.users > 0) return;
      large.blocks.erase(block);
    }
  }
  std::free(memory);
}

// The runtime's own versions of these are weak.
void* halide_malloc(void*, size_t size) { return ScratchMemory::Allocate(size); }
void halide_free(void*, void* memory) { ScratchMemory::Free(memory); }
