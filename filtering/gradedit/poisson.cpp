#include "filtering/gradedit/poisson.h"

#include <algorithm>
#include <functional>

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

// Adds the solution of the next coarser level, without its border: its samples two apart with zeros between them,
// convolved with kUp. Only the taps that meet a sample count.
void AddDoubled(const FloatImage& coarser, FloatImage* solution, WorkerThreadPool* pool) {
  const int width = solution->width, coarse_width = coarser.width - 2 * kBorder;
  FloatImage wide(width, coarser.height - 2 * kBorder);
  pool->RunBands(wide.height, [&](int first, int end) {
    std::vector<float> samples(coarse_width + 4);  // with a zero before and three behind
    for (int y = first; y < end; ++y) {
      std::copy_n(coarser.row(y + kBorder) + kBorder, coarse_width, samples.data() + 1);
      float* const out = wide.row(y);
      const float* in = samples.data();
      for (int x = 0; x < width; x += 2, ++in) {
        out[x] = kUp[1] * in[0] + kUp[3] * in[1] + kUp[5] * in[2];
        if (x + 1 < width) out[x + 1] = kUp[0] * in[0] + kUp[2] * in[1] + kUp[4] * in[2] + kUp[6] * in[3];
      }
    }
  });
  pool->RunBands(solution->height, [&](int first, int end) {
    std::vector<float> sum(width);
    for (int y = first; y < end; ++y) {
      std::fill(sum.begin(), sum.end(), 0.0f);
      for (int t = (y + 1) % 2; t < 7; t += 2) {
        const int place = y - 3 + t;
        if (place < 0 || place / 2 >= wide.height) continue;
        const float* in = wide.row(place / 2);
        for (int x = 0; x < width; ++x) sum[x] += kUp[t] * in[x];
      }
      std::transform(sum.begin(), sum.end(), solution->row(y), solution->row(y), std::plus<>());
    }
  });
}

FloatImage Solve(const FloatImage& level, int side, WorkerThreadPool* pool) {
  FloatImage solution = Convolved(level, kLevel, pool);
  if (side <= kCoarsestSide) return solution;
  const FloatImage coarser = Padded(ConvolvedHalf(level, kDown, pool), kBorder, pool);
  AddDoubled(Solve(coarser, (side + 1) / 2, pool), &solution, pool);
  return solution;
}

}  // namespace

FloatImage SolvePoisson(const FloatImage& negative_divergence, WorkerThreadPool* pool) {
  const int side = std::max(negative_divergence.width, negative_divergence.height);
  return Unpadded(Solve(Padded(negative_divergence, kBorder + 1, pool), side, pool), kBorder + 1, pool);
}

}  // namespace brisel_mobile_tamm::filtering::gradedit
