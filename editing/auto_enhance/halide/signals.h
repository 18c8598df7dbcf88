#pragma once

#include "brisel/editing/auto_enhance/auto_enhance_signals.pb.h"
#include "brisel/editing/filters/protos/edit_list.pb.h"

namespace brisel_editing_auto_enhance_halide {

// Adds what the edit list knows about a picture, with its faces in pixels of an image of the given size. Doubtful faces
// are left out.
void FillInSignals(const brisel_editing_filters::EditList& list, int width, int height,
                   brisel_editing_auto_enhance::AutoEnhanceSignals* signals);

// Keeps for later runs what an estimate found out.
void CopyEstimatedSignalsToAutoEnhanceData(const brisel_editing_auto_enhance::AutoEnhanceSignals& signals,
                                           brisel_editing_filters::AutoEnhanceData* data);

}  // namespace brisel_editing_auto_enhance_halide
