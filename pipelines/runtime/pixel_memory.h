#pragma once

#include <cstddef>
#include <cstdint>

constexpr size_t kLargePage = 2 << 20;

// How much memory a photo's pixels get: whole large pages, since a rest would come in small ones. Less than two of them
// are not worth it.
constexpr size_t PixelMemorySize(size_t size) {
  return size < 2 * kLargePage ? size : (size + kLargePage - 1) / kLargePage * kLargePage;
}

// Memory for pixels, aligned for any vector, to be given back with free(); null when there is none.
uint8_t* AllocatePixels(size_t size);
