#pragma once

#include <cstddef>
#include <cstdint>

constexpr size_t kLargePage = 2 << 20;

// Memory for pixels, aligned for any vector and in large pages when it fills two of them, to be given back with free();
// null when there is none.
uint8_t* AllocatePixels(size_t size);
