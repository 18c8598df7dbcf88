#pragma once

#include <cstdint>
#include <cstring>

namespace brisel_mobile_tamm::base::image {

// The four channels of a pixel side by side, for arithmetic that the compiler turns into one instruction.
typedef float PixelVector __attribute__((vector_size(16)));

inline PixelVector LoadPixel(const uint8_t* rgba) {
  typedef uint8_t Bytes __attribute__((vector_size(4)));
  Bytes bytes;
  std::memcpy(&bytes, rgba, sizeof bytes);
  return __builtin_convertvector(bytes, PixelVector);
}

// Truncates values of 0 to 255.
inline void StorePixel(PixelVector value, uint8_t* rgba) {
  typedef int32_t Integers __attribute__((vector_size(16)));
  typedef uint8_t Bytes __attribute__((vector_size(4)));
  const Bytes bytes = __builtin_convertvector(__builtin_convertvector(value, Integers), Bytes);
  std::memcpy(rgba, &bytes, sizeof bytes);
}

inline void StoreOpaquePixel(PixelVector value, uint8_t* rgba) {
  value[3] = 255;
  StorePixel(value, rgba);
}

}  // namespace brisel_mobile_tamm::base::image
