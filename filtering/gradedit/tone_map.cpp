#include "filtering/gradedit/tone_map.h"

#include <algorithm>
#include <cmath>

#include "base/math/trunc_to_int.h"
#include "filtering/gradedit/poisson.h"

namespace brisel_mobile_tamm::filtering::gradedit {
namespace {

using base::thread::WorkerThreadPool;

// What each gradient of an image is multiplied with, as far as its own level of detail goes.
FloatImage LevelFactors(const FloatImage& image, int level, float alpha, float beta) {
  FloatImage gradients(image.width, image.height);
  const float scale = std::ldexp(1.0f, -(level + 1));
  double sum = 0;
  for (int y = 0; y < image.height; ++y) {
    const float *above = image.row(std::max(y - 1, 0)), *below = image.row(std::min(y + 1, image.height - 1));
    const float* row = image.row(y);
    for (int x = 0; x < image.width; ++x) {
      const float dx = row[std::min(x + 1, image.width - 1)] - row[std::max(x - 1, 0)], dy = below[x] - above[x];
      sum += gradients.row(y)[x] = std::sqrt(dx * dx + dy * dy) * scale;
    }
  }
  const float threshold = alpha * static_cast<float>(sum / gradients.values.size());
  for (float& value : gradients.values) value = value > threshold ? std::pow(value / threshold, beta - 1) : 1;
  return gradients;
}

// From the coarsest level to the finest, so that large contrasts are compressed as a whole, without halos.
FloatImage Attenuation(const FloatImage& image, int level, const ToneMapSettings& settings, WorkerThreadPool* pool) {
  constexpr int kCoarsestSide = 256;
  FloatImage factors = LevelFactors(image, level, settings.alpha, settings.beta);
  if (std::max(image.width, image.height) <= kCoarsestSide) return factors;
  const FloatImage half = Resized(image, std::max(1, image.width / 2), std::max(1, image.height / 2), pool);
  FloatImage coarser = Resized(Attenuation(half, level + 1, settings, pool), image.width, image.height, pool);
  const bool is_first_step = std::max(half.width, half.height) <= kCoarsestSide;
  if (is_first_step) coarser = GaussianBlurred(coarser, 5, pool);
  std::transform(factors.values.begin(), factors.values.end(), coarser.values.begin(), factors.values.begin(),
                 [](float a, float b) { return a * b; });
  return factors;
}

// Draws small differences to the surroundings in: noise and grain would otherwise count as structure.
FloatImage Smoothened(const FloatImage& luma, const ToneMapSettings& settings, WorkerThreadPool* pool) {
  const FloatImage blurred = GaussianBlurred(FitInto(luma, 512, pool), settings.blur_taps, pool);
  FloatImage smooth = Resized(blurred, luma.width, luma.height, pool);
  for (size_t i = 0; i < smooth.values.size(); ++i) {
    const float difference = luma.values[i] - smooth.values[i];
    smooth.values[i] = luma.values[i] - settings.smoothen_weight *
                                            std::clamp(difference, -settings.smoothen_clamp, settings.smoothen_clamp);
  }
  return smooth;
}

// Of the attenuated gradients. Nothing crosses the image's edge.
FloatImage NegativeDivergence(const FloatImage& image, const FloatImage& attenuation, WorkerThreadPool* pool) {
  FloatImage result(image.width, image.height);
  const int width = image.width;
  pool->RunBands(image.height, [&](int first, int end) {
    for (int y = first; y < end; ++y) {
      const float *row = image.row(y), *factor = attenuation.row(y);
      float* out = result.row(y);
      for (int x = 0; x < width; ++x) {
        const float right = x + 1 < width ? (row[x + 1] - row[x]) * factor[x] : 0;
        const float left = x > 0 ? (row[x] - row[x - 1]) * factor[x - 1] : 0;
        const float down = y + 1 < image.height ? (image.row(y + 1)[x] - row[x]) * factor[x] : 0;
        const float up = y > 0 ? (row[x] - image.row(y - 1)[x]) * attenuation.row(y - 1)[x] : 0;
        out[x] = -((right - left) + (down - up));
      }
    }
  });
  return result;
}

// Between robust black and white points, and within a factor of three of the photo in shadows and lights.
ToneMap Stretched(const FloatImage& solution, const FloatImage& luma, const ToneMapSettings& settings) {
  constexpr int kBins = 1024;
  const auto [min, max] = std::minmax_element(solution.values.begin(), solution.values.end());
  const float lowest = *min, highest = *max, step = (highest - lowest) / (kBins - 1);
  const bool is_flat = !(step > 0);  // one colour everywhere: the photo's own tone is its light
  float black = lowest, white = highest;
  if (!is_flat) {
    std::vector<int> counts(kBins);
    for (float value : solution.values) ++counts[std::min(static_cast<int>((value - lowest) / step), kBins - 1)];
    double share = 0;
    for (int bin = 0; bin < kBins; ++bin) {
      const double next = share + static_cast<double>(counts[bin]) / solution.values.size();
      if (share < settings.blackpoint && settings.blackpoint < next) black = lowest + bin * step;
      if (share < settings.whitepoint && settings.whitepoint < next) white = lowest + bin * step;
      share = next;
    }
  }
  ToneMap map{solution.width, solution.height, std::vector<uint8_t>(solution.values.size())};
  for (size_t i = 0; i < map.levels.size(); ++i) {
    const float photo = luma.values[i] * 255;
    float level =
        is_flat ? photo : std::clamp((solution.values[i] - black) / std::max(white - black, 1e-9f), 0.0f, 1.0f) * 255;
    if (level > 3 * photo) level = (3 * photo + level) / 2;
    if (255 - level > 3 * (255 - photo)) level = 255 + 3 * (photo - 255);
    map.levels[i] = base::TruncToInt<uint8_t>(level + (is_flat ? 0.5f : 0));
  }
  return map;
}

}  // namespace

ToneMap ComputeToneMap(const FloatImage& luma, const ToneMapSettings& settings, const std::atomic<bool>& cancelled,
                       WorkerThreadPool* pool) {
  // Large contrasts show as well in a smaller picture.
  const FloatImage attenuation =
      Resized(Attenuation(FitInto(luma, 1200, pool), 0, settings, pool), luma.width, luma.height, pool);
  if (cancelled) return {};
  const FloatImage divergence = NegativeDivergence(Smoothened(luma, settings, pool), attenuation, pool);
  if (cancelled) return {};
  const FloatImage solution = SolvePoisson(divergence, pool);
  if (cancelled) return {};
  return Stretched(solution, luma, settings);
}

}  // namespace brisel_mobile_tamm::filtering::gradedit
