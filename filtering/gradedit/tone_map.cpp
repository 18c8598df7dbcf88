/*
 * Weakens the large contrasts of a brightness image and keeps its fine structure, by changing
 * gradients in place of pixels. Factors for the gradients come from a pyramid of smaller copies;
 * they are applied to a smoothened image, whose negative divergence is then integrated by the
 * Poisson solver. The solution has no fixed brightness or scale, so the last step stretches it to
 * bytes and ties it to the original again. Pixels are expected from 0 to 1, and images must have
 * at least one row and one column.
 */
#include "filtering/gradedit/tone_map.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <mutex>
#include <numeric>

#include "base/math/trunc_to_int.h"
#include "filtering/gradedit/poisson.h"

namespace brisel_mobile_tamm::filtering::gradedit {
namespace {

using base::thread::WorkerThreadPool;

// Calls step( x, left, right ) along a row. Beyond its ends a pixel is its own neighbour.
template <class Step>
void ForEachWithNeighbours(int width, const Step& step) {
  // With a width of 1 this is the only call, and both neighbours are pixel 0. With a width of 2
  // the loop below is empty.
  step(0, 0, std::min(1, width - 1));
  for (int x = 1; x < width - 1; ++x) step(x, x - 1, x + 1);
  if (width > 1) step(width - 1, width - 2, width - 1);
}

// What each gradient of an image is multiplied with, as far as its own level of detail goes.
FloatImage LevelFactors(const FloatImage& image, int level, float alpha, float beta, WorkerThreadPool* pool) {
  // Holds the gradients at first; the second pass overwrites them with the factors once the mean
  // is known.
  FloatImage factors(image.width, image.height);
  // The differences span two pixels, hence 1/2 at level 0. Each further level halves the scale
  // again, as its pixels are twice as far apart: 1/8 at level 2.
  const float scale = std::ldexp(1.0f, -(level + 1));
  // One sum for each row lets rows run in parallel without a shared total, and adds up in the same
  // order however they are divided.
  std::vector<double> sums(image.height);  // of each row's gradients
  ForRows(image.height, pool, [&](int y) {
    const float *above = image.row(std::max(y - 1, 0)), *below = image.row(std::min(y + 1, image.height - 1));
    const float* row = image.row(y);
    float* gradients = factors.row(y);
    ForEachWithNeighbours(image.width, [=](int x, int left, int right) {
      const float dx = row[right] - row[left], dy = below[x] - above[x];
      gradients[x] = std::sqrt(dx * dx + dy * dy) * scale;
    });
    sums[y] = std::accumulate(gradients, gradients + image.width, 0.0);
  });
  const double mean = std::accumulate(sums.begin(), sums.end(), 0.0) / factors.values.size();
  const float threshold = alpha * static_cast<float>(mean);
  ForRows(image.height, pool, [&](int y) {
    float* const row = factors.row(y);
    // Gradients up to the threshold keep the factor 1. With a beta of 0.5, one of four times the
    // threshold gets 4 to the power of -0.5, which is 0.5. In a flat image the threshold is 0 and
    // no gradient exceeds it, so nothing is divided by 0.
    std::transform(row, row + image.width, row,
                   [=](float value) { return value > threshold ? std::pow(value / threshold, beta - 1) : 1; });
  });
  return factors;
}

// From the coarsest level to the finest, so that large contrasts are compressed as a whole, without halos.
FloatImage Attenuation(const FloatImage& image, int level, const ToneMapSettings& settings, WorkerThreadPool* pool) {
  // A longer side of 1200 goes through 600 and 300 to 150, where the recursion ends.
  constexpr int kCoarsestSide = 256;
  FloatImage factors = LevelFactors(image, level, settings.alpha, settings.beta, pool);
  if (std::max(image.width, image.height) <= kCoarsestSide) return factors;
  const FloatImage half = Resized(image, std::max(1, image.width / 2), std::max(1, image.height / 2), pool);
  FloatImage coarser = Resized(Attenuation(half, level + 1, settings, pool), image.width, image.height, pool);
  // True only in the call right above the coarsest level, at 300 in that example, so the enlarged
  // factors are blurred once and not on every level.
  const bool is_first_step = std::max(half.width, half.height) <= kCoarsestSide;
  if (is_first_step) coarser = GaussianBlurred(coarser, 5, pool);
  // The factors multiply over the levels, so an edge that is strong at several sizes is weakened
  // several times.
  std::transform(factors.values.begin(), factors.values.end(), coarser.values.begin(), factors.values.begin(),
                 [](float a, float b) { return a * b; });
  return factors;
}

// Draws small differences to the surroundings in: noise and grain would otherwise count as structure.
FloatImage Smoothened(const FloatImage& luma, const ToneMapSettings& settings, WorkerThreadPool* pool) {
  // Differences up to the clamp shrink to 1 - weight of themselves, while larger ones lose a fixed
  // amount and edges survive. With a clamp of 0.02 and a weight of 0.6, 0.01 becomes 0.004, but
  // 0.3 only 0.288.
  const FloatImage blurred = GaussianBlurred(FitInto(luma, 512, pool), settings.blur_taps, pool);
  FloatImage smooth = Resized(blurred, luma.width, luma.height, pool);
  const float clamp = settings.smoothen_clamp, weight = settings.smoothen_weight;
  ForRows(luma.height, pool, [&](int y) {
    const float* row = luma.row(y);
    std::transform(row, row + luma.width, smooth.row(y), smooth.row(y), [=](float value, float surroundings) {
      return value - weight * std::clamp(value - surroundings, -clamp, clamp);
    });
  });
  return smooth;
}

// Of the attenuated gradients. Nothing crosses the image's edge.
FloatImage NegativeDivergence(const FloatImage& image, const FloatImage& attenuation, WorkerThreadPool* pool) {
  // Each gradient is weighted with the factor of the pixel where it starts, also when seen from
  // the pixel where it ends. It so enters two pixels with opposite signs, and the whole result
  // sums to 0 but for rounding. A row of 0, 0, 1, 1 with factors of 1 gives 0, -1, 1, 0.
  FloatImage result(image.width, image.height);
  ForRows(image.height, pool, [&](int y) {
    const int previous = std::max(y - 1, 0), next = std::min(y + 1, image.height - 1);
    const float *above = image.row(previous), *row = image.row(y), *below = image.row(next);
    const float *factor = attenuation.row(y), *factor_above = attenuation.row(previous);
    float* out = result.row(y);
    ForEachWithNeighbours(image.width, [=](int x, int left, int right) {
      const float to_right = (row[right] - row[x]) * factor[x], from_left = (row[x] - row[left]) * factor[left];
      const float down = (below[x] - row[x]) * factor[x], from_above = (row[x] - above[x]) * factor_above[x];
      out[x] = -((to_right - from_left) + (down - from_above));
    });
  });
  return result;
}

struct Range {
  float low, high;
};

Range RangeOf(const FloatImage& image, WorkerThreadPool* pool) {
  std::vector<Range> rows(image.height);
  ForRows(image.height, pool, [&](int y) {
    const float* row = image.row(y);
    Range range = {row[0], row[0]};
    for (int x = 1; x < image.width; ++x) {
      range.low = std::min(range.low, row[x]);
      range.high = std::max(range.high, row[x]);
    }
    rows[y] = range;
  });
  return std::accumulate(rows.begin(), rows.end(), rows[0], [](const Range& a, const Range& b) {
    return Range{std::min(a.low, b.low), std::max(a.high, b.high)};
  });
}

constexpr int kBins = 1024;  // of the histogram that finds the black and the white point

// The values below which the settings' shares of the pixels lie.
Range BlackAndWhite(const FloatImage& image, const Range& range, float step, const ToneMapSettings& settings,
                    WorkerThreadPool* pool) {
  std::vector<int> counts(kBins);
  std::mutex mutex;
  // Each band counts into its own histogram and takes the lock just once, to add it.
  pool->RunBands(image.height, [&](int first, int end) {
    std::vector<int> part(kBins);
    // Runs over all rows of the band as one stretch, which needs rows that follow each other
    // without gaps.
    std::for_each(image.row(first), image.row(end),
                  [&](float value) { ++part[std::min(static_cast<int>((value - range.low) / step), kBins - 1)]; });
    const std::lock_guard lock(mutex);
    std::transform(part.begin(), part.end(), counts.begin(), counts.begin(), std::plus<>());
  });
  Range points = range;
  double share = 0;
  for (int bin = 0; bin < kBins; ++bin) {
    const double next = share + static_cast<double>(counts[bin]) / image.values.size();
    // The point is the lower edge of the bin in which the share is crossed: if 0.004 of the pixels
    // lie before bin 7 and 0.012 up to its end, a black point of 0.01 gives low + 7 * step. A
    // share of 0 is never crossed, and the lowest value stays.
    if (share < settings.blackpoint && settings.blackpoint < next) points.low = range.low + bin * step;
    if (share < settings.whitepoint && settings.whitepoint < next) points.high = range.low + bin * step;
    share = next;
  }
  return points;
}

// Between robust black and white points, and within a factor of three of the photo in shadows and lights.
ToneMap Stretched(const FloatImage& solution, const FloatImage& luma, const ToneMapSettings& settings,
                  WorkerThreadPool* pool) {
  ToneMap map{solution.width, solution.height, std::vector<uint8_t>(solution.values.size())};
  const Range range = RangeOf(solution, pool);
  // One bin fewer than there are puts the highest value at the start of the last bin rather than
  // past it.
  const float step = (range.high - range.low) / (kBins - 1);
  if (!(step > 0)) {  // one colour everywhere: the photo's own tone is its light
    std::transform(luma.values.begin(), luma.values.end(), map.levels.begin(),
                   [](float value) { return base::TruncToInt<uint8_t>(value * 255 + 0.5f); });
    return map;
  }
  const Range points = BlackAndWhite(solution, range, step, settings, pool);
  // The lower bound keeps the division below from failing when both points fall into the same bin.
  const float black = points.low, contrast = std::max(points.high - points.low, 1e-9f);
  ForRows(map.height, pool, [&](int y) {
    const float *value = solution.row(y), *photo_row = luma.row(y);
    uint8_t* out = &map.levels[size_t{1} * map.width * y];
    for (int x = 0; x < map.width; ++x) {
      const float photo = photo_row[x] * 255;
      float level = std::clamp((value[x] - black) / contrast, 0.0f, 1.0f) * 255;
      // Shadows are held back halfway: for a photo level of 20, a level of 200 exceeds 60 and
      // becomes (60 + 200) / 2 = 130.
      level = level > 3 * photo ? (3 * photo + level) / 2 : level;
      // Lights have a firm limit: for a photo level of 240, a level of 100 is 155 below white,
      // more than 3 * 15, and becomes 255 - 45 = 210. For photo levels from 0 to 255 the result
      // stays within a byte.
      level = 255 - level > 3 * (255 - photo) ? 255 + 3 * (photo - 255) : level;
      out[x] = static_cast<uint8_t>(level);
    }
  });
  return map;
}

}  // namespace

// Cancelling is noticed only between steps, so one that has begun runs to its end. The caller then
// gets an empty map.
ToneMap ComputeToneMap(const FloatImage& luma, const ToneMapSettings& settings, const std::atomic<bool>& cancelled,
                       WorkerThreadPool* pool) {
  const ScratchMemory scratch;
  // Large contrasts show as well in a smaller picture.
  const FloatImage attenuation =
      Resized(Attenuation(FitInto(luma, 1200, pool), 0, settings, pool), luma.width, luma.height, pool);
  if (cancelled) return {};
  const FloatImage divergence = NegativeDivergence(Smoothened(luma, settings, pool), attenuation, pool);
  if (cancelled) return {};
  const FloatImage solution = SolvePoisson(divergence, pool);
  if (cancelled) return {};
  return Stretched(solution, luma, settings, pool);
}

}  // namespace brisel_mobile_tamm::filtering::gradedit
