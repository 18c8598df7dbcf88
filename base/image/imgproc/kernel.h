#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace brisel_mobile_tamm::base::image::imgproc {

// To 1e-6.
bool KernelIsSymmetric(const float* kernel, int32_t length);

// The weights of a convolution. They stay the caller's.
struct Kernel {
  Kernel(const float* taps, int32_t length) : taps(taps), length(length), symmetric(KernelIsSymmetric(taps, length)) {}
  Kernel(const std::vector<float>& taps) : Kernel(taps.data(), static_cast<int32_t>(taps.size())) {}

  const float* taps;
  int32_t length;
  bool symmetric;
};

// A bell of weights that are 1 together.
std::vector<float> GaussianKernel(int32_t length);

// Those taps of a kernel that count, made ready for summing up.
class Taps {
 public:
  explicit Taps(const Kernel& kernel, int32_t first = 0, int32_t step = 1);

  // How far the kernel reaches.
  int32_t half() const { return half_; }

  // samples[half() + i] points to what lies i steps ahead of the outputs.
  void Sum(const float* const* samples, int64_t count, float* out) const;

 private:
  static constexpr size_t kMostPairs = 7;
  struct Tap {
    int32_t distance;
    float weight;
  };

  template <size_t kPairs>
  void SumPairs(const float* const* samples, int64_t count, float* out) const;

  int32_t half_;
  float middle_ = 0;
  std::vector<Tap> pairs_, others_;
};

}  // namespace brisel_mobile_tamm::base::image::imgproc
