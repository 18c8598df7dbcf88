/*
 * Resizes, blurs, convolves and pads images of one float channel, and makes them from 8-bit luma.
 * Operations return a new image whose rows are filled in bands on the thread pool; a band writes
 * rows of its own and only reads the source, so no locks are needed. Resized() halves while it can
 * and interpolates the rest. Convolutions go through RowConvolver, which has scratch rows and is
 * therefore made once per band.
 */
#include "filtering/gradedit/float_image.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/port/logging.h"

namespace brisel_mobile_tamm::filtering::gradedit {
namespace {

using base::thread::WorkerThreadPool;

// Averages blocks of 2 x 2. With an odd size the last row or column drops out: 5 columns give 2.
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
    // Aligns the middles of pixels, not their corners. From 3 pixels to 2, index 0 lies at 0.5 * 3
    // / 2 - 0.5 = 0.25, so it takes 0.75 of pixel 0 and 0.25 of pixel 1. When enlarging, the first
    // places would fall below 0 and the last beyond the end, hence the clamp.
    const float place = std::clamp((index + 0.5f) * source_size / size - 0.5f, 0.0f, float(source_size - 1));
    first = static_cast<int>(place);
    // On the last pixel both are the same, and nothing is read past the end.
    second = std::min(first + 1, source_size - 1);
    weight = place - first;
  }
  int first, second;
  float weight;  // of the second
};

FloatImage Interpolated(const FloatImage& image, int width, int height, WorkerThreadPool* pool) {
  // The same for all rows, so worked out once and then only read by the bands.
  std::vector<Position> columns;
  for (int x = 0; x < width; ++x) columns.emplace_back(x, width, image.width);
  FloatImage resized(width, height);
  pool->RunBands(height, [&](int first, int end) {
    // A row of the image in the new width. The next rows often lie between the same two.
    struct Row {
      int index = -1;
      std::vector<float> values;
    } above, below;
    const auto resize_row = [&](int index, Row* row) {
      if (row->index == index) return;
      row->index = index;
      row->values.resize(width);
      const float* in = image.row(index);
      for (int x = 0; x < width; ++x) {
        const Position& column = columns[x];
        row->values[x] = in[column.first] + (in[column.second] - in[column.first]) * column.weight;
      }
    };
    for (int y = first; y < end; ++y) {
      const Position row(y, height, image.height);
      // Source rows only go up from one y to the next. When they advance by one, the old lower row
      // is the new upper one, and just one row has to be resized.
      if (below.index == row.first) std::swap(above, below);
      resize_row(row.first, &above);
      resize_row(row.second, &below);
      std::transform(above.values.begin(), above.values.end(), below.values.begin(), resized.row(y),
                     [weight = row.weight](float a, float b) { return a + (b - a) * weight; });
    }
  });
  return resized;
}

// Convolves an image row by row with a symmetric kernel, along columns and rows. Beyond its edges the image goes on
// with its last pixels, or with 0.
class RowConvolver {
 public:
  // Keeps references to the image and the kernel, which must outlive it.
  RowConvolver(const FloatImage& image, const std::vector<float>& kernel, bool repeats_edges)
      : image_(image),
        kernel_(kernel),
        repeats_edges_(repeats_edges),
        zeros_(image.width),
        level_(image.width + kernel.size() - 1),
        above_and_below_(kernel.size()) {
    // Sum() has loops for up to kMostTaps / 2 taps on either side; a longer kernel would be summed
    // with the wrong weights.
    CHECK(kernel.size() <= kMostTaps);
    // Pointer i starts i pixels further right, so that index x reaches the neighbours of pixel x.
    // These pointers lead into level_, which must therefore never be resized, nor the object
    // copied.
    for (size_t i = 0; i < kernel.size(); ++i) around_.push_back(level_.data() + i);
  }

  void Convolve(int y, float* out) {
    // Down the columns first, into a single row that stays in the cache; then along that row.
    const int half = static_cast<int>(kernel_.size()) / 2, width = image_.width;
    for (int i = 0; i < static_cast<int>(kernel_.size()); ++i) {
      // For y = 0 and 5 taps the rows are -2 to 2. The first two become row 0 where edges repeat,
      // otherwise the row of zeros.
      const int row = y + i - half, nearest = std::clamp(row, 0, image_.height - 1);
      above_and_below_[i] = repeats_edges_ || nearest == row ? image_.row(nearest) : zeros_.data();
    }
    float* const inner = level_.data() + half;
    Sum(above_and_below_, inner);
    // The ends can be filled after the pass down the columns, since a repeated column would give
    // the same sum. Without repetition they keep the zeros from construction, as Sum() writes only
    // the width of the image.
    if (repeats_edges_) {
      std::fill_n(level_.data(), half, inner[0]);
      std::fill_n(inner + width, half, inner[width - 1]);
    }
    Sum(around_, out);
  }

 private:
  using Samples = std::vector<const float*>;  // for each tap of the kernel those that it weighs

  // The loop over the taps is compiled for each length: the sums then stay in registers.
  template <int kHalf = 0>
  void Sum(const Samples& samples, float* __restrict out) const {
    if constexpr (kHalf < kMostTaps / 2) {
      // Climbs at run time to the instance that fits: 5 taps go from 0 over 1 to 2.
      if (kernel_.size() / 2 > kHalf) return Sum<kHalf + 1>(samples, out);
    }
    float weights[kHalf + 1];
    const float *before[kHalf + 1], *after[kHalf + 1];
    for (int t = 0; t <= kHalf; ++t) {
      // Only the middle and the second half of the kernel are read, which is why it must be odd
      // and symmetric.
      weights[t] = kernel_[kHalf + t];
      before[t] = samples[kHalf - t];
      after[t] = samples[kHalf + t];
    }
    for (int x = 0; x < image_.width; ++x) {
      // At t = 0 both pointers are the middle tap, so it is counted once, outside the loop over
      // pairs.
      float sum = weights[0] * before[0][x];
      for (int t = 1; t <= kHalf; ++t) sum += weights[t] * (before[t][x] + after[t][x]);
      out[x] = sum;
    }
  }

  const FloatImage& image_;
  const std::vector<float>& kernel_;
  const bool repeats_edges_;
  const std::vector<float> zeros_;
  std::vector<float> level_;  // a row that is convolved along columns, with what lies beyond its ends
  Samples above_and_below_, around_;
};

FloatImage Convolved(const FloatImage& image, const std::vector<float>& kernel, bool repeats_edges,
                     WorkerThreadPool* pool) {
  FloatImage convolved(image.width, image.height);
  pool->RunBands(image.height, [&](int first, int end) {
    RowConvolver convolver(image, kernel, repeats_edges);
    for (int y = first; y < end; ++y) convolver.Convolve(y, convolved.row(y));
  });
  return convolved;
}

}  // namespace

FloatImage FromLuma(const base::image::ImageDataWrapper& luma, WorkerThreadPool* pool) {
  FloatImage image(luma.width(), luma.height());
  ForRows(image.height, pool, [&](int y) {
    const uint8_t* in = luma.RowPointer(y);
    std::transform(in, in + image.width, image.row(y), [](uint8_t level) { return level * 0.003921569f; });
  });
  return image;
}

FloatImage Resized(const FloatImage& image, int width, int height, WorkerThreadPool* pool) {
  // Halving needs both sides to be at least twice the target. From 3000 x 2000 to 1000 x 600 it
  // happens once, and 1500 x 1000 is then interpolated.
  if (width > image.width / 2 || height > image.height / 2) return Interpolated(image, width, height, pool);
  FloatImage half = Halved(image, pool);
  // Saves an interpolation that would change nothing.
  if (half.width == width && half.height == height) return half;
  return Resized(half, width, height, pool);
}

FloatImage FitInto(const FloatImage& image, int limit, WorkerThreadPool* pool) {
  const int longest = std::max(image.width, image.height);
  if (longest <= limit) return image;
  const float scale = static_cast<float>(limit) / longest;
  // At least 1, as a thin image would otherwise lose a side: 4000 x 1 with a limit of 1000 would
  // round to a height of 0.
  return Resized(image, std::max<int>(1, std::lround(image.width * scale)),
                 std::max<int>(1, std::lround(image.height * scale)), pool);
}

FloatImage GaussianBlurred(const FloatImage& image, int taps, WorkerThreadPool* pool) {
  // An even number becomes the next odd one, 8 for example 9, so that there is a middle tap. The
  // result may not exceed kMostTaps.
  taps |= 1;
  // Grows with the kernel: 5 taps give 0.3 * (2 - 1) + 0.8 = 1.1.
  const float sigma = 0.3f * ((taps - 1) * 0.5f - 1) + 0.8f;
  std::vector<float> kernel(taps);
  float sum = 0;
  for (int i = 0; i < taps; ++i) {
    const float x = i - taps / 2;
    sum += kernel[i] = std::exp(-0.5f * x * x / (sigma * sigma));
  }
  // Makes the weights add up to 1, so that even areas keep their level.
  for (float& weight : kernel) weight /= sum;

  return Convolved(image, kernel, true, pool);
}

FloatImage Convolved(const FloatImage& image, const std::vector<float>& kernel, WorkerThreadPool* pool) {
  return Convolved(image, kernel, false, pool);
}

FloatImage ConvolvedHalf(const FloatImage& image, const std::vector<float>& kernel, WorkerThreadPool* pool) {
  FloatImage half(image.width / 2, image.height / 2);
  pool->RunBands(half.height, [&](int first, int end) {
    RowConvolver convolver(image, kernel, false);
    std::vector<float> row(image.width);
    for (int y = first; y < end; ++y) {
      // Rows that would be dropped are never computed. Within a row all columns are, and every
      // second one is picked below.
      convolver.Convolve(2 * y, row.data());
      for (int x = 0; x < half.width; ++x) half.row(y)[x] = row[2 * x];
    }
  });
  return half;
}

FloatImage Padded(const FloatImage& image, int border, WorkerThreadPool* pool) {
  FloatImage padded(image.width + 2 * border, image.height + 2 * border);
  ForRows(padded.height, pool, [&](int y) {
    float* const out = padded.row(y);
    if (y < border || y >= border + image.height) {
      // New images are not cleared, so the border has to be written out.
      std::fill_n(out, padded.width, 0.0f);
      return;
    }
    std::fill_n(out, border, 0.0f);
    std::copy_n(image.row(y - border), image.width, out + border);
    std::fill_n(out + border + image.width, border, 0.0f);
  });
  return padded;
}

FloatImage Unpadded(const FloatImage& image, int border, WorkerThreadPool* pool) {
  // The image must be larger than twice the border on each axis for anything to remain.
  FloatImage inner(image.width - 2 * border, image.height - 2 * border);
  ForRows(inner.height, pool, [&](int y) { std::copy_n(image.row(y + border) + border, inner.width, inner.row(y)); });
  return inner;
}

}  // namespace brisel_mobile_tamm::filtering::gradedit
