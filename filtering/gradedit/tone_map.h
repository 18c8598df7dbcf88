#pragma once

#include <atomic>
#include <cstdint>
#include <vector>

#include "filtering/gradedit/float_image.h"

namespace brisel_mobile_tamm::filtering::gradedit {

struct ToneMapSettings {
  float blackpoint, whitepoint;  // shares of pixels that may become black and white
  float alpha, beta;             // from which gradient on, and how strongly, contrasts are compressed
  float smoothen_clamp, smoothen_weight;
  int blur_taps;
};

struct ToneMap {
  int width = 0, height = 0;
  std::vector<uint8_t> levels;
};

// The light that a picture would have if strong contrasts were weaker and weak ones as they are: its gradients are
// attenuated where they are large and put together again. Empty when it is cancelled.
ToneMap ComputeToneMap(const FloatImage& luma, const ToneMapSettings& settings, const std::atomic<bool>& cancelled,
                       base::thread::WorkerThreadPool* pool);

}  // namespace brisel_mobile_tamm::filtering::gradedit
