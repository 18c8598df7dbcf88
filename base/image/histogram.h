#pragma once

#include <array>
#include <cstdint>

#include "base/image/imagedata_wrapper.h"

namespace brisel_mobile_tamm::base::image {

struct ImageHistogram {
  using Table = std::array<uint32_t, 256>;

  Table red{}, green{}, blue{}, luma{};
  int32_t width = 0, height = 0;
};

// Of an RGBA image.
ImageHistogram ComputeImageHistogram(const ImageDataWrapper& image);

// Whether red, green and blue are the same.
bool HistogramsEqual(const ImageHistogram& a, const ImageHistogram& b);

// Spreads each count over its neighbours, rounding up.
void SmoothImageHistogram(ImageHistogram* histogram);

}  // namespace brisel_mobile_tamm::base::image
