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

// One row of a pass with a symmetric kernel; at( t ) answers the samples that lie t places on.
template <class At>
void ConvolveRow(const std::vector<float>& kernel, int width, const At& at, float* out) {
  const int half = static_cast<int>(kernel.size()) / 2;
  const float* centre = at(0);
  for (int x = 0; x < width; ++x) out[x] = kernel[half] * centre[x];
  for (int t = 1; t <= half; ++t) {
    const float *before = at(-t), *after = at(t), weight = kernel[half + t];
    for (int x = 0; x < width; ++x) out[x] += weight * (before[x] + after[x]);
  }
}

// Beyond its edges the image goes on with its last pixels, or with 0.
FloatImage Convolved(const FloatImage& image, const std::vector<float>& kernel, bool repeats_edges,
                     WorkerThreadPool* pool) {
  const int half = static_cast<int>(kernel.size()) / 2, width = image.width, last = image.height - 1;
  const std::vector<float> zeros(width);
  FloatImage convolved(width, image.height);
  pool->RunBands(image.height, [&](int first, int end) {
    // Down the columns first, into a single row that stays in the cache; then along that row.
    std::vector<float> level(width + 2 * half);
    float* const inner = level.data() + half;
    for (int y = first; y < end; ++y) {
      const auto row = [&](int t) {
        const int nearest = std::clamp(y + t, 0, last);
        return repeats_edges || nearest == y + t ? image.row(nearest) : zeros.data();
      };
      ConvolveRow(kernel, width, row, inner);
      if (repeats_edges) {
        std::fill_n(level.data(), half, inner[0]);
        std::fill_n(inner + width, half, inner[width - 1]);
      }
      ConvolveRow(
          kernel, width, [&](int t) { return inner + t; }, convolved.row(y));
    }
  });
  return convolved;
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

  return Convolved(image, kernel, true, pool);
}

FloatImage Convolved(const FloatImage& image, const std::vector<float>& kernel, WorkerThreadPool* pool) {
  return Convolved(image, kernel, false, pool);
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
