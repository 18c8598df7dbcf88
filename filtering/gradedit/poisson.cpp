#include "filtering/gradedit/poisson.h"

#include <algorithm>

namespace brisel_mobile_tamm::filtering::gradedit {
namespace {

using base::thread::WorkerThreadPool;

// Kernels that were fitted so that the pyramid integrates gradients: before halving, after doubling, and on each level.
const std::vector<float>& kDown =
    *new std::vector<float>{0.0611f, 0.26177f, 0.53034f, 0.65934f, 0.53034f, 0.26177f, 0.0611f};
constexpr float kUp[7] = {0.043679446f, 0.18713534f, 0.3791319f, 0.471352f, 0.3791319f, 0.18713534f, 0.043679446f};
const std::vector<float>& kLevel = *new std::vector<float>{0.05407f, 0.24453f, 0.5741f, 0.24453f, 0.05407f};

constexpr int kBorder = 7;  // what a convolution carries over the edge is kept
constexpr int kCoarsestSide = 16;

FloatImage EverySecond(const FloatImage& image) {
  FloatImage half(image.width / 2, image.height / 2);
  for (int y = 0; y < half.height; ++y) {
    for (int x = 0; x < half.width; ++x) half.row(y)[x] = image.row(2 * y)[2 * x];
  }
  return half;
}

// kUp applied to samples that stand two apart with zeros between them, at place i of the result: only the taps that
// meet a sample count.
template <class Sample>
float Between(int i, int samples, const Sample& sample) {
  float sum = 0;
  for (int t = (i + 1) % 2; t < 7; t += 2) {
    const int place = i - 3 + t;
    if (place >= 0 && place / 2 < samples) sum += kUp[t] * sample(place / 2);
  }
  return sum;
}

FloatImage Doubled(const FloatImage& image, int width, int height, WorkerThreadPool* pool) {
  FloatImage wide(width, image.height), doubled(width, height);
  pool->RunBands(image.height, [&](int first, int end) {
    for (int y = first; y < end; ++y) {
      const float* in = image.row(y);
      for (int x = 0; x < width; ++x) wide.row(y)[x] = Between(x, image.width, [in](int i) { return in[i]; });
    }
  });
  pool->RunBands(height, [&](int first, int end) {
    for (int y = first; y < end; ++y) {
      float* out = doubled.row(y);
      for (int t = (y + 1) % 2; t < 7; t += 2) {
        const int place = y - 3 + t;
        if (place < 0 || place / 2 >= image.height) continue;
        const float* in = wide.row(place / 2);
        for (int x = 0; x < width; ++x) out[x] += kUp[t] * in[x];
      }
    }
  });
  return doubled;
}

FloatImage Solve(const FloatImage& level, int side, WorkerThreadPool* pool) {
  FloatImage solution = Convolved(level, kLevel, pool);
  if (side <= kCoarsestSide) return solution;
  const FloatImage coarser = Padded(EverySecond(Convolved(level, kDown, pool)), kBorder);
  const FloatImage below =
      Doubled(Unpadded(Solve(coarser, (side + 1) / 2, pool), kBorder), level.width, level.height, pool);
  std::transform(solution.values.begin(), solution.values.end(), below.values.begin(), solution.values.begin(),
                 [](float a, float b) { return a + b; });
  return solution;
}

}  // namespace

FloatImage SolvePoisson(const FloatImage& negative_divergence, WorkerThreadPool* pool) {
  const int side = std::max(negative_divergence.width, negative_divergence.height);
  return Unpadded(Solve(Padded(negative_divergence, kBorder + 1), side, pool), kBorder + 1);
}

}  // namespace brisel_mobile_tamm::filtering::gradedit
