/*
 * Counts the pixels of a planar 8-bit image that have the colour of skin and writes their share, 1
 * for all of them, as a float to result. Arguments that don't fit are refused before a pixel is
 * read, with Halide's own error codes.
 */
#include "pipelines/skin_color_percentage.h"

#include <cstddef>

namespace {

// n / (2^24 - 1), exactly.
int ToByte(uint32_t n) { return static_cast<int>((n + 1 + (n >> 24)) >> 24); }

// An ellipse in the chroma plane, for colours that are neither almost black nor almost white.
bool IsSkin(uint8_t red, uint8_t green, uint8_t blue) {
  // The sums fit into 32 bits, though some of their parts are negative.
  const uint32_t r = 257 * red, g = 257 * green, b = 257 * blue;
  const int luma = ToByte(19595 * r + 38469 * g + 7471 * b + 32767);
  // The weights add up to 1, so greys stay in the middle: black gives 127 and white 128.
  const float cb = ToByte(2147450879 + 32768 * b - 11075 * r - 21692 * g);
  const float cr = ToByte(2147450879 + 32768 * r - 27459 * g - 5308 * b);

  constexpr float kSine = 0.7193398f, kCosine = 0.6946584f;  // of 46 degrees
  const float u = cb * kCosine + cr * kSine - 183.86554f;
  const float v = cb * kSine - cr * kCosine + 39.930702f;
  // Within 640000, u reaches 20 at most and v 40: the half axes of the ellipse.
  const float distance = v * v * 400 + u * u * 1600;
  const float difference = cb - cr;
  // Greys have a difference of 0 and fail the limit of -39. Joining with & avoids branches in the
  // loop over pixels.
  return (distance <= 640000) & (difference >= -100) & (difference <= -39) & (luma >= 20) & (luma <= 245);
}

}  // namespace

int skin_color_percentage(buffer_t* input, buffer_t* result) {
  if (!input || !result) return -12;
  if (input->elem_size != 1 || result->elem_size != 4) return -3;
  // Channels 0 to 2 must be there, but the buffer may begin with a lower one.
  if (input->min[0] || input->min[1] || input->min[2] > 0 || input->min[2] + input->extent[2] < 3) return -4;
  if (input->stride[0] != 1) return -8;

  const int width = input->extent[0], height = input->extent[1];
  const ptrdiff_t channel = input->stride[2];
  // Host points at channel min[2]. If that is -1, this moves on by one plane to channel 0.
  const uint8_t* row = input->host - input->min[2] * channel;
  int skin_pixels = 0;
  for (int y = 0; y < height; ++y, row += input->stride[1]) {
    for (int x = 0; x < width; ++x) skin_pixels += IsSkin(row[x], row[x + channel], row[x + 2 * channel]);
  }
  *reinterpret_cast<float*>(result->host) = static_cast<float>(skin_pixels) / static_cast<float>(width * height);
  return 0;
}
