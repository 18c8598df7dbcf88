#pragma once

#include <cstdint>
#include <vector>

#include "base/image/imgproc/pixel_storage.h"
#include "base/thread/bands.h"

namespace brisel_mobile_tamm::base::image::imgproc {

// What to stretch, and what is known of it: min above max, and no counts, are found out on first use.
struct StretchJob {
  const PixelStorage* source = nullptr;     // floats, one channel
  const PixelStorage* reference = nullptr;  // bytes, if the result shall stay within a factor of three of them
  float low_fraction = 0, high_fraction = 1;
  const PixelStorage* counted = nullptr;  // floats, if the fractions are those of other pixels than the source's
  std::vector<int32_t> counts = {};
  float min = 1, max = 0;
  float least_range = 0.1f;  // between those two values, for a photo from 0 to 1
};

// Makes bytes of floats: the values below which the two fractions of all pixels lie become 0 and 255. The nearer
// they are to each other within the least range, the more the reference stays. The output has the source's size; false,
// with a log line, if it has not.
bool StretchToBytes(StretchJob* job, PixelStorage* output, const thread::Parallel& parallel = {});

}  // namespace brisel_mobile_tamm::base::image::imgproc
