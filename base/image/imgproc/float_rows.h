#pragma once

#include <cstdint>
#include <vector>

#include "base/image/imgproc/pixel_storage.h"

namespace brisel_mobile_tamm::base::image::imgproc {

// The rows of an image's region as floats, pixel by pixel without gaps, whatever the type and the strides of the image.
class FloatRows {
 public:
  // Rows reach that many pixels beyond the region's left and right side; those beyond the allocation are like the last
  // one in it. Of rows that follow each other, `kept` stay readable at a time.
  FloatRows(const PixelStorage& image, int32_t left, int32_t right, int32_t kept);

  // Points to the region's first column. Beyond the allocation rows are like the last one in it.
  const float* Row(int32_t row);

 private:
  struct Converted {
    int32_t row = -1;
    std::vector<float> values;
  };
  void Convert(int32_t row, std::vector<float>* values) const;

  const PixelStorage& image_;
  const int32_t left_, right_;
  const bool is_direct_;  // the image's own rows will do
  std::vector<Converted> kept_;
};

// Writes such a row to every step-th column of an image's region from `first` on. The row may have fewer channels.
void StoreFloatRow(const float* values, int32_t row, int32_t first, int32_t step, int32_t channels,
                   const PixelStorage& image);

}  // namespace brisel_mobile_tamm::base::image::imgproc
