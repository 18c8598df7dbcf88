#pragma once

#include <functional>
#include <vector>

#include "brisel/editing/auto_enhance/auto_enhance_signals.pb.h"
#include "pipelines/runtime/buffer.h"

namespace brisel_editing_auto_enhance_halide {

// How many numbers describe one hue sector: hue rotation in degrees, saturation factor, value factor, centre angle in
// degrees, inner range, outer range, range scale.
constexpr int kHSVParamsSize = 7;

// How strongly each stage acts. As it stands here, no stage does anything.
struct AutoEnhancePipelineParams {
  float face_color_value = 0.5f;
  float face_color_x_scale = 1;
  float face_color_y_scale = 1;

  float brightness = 0;
  float contrast = 0;
  float saturation = 0;
  float red_saturation_scale = 1;

  int skin_estimate_width = 0;
  int skin_estimate_height = 0;
  float skin_softener_strength = 0;

  float structure_strength = 0;
  bool compute_structure_mask = true;  // else it lets everything through
  float fill_light_strength = 0;
  bool scurve_fill_light_correction = true;
  float warmth_strength = 0;

  std::vector<float> hsv_params;
  float selective_color_pop_strength = 0;

  float tonal_brightening_strength = 0;

  float center_brightness = 0;
  float center_x = 0;
  float center_y = 0;
  float diameter = 0;
  float vignette_value = 0;

  float teeth_whitening_strength = 0;
};

enum AutoEnhanceMode { kEstimate = 1, kApply = 2, kEstimateAndApply = 3 };

struct AutoEnhanceRunOptions {
  // Nobody needs the input afterwards: stages may write into it, which spares a third image of its size.
  bool may_overwrite_input = false;
  // Asked every few milliseconds. Once it is true the run fails.
  std::function<bool()> should_cancel = [] { return false; };
};

// The input is a planar 8-bit RGB image, the output an 8-bit image of its size. An estimate fills in the parameters and
// what the signals lack. Returns 0, the error of the pipeline that failed, or 1 when another step did. After a failure
// the output must not be used.
int RunAutoEnhancePipeline(const buffer_t* input, AutoEnhanceMode mode, AutoEnhancePipelineParams& params,
                           brisel_editing_auto_enhance::AutoEnhanceSignals& signals, buffer_t* output,
                           const AutoEnhanceRunOptions& options = {});

// The same in each mode. True on success; the parameters to apply stay as they are.
bool EstimateAutoEnhanceParams(const buffer_t* input, AutoEnhancePipelineParams& params,
                               brisel_editing_auto_enhance::AutoEnhanceSignals& signals, buffer_t* output,
                               const AutoEnhanceRunOptions& options = {});
bool EstimateAndApplyAutoEnhance(const buffer_t* input, AutoEnhancePipelineParams& params,
                                 brisel_editing_auto_enhance::AutoEnhanceSignals& signals, buffer_t* output,
                                 const AutoEnhanceRunOptions& options = {});
bool ApplyAutoEnhance(const buffer_t* input, const AutoEnhancePipelineParams& params,
                      brisel_editing_auto_enhance::AutoEnhanceSignals& signals, buffer_t* output,
                      const AutoEnhanceRunOptions& options = {});

}  // namespace brisel_editing_auto_enhance_halide
