#pragma once

#include <array>

#include "base/image/imagedata_wrapper.h"

namespace brisel_mobile_tamm::filtering::autotune {

// What the host's tuning tools suggest for an RGBA image, from its colour histogram: spread and contrast of the
// luminance (0, 1, 3), exposure (4, 7) and a colour cast (5); 2 and 6 are always 0.
std::array<float, 8> AutoTune(const base::image::ImageDataWrapper& image);

}  // namespace brisel_mobile_tamm::filtering::autotune
