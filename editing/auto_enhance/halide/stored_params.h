#pragma once

#include "brisel/editing/filters/protos/edit_list.pb.h"
#include "editing/auto_enhance/halide/auto_enhance_pipeline.h"

namespace brisel_editing_auto_enhance_halide {

// What the filters of the edit list hold for each stage. Parameters that override the estimate replace it whole.
AutoEnhancePipelineParams ReadStoredParams(const brisel_editing_filters::EditList& list);

// Replaces the filters of auto-enhance by new ones that hold an estimate for an image of the given size.
void StoreEstimate(const AutoEnhancePipelineParams& params, int width, int height,
                   brisel_editing_filters::EditList* list);

}  // namespace brisel_editing_auto_enhance_halide
