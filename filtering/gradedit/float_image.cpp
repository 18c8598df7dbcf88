#include "filtering/gradedit/float_image.h"

#include <algorithm>
#include <cmath>

namespace brisel_mobile_tamm::filtering::gradedit {
namespace {

using base::thread::WorkerThreadPool;

template <class Row>
void ForRows(int height, WorkerThreadPool* pool, const Row& row) {
  pool->RunBands(height, [&](int first, int end) {
    for (int y = first; y < end; ++y) row(y);
  });
}

FloatImage Halved(const FloatImage& image, WorkerThreadPool* pool) {
  FloatImage half(image.width / 2, image.height / 2);
  ForRows(half.height, pool, [&](int y) {
    const float *top = image.row(2 * y), *bottom = image.row(2 * y + 1);
    float* out = half.row(y);
    for (int x = 0; x < half.width; ++x) {
      out[x] = 0.25f * (top[2 * x] + top[2 * x + 1] + bottom[2 * x] + bottom[2 * x + 1]);
    }
  });
  return half;
}

// Where the middle of a pixel lies between two of an image of another size.
struct Position {
  Position(int index, int size, int source_size) {
    const float place = std::clamp((index + 0.5f) * source_size / size - 0.5f, 0.0f, float(source_size - 1));
    first = static_cast<int>(place);
    second = std::min(first + 1, source_size - 1);
    weight = place - first;
  }
  int first, second;
  float weight;  // of the second
};

FloatImage Interpolated(const FloatImage& image, int width, int height, WorkerThreadPool* pool) {
  std::vector<Position> columns;
  for (int x = 0; x < width; ++x) columns.emplace_back(x, width, image.width);
  FloatImage resized(width, height);
  ForRows(height, pool, [&](int y) {
    const Position row(y, height, image.height);
    const float *top = image.row(row.first), *bottom = image.row(row.second);
    float* out = resized.row(y);
    for (int x = 0; x < width; ++x) {
      const Position& column = columns[x];
      const float above = top[column.first] + (top[column.second] - top[column.first]) * column.weight;
      const float below = bottom[column.first] + (bottom[column.second] - bottom[column.first]) * column.weight;
      out[x] = above + (below - above) * row.weight;
    }
  });
  return resized;
}

}  // namespace

FloatImage FromLuma(const base::image::ImageDataWrapper& luma) {
  FloatImage image(luma.width(), luma.height());
  for (int y = 0; y < image.height; ++y) {
    const uint8_t* in = luma.RowPointer(y);
    std::transform(in, in + image.width, image.row(y), [](uint8_t level) { return level * 0.003921569f; });
  }
  return image;
}

FloatImage Resized(const FloatImage& image, int width, int height, WorkerThreadPool* pool) {
  if (width <= image.width / 2 && height <= image.height / 2) return Resized(Halved(image, pool), width, height, pool);
  return Interpolated(image, width, height, pool);
}

FloatImage FitInto(const FloatImage& image, int limit, WorkerThreadPool* pool) {
  const int longest = std::max(image.width, image.height);
  if (longest <= limit) return image;
  const float scale = static_cast<float>(limit) / longest;
  return Resized(image, std::max<int>(1, std::lround(image.width * scale)),
                 std::max<int>(1, std::lround(image.height * scale)), pool);
}

FloatImage GaussianBlurred(const FloatImage& image, int taps, WorkerThreadPool* pool) {
  taps |= 1;
  const float sigma = 0.3f * ((taps - 1) * 0.5f - 1) + 0.8f;
  std::vector<float> kernel(taps);
  float sum = 0;
  for (int i = 0; i < taps; ++i) {
    const float x = i - taps / 2;
    sum += kernel[i] = std::exp(-0.5f * x * x / (sigma * sigma));
  }
  for (float& weight : kernel) weight /= sum;

  // The edge pixels are repeated.
  FloatImage level(image.width, image.height), blurred(image.width, image.height);
  const int half = taps / 2;
  ForRows(image.height, pool, [&](int y) {
    for (int x = 0; x < image.width; ++x) {
      float value = 0;
      for (int t = 0; t < taps; ++t) value += kernel[t] * image.row(y)[std::clamp(x + t - half, 0, image.width - 1)];
      level.row(y)[x] = value;
    }
  });
  ForRows(image.height, pool, [&](int y) {
    float* out = blurred.row(y);
    for (int t = 0; t < taps; ++t) {
      const float* in = level.row(std::clamp(y + t - half, 0, image.height - 1));
      for (int x = 0; x < image.width; ++x) out[x] += kernel[t] * in[x];
    }
  });
  return blurred;
}

FloatImage Convolved(const FloatImage& image, const std::vector<float>& kernel, WorkerThreadPool* pool) {
  const int half = static_cast<int>(kernel.size()) / 2, width = image.width;
  FloatImage level(width, image.height), convolved(width, image.height);
  // Tap by tap over whole rows: each is a plain loop.
  ForRows(image.height, pool, [&](int y) {
    const float* in = image.row(y);
    float* out = level.row(y);
    for (int t = -half; t <= half; ++t) {
      const float weight = kernel[t + half];
      for (int x = std::max(0, -t), end = std::min(width, width - t); x < end; ++x) out[x] += weight * in[x + t];
    }
  });
  ForRows(image.height, pool, [&](int y) {
    float* out = convolved.row(y);
    for (int t = std::max(-half, -y); t <= std::min(half, image.height - 1 - y); ++t) {
      const float weight = kernel[t + half];
      const float* in = level.row(y + t);
      for (int x = 0; x < width; ++x) out[x] += weight * in[x];
    }
  });
  return convolved;
}

FloatImage Padded(const FloatImage& image, int border) {
  FloatImage padded(image.width + 2 * border, image.height + 2 * border);
  for (int y = 0; y < image.height; ++y) {
    std::copy_n(image.row(y), image.width, padded.row(y + border) + border);
  }
  return padded;
}

FloatImage Unpadded(const FloatImage& image, int border) {
  FloatImage inner(image.width - 2 * border, image.height - 2 * border);
  for (int y = 0; y < inner.height; ++y) std::copy_n(image.row(y + border) + border, inner.width, inner.row(y));
  return inner;
}

}  // namespace brisel_mobile_tamm::filtering::gradedit
