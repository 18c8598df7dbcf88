#pragma once

#include "pipelines/runtime/buffer.h"

namespace brisel_editing_auto_enhance_halide {

// Writes how much fine texture surrounds each pixel of a planar 8-bit RGB image, 0 to 255. The output has one channel
// and the image's size; the time grows little with it, since texture is sought in a small copy.
bool FixedSizeStructureMask(const buffer_t* image, buffer_t* output);

}  // namespace brisel_editing_auto_enhance_halide
