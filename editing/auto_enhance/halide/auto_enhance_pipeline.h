#pragma once

#include <vector>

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

}  // namespace brisel_editing_auto_enhance_halide
