#include "base/image/imgproc/kernel.h"

#include <algorithm>
#include <cmath>

#include "base/port/processor_clones.h"

namespace brisel_mobile_tamm::base::image::imgproc {

bool KernelIsSymmetric(const float* kernel, int32_t length) {
  for (int32_t i = 0; i < length / 2; ++i) {
    if (!(std::abs(kernel[i] - kernel[length - 1 - i]) <= 1e-6f)) return false;
  }
  return true;
}

std::vector<float> GaussianKernel(int32_t length) {
  const float sigma = 0.3f * ((length - 1) * 0.5f - 1) + 0.8f;
  std::vector<float> kernel(length);
  float sum = 0;
  for (int32_t i = 0; i < length; ++i) {
    const float x = i - (length - 1) * 0.5f;
    sum += kernel[i] = std::exp(-0.5f * x * x / (sigma * sigma));
  }
  for (float& weight : kernel) weight /= sum;
  return kernel;
}

Taps::Taps(const Kernel& kernel, int32_t first, int32_t step) : half_(kernel.length / 2) {
  // A tap whose mirror image counts, too, shares a multiplication with it.
  const int32_t last = kernel.length - 1;
  const bool in_pairs = kernel.symmetric && last % 2 == 0 && half_ <= int32_t{kMostPairs} && first < step &&
                        (last - 2 * first) % step == 0;
  for (int32_t t = first; t <= last; t += step) {
    const float weight = kernel.taps[t];
    if (!in_pairs) {
      others_.push_back({t - half_, weight});
    } else if (t < half_) {
      pairs_.push_back({half_ - t, weight});
    } else if (t == half_) {
      middle_ = weight;
    }
  }
}

void Taps::Sum(const float* const* samples, int64_t count, float* out) const {
  samples += half_;
  if (others_.empty()) return SumPairs<0>(samples, count, out);
  std::fill_n(out, count, 0.0f);
  for (const Tap& tap : others_) {
    const float* const in = samples[tap.distance];
    for (int64_t i = 0; i < count; ++i) out[i] += tap.weight * in[i];
  }
}

// Compiled for each number of pairs: the sums then stay in registers.
template <size_t kPairs>
PROCESSOR_CLONES void Taps::SumPairs(const float* const* samples, int64_t count, float* __restrict out) const {
  if constexpr (kPairs < kMostPairs) {
    if (pairs_.size() > kPairs) return SumPairs<kPairs + 1>(samples, count, out);
  }
  // The middle is a pair of its own, so that none of these is ever empty.
  const float *before[kPairs + 1] = {samples[0]}, *after[kPairs + 1];
  float weights[kPairs + 1] = {middle_};
  for (size_t t = 1; t <= kPairs; ++t) {
    before[t] = samples[-pairs_[t - 1].distance];
    after[t] = samples[pairs_[t - 1].distance];
    weights[t] = pairs_[t - 1].weight;
  }
  for (int64_t i = 0; i < count; ++i) {
    float sum = weights[0] * before[0][i];
    for (size_t t = 1; t <= kPairs; ++t) sum += weights[t] * (before[t][i] + after[t][i]);
    out[i] = sum;
  }
}

}  // namespace brisel_mobile_tamm::base::image::imgproc
