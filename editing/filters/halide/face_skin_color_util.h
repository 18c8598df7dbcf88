#pragma once

#include "brisel/editing/auto_enhance/skin_color_statistics.pb.h"
#include "editing/auto_enhance/halide/face_params.h"
#include "pipelines/runtime/buffer.h"

namespace brisel_editing_auto_enhance_halide {

// Measures the skin of every face in a planar 8-bit RGB image. Faces that show too little of it count as invalid.
bool ComputeFaceSkinColor(const buffer_t* image, const Faces& faces,
                          brisel_editing_auto_enhance::SkinColorAnalysisResults* results);

}  // namespace brisel_editing_auto_enhance_halide
