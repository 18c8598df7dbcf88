#include "pipelines/copy_image_uint8_filter.h"

#include "pipelines/copy_any_layout.h"

#if defined(__x86_64__)
#include <immintrin.h>

#include <algorithm>

#include "pipelines/run_bands.h"

#define AVX2 __attribute__((target("avx2")))

namespace {

// A bitmap and the red, green and blue planes of the same photo, without gaps. What is written goes around the caches,
// which spares the memory a read of all that is about to be overwritten. Halide has no such stores.
struct Photo {
  uint8_t* bitmap;
  uint8_t* planes;
  size_t size;  // pixels
};
constexpr int kBlock = 32;  // pixels, a vector of each channel

AVX2 inline __m256i Even(__m256i a, __m256i b) {
  const __m256i low = _mm256_set1_epi16(255);
  return _mm256_packus_epi16(_mm256_and_si256(a, low), _mm256_and_si256(b, low));
}
AVX2 inline __m256i Odd(__m256i a, __m256i b) {
  return _mm256_packus_epi16(_mm256_srli_epi16(a, 8), _mm256_srli_epi16(b, 8));
}

AVX2 void ToPlanes(const Photo& photo, size_t first, size_t end) {
  for (size_t at = first; at < end; at += kBlock) {
    const auto* from = reinterpret_cast<const __m256i*>(photo.bitmap + 4 * at);
    __m256i pixels[4];
    for (int i = 0; i < 4; ++i) pixels[i] = _mm256_loadu_si256(from + i);
    const __m256i red_blue[] = {Even(pixels[0], pixels[1]), Even(pixels[2], pixels[3])};
    const __m256i green_alpha[] = {Odd(pixels[0], pixels[1]), Odd(pixels[2], pixels[3])};
    const __m256i channels[] = {Even(red_blue[0], red_blue[1]), Even(green_alpha[0], green_alpha[1]),
                                Odd(red_blue[0], red_blue[1])};
    for (int c = 0; c < 3; ++c) {
      // Both halves of a vector went their own way; this puts the pixels back into their order.
      const __m256i channel = _mm256_permutevar8x32_epi32(channels[c], _mm256_setr_epi32(0, 4, 1, 5, 2, 6, 3, 7));
      auto* to = reinterpret_cast<__m128i*>(photo.planes + c * photo.size + at);
      _mm_stream_si128(to, _mm256_castsi256_si128(channel));
      _mm_stream_si128(to + 1, _mm256_extracti128_si256(channel, 1));
    }
  }
}

AVX2 void ToBitmap(const Photo& photo, size_t first, size_t end) {
  for (size_t at = first; at < end; at += kBlock / 2) {
    const auto channel = [&](int c) AVX2 {
      return _mm_loadu_si128(reinterpret_cast<const __m128i*>(photo.planes + c * photo.size + at));
    };
    const __m128i red = channel(0), green = channel(1), blue = channel(2), alpha = _mm_set1_epi8(-1);
    const __m128i red_green[] = {_mm_unpacklo_epi8(red, green), _mm_unpackhi_epi8(red, green)};
    const __m128i blue_alpha[] = {_mm_unpacklo_epi8(blue, alpha), _mm_unpackhi_epi8(blue, alpha)};
    auto* to = reinterpret_cast<__m128i*>(photo.bitmap + 4 * at);
    for (int i = 0; i < 2; ++i) {
      _mm_stream_si128(to + 2 * i, _mm_unpacklo_epi16(red_green[i], blue_alpha[i]));
      _mm_stream_si128(to + 2 * i + 1, _mm_unpackhi_epi16(red_green[i], blue_alpha[i]));
    }
  }
}

// Whether these are all pixels of a photo, without gaps.
bool IsPhoto(const buffer_t& buffer, int channels, int step) {
  constexpr int kSmallest = 1 << 20;  // what is smaller may be wanted from the caches soon
  const int64_t width = buffer.extent[0], size = width * buffer.extent[1];
  return buffer.elem_size == 1 && buffer.host && uintptr_t(buffer.host) % 16 == 0 && width > 0 && size >= kSmallest &&
         size < 1 << 29 && size % kBlock == 0 && buffer.extent[2] == channels && buffer.extent[3] == 1 &&
         buffer.stride[0] == step && buffer.stride[1] == step * width && buffer.stride[2] == (step == 1 ? size : 1);
}

bool CopyPhoto(const buffer_t& from, const buffer_t& to) {
  const bool to_planes = IsPhoto(from, 4, 4) && IsPhoto(to, 3, 1), to_bitmap = IsPhoto(from, 3, 1) && IsPhoto(to, 4, 4);
  if (!(to_planes || to_bitmap) || !std::equal(from.min, from.min + 4, to.min) || from.extent[0] != to.extent[0] ||
      from.extent[1] != to.extent[1] || !__builtin_cpu_supports("avx2")) {
    return false;
  }
  const Photo photo = {to_planes ? from.host : to.host, to_planes ? to.host : from.host,
                       size_t(from.extent[0]) * from.extent[1]};
  RunBands(photo.size / kBlock, [&](int first, int end) {
    (to_planes ? ToPlanes : ToBitmap)(photo, size_t(first) * kBlock, size_t(end) * kBlock);
    _mm_sfence();  // before other threads are told
  });
  return true;
}

}  // namespace
#endif

int copy_image_uint8_filter(buffer_t* copy_input, buffer_t* copy_output) {
#if defined(__x86_64__)
  if (copy_input && copy_output && CopyPhoto(*copy_input, *copy_output)) return 0;
#endif
  return copy_any_layout(copy_input, copy_output);
}
