#pragma once

#include <cstddef>
#include <vector>

#include "pipelines/runtime/buffer.h"

// A descriptor with memory of its own, dense and planar, cleared: what tests and benchmarks hand to pipelines.
template <class T>
class Picture : public buffer_t {
 public:
  explicit Picture(int width, int height = 1, int channels = 1) : elements(size_t(width) * height * channels) {
    host = reinterpret_cast<uint8_t*>(elements.data());
    elem_size = sizeof(T);
    const int extents[] = {width, height, channels, 1};
    for (int d = 0; d < 4; ++d) {
      extent[d] = extents[d];
      stride[d] = d ? stride[d - 1] * extent[d - 1] : 1;
    }
  }
  Picture(Picture&&) = default;

  T& operator()(int x, int y = 0, int c = 0) {
    return reinterpret_cast<T*>(host)[(x - min[0]) * stride[0] + (y - min[1]) * stride[1] + (c - min[2]) * stride[2]];
  }

  std::vector<T> elements;
};

inline void FillWithNoise(Picture<uint8_t>* picture) {
  uint32_t noise = 1;
  for (uint8_t& element : picture->elements) element = (noise = noise * 1664525 + 1013904223) >> 24;
}
