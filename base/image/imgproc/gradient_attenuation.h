#pragma once

#include <cstdint>

#include "base/image/imgproc/pixel_storage.h"
#include "base/thread/bands.h"

namespace brisel_mobile_tamm::base::image::imgproc {

struct GradientAttenuationJob {
  const PixelStorage* source = nullptr;  // bytes, one channel
  float alpha = 1;                       // gradients above so many times the mean are attenuated,
  float beta = 1;                        // the more the further this lies below 1
  int32_t cutoff = 0;                    // the coarsest level has about 2^cutoff pixels a side
};

// What to multiply each gradient of an image with, so that large contrasts shrink as a whole and small ones stay. The
// output gets the source's size, as floats.
bool ComputeGradientAttenuation(const GradientAttenuationJob& job, PixelStorage* output,
                                const thread::Parallel& parallel = {});

}  // namespace brisel_mobile_tamm::base::image::imgproc
