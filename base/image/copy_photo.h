#pragma once

#include "pipelines/runtime/buffer.h"

namespace brisel_mobile_tamm::base::image {

// Copies a large photo between a bitmap, pixel by pixel with alpha, and planes of red, green and blue. What is written
// goes around the caches, which spares the memory a read of all that is about to be overwritten; Halide has no such
// stores. False when the buffers hold something else or have gaps, or the processor has neither AVX2 nor NEON.
bool CopyPhoto(const buffer_t& from, const buffer_t& to);

}  // namespace brisel_mobile_tamm::base::image
