#pragma once

#include <cstdint>
#include <vector>

#include "base/image/imgproc/float_rows.h"
#include "base/image/imgproc/kernel.h"
#include "base/image/imgproc/pixel_storage.h"

// The passes of convolutions, one row of the region at a time. The image and the taps stay the caller's.
namespace brisel_mobile_tamm::base::image::imgproc {

class HorizontalRows {
 public:
  HorizontalRows(const PixelStorage& source, const Taps& taps);
  void Compute(int32_t row, float* out);

 private:
  const Taps& taps_;
  FloatRows source_;
  int32_t channels_;
  int64_t count_;
  std::vector<const float*> samples_;
};

class VerticalRows {
 public:
  VerticalRows(const PixelStorage& source, const Taps& taps);
  void Compute(int32_t row, float* out);

 private:
  const Taps& taps_;
  FloatRows source_;
  int64_t count_;
  std::vector<const float*> samples_;
};

// Both together. What lies between them never leaves the caches.
class SeparableRows {
 public:
  SeparableRows(const PixelStorage& source, const Taps& x, const Taps& y);
  void Compute(int32_t row, float* out);

 private:
  struct Filtered {
    int32_t row = -1;
    std::vector<float> values;
  };
  const float* Sample(int32_t row);

  const Taps& y_;
  HorizontalRows horizontal_;
  FloatRows unfiltered_;
  int32_t rows_, least_, most_;  // of the region, and those around it that count
  int64_t count_;
  std::vector<Filtered> filtered_;
  std::vector<const float*> samples_;
};

}  // namespace brisel_mobile_tamm::base::image::imgproc
