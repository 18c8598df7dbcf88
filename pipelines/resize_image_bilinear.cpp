#include "pipelines/resize_image_bilinear.h"

#include <algorithm>

namespace {

// The two source pixels that a pixel of the result lies between, and the weight of the second out of 255.
struct Position {
  int first, second, weight;
};

Position SourcePosition(int position, int src_size, int dst_size) {
  const int64_t steps = std::max(dst_size - 1, 1);
  const int64_t source = position * ((65536LL * (src_size - 1) + steps / 2) / steps);
  const int whole = static_cast<int>(source >> 16);
  return {std::clamp(whole, 0, src_size - 1), std::clamp(whole + 1, 0, src_size - 1),
          static_cast<int>(source & 0xFFFF) / 257};
}

int Blend(int a, int b, int weight) {
  const int sum = a * (255 - weight) + b * weight + 128;
  return (sum + (sum >> 8)) >> 8;
}

}  // namespace

int resize_image_bilinear(buffer_t* input, int32_t src_width, int32_t src_height, int32_t src_channels,
                          int32_t dst_width, int32_t dst_height, int32_t /*dst_channels*/, buffer_t* output) {
  const auto at = [](const buffer_t* buffer, int x, int y, int c) -> uint8_t& {
    return buffer->host[static_cast<int64_t>(x) * buffer->stride[0] + static_cast<int64_t>(y) * buffer->stride[1] +
                        static_cast<int64_t>(c) * buffer->stride[2]];
  };
  for (int y = 0; y < output->extent[1]; ++y) {
    const Position row = SourcePosition(y, src_height, dst_height);
    for (int x = 0; x < output->extent[0]; ++x) {
      const Position column = SourcePosition(x, src_width, dst_width);
      for (int c = 0; c < output->extent[2]; ++c) {
        const auto blend_row = [&](int y) {
          return Blend(at(input, column.first, y, c), at(input, column.second, y, c), column.weight);
        };
        at(output, x, y, c) = c < src_channels ? Blend(blend_row(row.first), blend_row(row.second), row.weight) : 255;
      }
    }
  }
  return 0;
}
