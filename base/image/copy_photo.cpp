#include "base/image/copy_photo.h"

#if defined(__x86_64__) || defined(__ARM_NEON)
#include <algorithm>

#include "pipelines/runtime/run_bands.h"

#if defined(__x86_64__)
#include <immintrin.h>
#define AVX2 __attribute__((target("avx2")))
#else
#include <arm_neon.h>
#endif

namespace brisel_mobile_tamm::base::image {
namespace {

struct Photo {
  uint8_t* bitmap;
  uint8_t* planes;
  size_t size;  // pixels
};
constexpr int kBlock = 32;  // pixels, a vector of each channel

#if defined(__x86_64__)
bool HasVectors() { return __builtin_cpu_supports("avx2"); }

AVX2 inline __m256i Even(__m256i a, __m256i b) {
  const __m256i low = _mm256_set1_epi16(255);
  return _mm256_packus_epi16(_mm256_and_si256(a, low), _mm256_and_si256(b, low));
}
AVX2 inline __m256i Odd(__m256i a, __m256i b) {
  return _mm256_packus_epi16(_mm256_srli_epi16(a, 8), _mm256_srli_epi16(b, 8));
}

AVX2 void ToPlanes(Photo photo, size_t first, size_t end) {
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
  _mm_sfence();  // before other threads are told
}

AVX2 void ToBitmap(Photo photo, size_t first, size_t end) {
  const __m256i alpha = _mm256_set1_epi8(-1);
  for (size_t at = first; at < end; at += kBlock) {
    const auto channel = [&](int c) AVX2 {
      // Unpacking takes the halves for themselves.
      return _mm256_permute4x64_epi64(
          _mm256_loadu_si256(reinterpret_cast<const __m256i*>(photo.planes + c * photo.size + at)), 0xD8);
    };
    const __m256i red = channel(0), green = channel(1), blue = channel(2);
    const __m256i red_green[] = {_mm256_unpacklo_epi8(red, green), _mm256_unpackhi_epi8(red, green)};
    const __m256i blue_alpha[] = {_mm256_unpacklo_epi8(blue, alpha), _mm256_unpackhi_epi8(blue, alpha)};
    auto* to = reinterpret_cast<__m128i*>(photo.bitmap + 4 * at);
    for (int i = 0; i < 2; ++i) {
      const __m256i low = _mm256_unpacklo_epi16(red_green[i], blue_alpha[i]),
                    high = _mm256_unpackhi_epi16(red_green[i], blue_alpha[i]);
      _mm_stream_si128(to + 4 * i, _mm256_castsi256_si128(low));
      _mm_stream_si128(to + 4 * i + 1, _mm256_castsi256_si128(high));
      _mm_stream_si128(to + 4 * i + 2, _mm256_extracti128_si256(low, 1));
      _mm_stream_si128(to + 4 * i + 3, _mm256_extracti128_si256(high, 1));
    }
  }
  _mm_sfence();
}

#else
bool HasVectors() { return true; }

// These processors see by themselves that memory is written without a gap, and don't read it.
void ToPlanes(Photo photo, size_t first, size_t end) {
  for (size_t at = first; at < end; at += 16) {
    const uint8x16x4_t pixels = vld4q_u8(photo.bitmap + 4 * at);
    for (int c = 0; c < 3; ++c) vst1q_u8(photo.planes + c * photo.size + at, pixels.val[c]);
  }
}

void ToBitmap(Photo photo, size_t first, size_t end) {
  uint8x16x4_t pixels;
  pixels.val[3] = vdupq_n_u8(255);
  for (size_t at = first; at < end; at += 16) {
    for (int c = 0; c < 3; ++c) pixels.val[c] = vld1q_u8(photo.planes + c * photo.size + at);
    vst4q_u8(photo.bitmap + 4 * at, pixels);
  }
}
#endif

// Whether these are all pixels of a photo without gaps: of a bitmap, or of its planes.
bool IsPhoto(const buffer_t& buffer, bool is_bitmap) {
  constexpr int kSmallest = 1 << 20;  // what is smaller may be wanted from the caches soon
  const int64_t width = buffer.extent[0], size = width * buffer.extent[1], step = is_bitmap ? 4 : 1;
  return buffer.elem_size == 1 && buffer.host && uintptr_t(buffer.host) % 16 == 0 && width > 0 && size >= kSmallest &&
         size < 1 << 29 && size % kBlock == 0 && buffer.extent[2] == (is_bitmap ? 4 : 3) && buffer.extent[3] == 1 &&
         buffer.stride[0] == step && buffer.stride[1] == step * width && buffer.stride[2] == (is_bitmap ? 1 : size);
}

}  // namespace

bool CopyPhoto(const buffer_t& from, const buffer_t& to) {
  const bool to_planes = from.stride[0] == 4;
  if (!IsPhoto(from, to_planes) || !IsPhoto(to, !to_planes) || !std::equal(from.min, from.min + 4, to.min) ||
      !std::equal(from.extent, from.extent + 2, to.extent) || !HasVectors()) {
    return false;
  }
  const Photo photo = {to_planes ? from.host : to.host, to_planes ? to.host : from.host,
                       size_t(from.extent[0]) * from.extent[1]};
  RunBands(photo.size / kBlock, [&](int first, int end) {
    (to_planes ? ToPlanes : ToBitmap)(photo, size_t(first) * kBlock, size_t(end) * kBlock);
  });
  return true;
}

}  // namespace brisel_mobile_tamm::base::image

#else

bool brisel_mobile_tamm::base::image::CopyPhoto(const buffer_t&, const buffer_t&) { return false; }

#endif
