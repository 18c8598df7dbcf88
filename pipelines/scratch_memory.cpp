#include "pipelines/scratch_memory.h"

#include <HalideRuntime.h>
#include <sys/mman.h>

#include <cstdint>
#include <cstdlib>
#include <mutex>
#include <vector>

namespace {

constexpr size_t kAlignment = 128;
constexpr size_t kLargePage = 2 << 20;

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

void* Allocate(size_t alignment, size_t size) {
  void* memory;
  return posix_memalign(&memory, alignment, size) == 0 ? memory : nullptr;
}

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
  if (size < 2 * kLargePage) return Allocate(kAlignment, size);
  size = (size + kLargePage - 1) / kLargePage * kLargePage;  // what is left over would come in small pages

  const std::lock_guard lock(large.mutex);
  for (Block& block : large.blocks) {
    if (block.is_used || block.size < size || block.size > 2 * size) continue;
    block.is_used = true;
    return block.memory;
  }
  void* const memory = Allocate(kLargePage, size);
  if (!memory) return nullptr;
  madvise(memory, size, MADV_HUGEPAGE);
  large.blocks.push_back({memory, size, true});
  return memory;
}

void halide_free(void*, void* memory) {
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
