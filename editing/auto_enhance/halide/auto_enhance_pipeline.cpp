#include "editing/auto_enhance/halide/auto_enhance_pipeline.h"

#include "base/port/logging.h"

// The stages are still to come. Until then nothing is estimated or applied, and whoever asks is told so.
namespace brisel_editing_auto_enhance_halide {
namespace {

using brisel_editing_auto_enhance::AutoEnhanceSignals;

bool Fail() {
  LOG(ERROR) << "auto_enhance_pipeline has no stages yet.";
  return false;
}

}  // namespace

bool EstimateAutoEnhanceParams(const buffer_t*, AutoEnhancePipelineParams*, AutoEnhanceSignals*, buffer_t*) {
  return Fail();
}

bool EstimateAndApplyAutoEnhance(const buffer_t*, AutoEnhancePipelineParams*, AutoEnhanceSignals*, buffer_t*) {
  return Fail();
}

bool ApplyAutoEnhance(const buffer_t*, const AutoEnhancePipelineParams&, AutoEnhanceSignals*, buffer_t*) {
  return Fail();
}

}  // namespace brisel_editing_auto_enhance_halide
