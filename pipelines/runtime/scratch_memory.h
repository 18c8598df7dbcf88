#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <utility>
#include <vector>

// Memory for what lies between the stages of pipelines. While one of these exists, blocks of a photo's size pass from
// stage to stage instead of going back to the system, which needs longer to hand them out than most stages to fill
// them.
class ScratchMemory {
 public:
  ScratchMemory();
  ~ScratchMemory();
  ScratchMemory(const ScratchMemory&) = delete;

  // Null when there is none. A block may outlive the stages.
  static void* Allocate(size_t size);
  static void Free(void* memory);
};

struct ScratchFree {
  void operator()(void* memory) const { ScratchMemory::Free(memory); }
};
using ScratchBlock = std::unique_ptr<void, ScratchFree>;

template <class Value>
struct ScratchAllocator {
  using value_type = Value;

  ScratchAllocator() = default;
  template <class Other>
  ScratchAllocator(const ScratchAllocator<Other>&) {}

  Value* allocate(size_t count) {
    void* const memory = ScratchMemory::Allocate(count * sizeof(Value));
    return memory ? static_cast<Value*>(memory) : throw std::bad_alloc();
  }
  void deallocate(Value* memory, size_t) { ScratchMemory::Free(memory); }

  void construct(Value*) {}
  template <class Other, class... Arguments>
  void construct(Other* value, Arguments&&... arguments) {
    new (value) Other(std::forward<Arguments>(arguments)...);
  }

  friend bool operator==(const ScratchAllocator&, const ScratchAllocator&) { return true; }
  friend bool operator!=(const ScratchAllocator&, const ScratchAllocator&) { return false; }
};

// Of numbers in such memory. They are not cleared: whoever makes one fills it.
template <class Value>
using ScratchVector = std::vector<Value, ScratchAllocator<Value>>;
