#pragma once

#include <functional>

#include "brisel/editing/auto_enhance/skin_color_statistics.pb.h"
#include "editing/auto_enhance/halide/face_params.h"
#include "pipelines/runtime/buffer.h"

namespace brisel_editing_auto_enhance_halide {

// Smooths the skin of the three faces that gain most from it; the output is otherwise a copy. The images are planar
// 8-bit RGB and of one size, the results those of ComputeFaceSkinColor. At a strength of 0.5 a face's age, sex and
// beard decide how much, those that are unknown as if they lay in the middle; above it, they matter less. Children are
// left alone up to there. Once should_cancel is true it fails.
bool SkinSoftenerAllFaces(
    const buffer_t* input, const Faces& faces,
    const brisel_editing_auto_enhance::SkinColorAnalysisResults& skin_results, float strength, buffer_t* output,
    const std::function<bool()>& should_cancel = [] { return false; });

}  // namespace brisel_editing_auto_enhance_halide
