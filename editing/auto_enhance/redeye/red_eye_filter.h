#pragma once

#include "brisel/editing/auto_enhance/protos/redeye_filter_params.pb.h"
#include "pipelines/runtime/buffer.h"

namespace brisel_editing_auto_enhance_halide {

// Gives the red pupils in the eye boxes of the parameters their dark back. Two boxes belong to one face, which is
// corrected in both eyes or in neither; at most 16 faces are. Images are 8-bit RGB in any layout and of one size; both
// may be the same. Returns false when a box is empty or memory runs out, and leaves the output as it was.
bool AutoEnhanceRedEyeFilter(const buffer_t* input,
                             const brisel_editing_auto_enhance::RedeyeFilterInternalParams& parameters,
                             buffer_t* output);

}  // namespace brisel_editing_auto_enhance_halide
