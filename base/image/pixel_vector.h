#pragma once

#include <cstdint>
#include <cstring>
#if defined(__SSE2__)
#include <emmintrin.h>
#endif

namespace brisel_mobile_tamm::base::image {

// The four channels of a pixel side by side, for arithmetic that the compiler turns into one instruction.
typedef float PixelVector __attribute__((vector_size(16)));
typedef int32_t PixelIntegers __attribute__((vector_size(16)));

// Storing keeps the lowest byte of each.
#if defined(__clang__)
typedef uint8_t PixelBytes __attribute__((vector_size(4)));

inline PixelIntegers LoadPixelIntegers(const uint8_t* rgba) {
  PixelBytes bytes;
  std::memcpy(&bytes, rgba, sizeof bytes);
  return __builtin_convertvector(bytes, PixelIntegers);
}

inline void StorePixelIntegers(PixelIntegers value, uint8_t* rgba) {
  const PixelBytes bytes = __builtin_convertvector(value, PixelBytes);
  std::memcpy(rgba, &bytes, sizeof bytes);
}
#else  // GCC converts bytes one after the other unless it is told how to do it at once
typedef uint8_t PixelBytes __attribute__((vector_size(16)));
typedef uint16_t PixelShorts __attribute__((vector_size(16)));

inline PixelIntegers LoadPixelIntegers(const uint8_t* rgba) {
  int32_t pixel;
  std::memcpy(&pixel, rgba, sizeof pixel);
  const auto bytes = (PixelBytes)PixelIntegers{pixel};
  const auto shorts =
      (PixelShorts)__builtin_shufflevector(bytes, PixelBytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23);
  return (PixelIntegers)__builtin_shufflevector(shorts, PixelShorts{}, 0, 8, 1, 9, 2, 10, 3, 11);
}

inline void StorePixelIntegers(PixelIntegers value, uint8_t* rgba) {
#if defined(__SSE2__)
  const __m128i low = (__m128i)(value & 255), shorts = _mm_packs_epi32(low, low);
  const auto bytes = (PixelIntegers)_mm_packus_epi16(shorts, shorts);
#else
  const auto shorts = (PixelShorts)value;
  const auto pairs = (PixelBytes)__builtin_shufflevector(shorts, shorts, 0, 2, 4, 6, 0, 2, 4, 6);
  const auto bytes =
      (PixelIntegers)__builtin_shufflevector(pairs, pairs, 0, 2, 4, 6, 8, 10, 12, 14, 0, 2, 4, 6, 8, 10, 12, 14);
#endif
  const int32_t pixel = bytes[0];
  std::memcpy(rgba, &pixel, sizeof pixel);
}
#endif

inline PixelVector LoadPixel(const uint8_t* rgba) {
  return __builtin_convertvector(LoadPixelIntegers(rgba), PixelVector);
}

// Truncates values of 0 to 255.
inline void StorePixel(PixelVector value, uint8_t* rgba) {
  StorePixelIntegers(__builtin_convertvector(value, PixelIntegers), rgba);
}

inline void StoreOpaquePixel(PixelVector value, uint8_t* rgba) {
  value[3] = 255;
  StorePixel(value, rgba);
}

}  // namespace brisel_mobile_tamm::base::image
