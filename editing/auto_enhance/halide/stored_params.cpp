#include "editing/auto_enhance/halide/stored_params.h"

#include "base/port/logging.h"
#include "brisel/editing/auto_enhance/protos/ae_bcs_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/face_color_correction_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/lsc_tonal_structure_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/lut_curve_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/redeye_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/selective_color_pop_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/skin_softener_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/teeth_whitening_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/vignette_filter_params.pb.h"
#include "editing/auto_enhance/halide/edit_list.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using namespace brisel_editing_auto_enhance;
using brisel_editing_filters::EditList;

// Parameters that override the estimate replace it whole.
template <class StageParams>
const auto& ValidParams(const StageParams& params) {
  return params.has_override_params() ? params.override_params() : params.internal_params();
}

// Null when the list has no filter for the stage.
template <class Stage>
const auto* FindStoredParams(const EditList& list, const Stage& stage) {
  const auto* filter = FindFilter(list, stage);
  return filter ? &ValidParams(filter->GetExtension(stage)) : nullptr;
}

template <class Stage>
auto* MutableEstimate(EditList* list, const Stage& stage) {
  return FindFilter(list, stage)->MutableExtension(stage)->mutable_internal_params();
}

}  // namespace

AutoEnhancePipelineParams ReadStoredParams(const EditList& list) {
  AutoEnhancePipelineParams params;
  if (const auto* stored = FindStoredParams(list, face_color_correction_filter_params)) {
    const auto& scales = stored->face_color_correction_params().xz_scales();
    params.face_color_x_scale = scales.x_scale();
    params.face_color_y_scale = scales.z_scale();
    params.face_color_value = stored->float_2();
  }
  if (const auto* stored = FindStoredParams(list, ae_bcs_filter_params)) {
    params.brightness = stored->brightness();
    params.contrast = stored->contrast();
    params.saturation = stored->saturation();
    params.red_saturation_scale = stored->red_saturation_scale();
  }
  if (const auto* stored = FindStoredParams(list, lsc_tonal_structure_filter_params)) {
    params.structure_strength = stored->structure_strength();
    params.fill_light_strength = stored->fill_light_strength();
    params.warmth_strength = stored->warmth_strength();
  }
  const auto* color_pop = FindStoredParams(list, selective_color_pop_filter_params);
  if (color_pop && color_pop->hsv_params_size() != 0) {
    for (const HSVAdjustFilterParams& sector : color_pop->hsv_params()) {
      params.hsv_params.insert(params.hsv_params.end(),
                               {sector.hue_shift_degrees(), sector.saturation_scale(), sector.value_scale(),
                                sector.hue_center_angle_in_degrees(), sector.hue_inner_range(),
                                sector.hue_outer_range(), sector.range_scale()});
    }
    params.selective_color_pop_strength = color_pop->strength();
    LOG(INFO) << "Selective color pop strength: " << color_pop->strength();
  }
  if (const auto* stored = FindStoredParams(list, lut_curve_filter_params)) {
    params.tonal_brightening_strength = stored->strength();
  }
  if (const auto* stored = FindStoredParams(list, skin_softener_filter_params)) {
    params.skin_softener_strength = stored->strength();
  }
  if (const auto* stored = FindStoredParams(list, teeth_whitening_filter_params)) {
    params.teeth_whitening_strength = stored->strength();
  }
  if (const auto* stored = FindStoredParams(list, vignette_filter_params)) {
    params.center_x = stored->center().x();
    params.center_y = stored->center().y();
    params.center_brightness = stored->center_brightness();
    params.diameter = stored->diameter();
    params.vignette_value = stored->vignette_value();
  }
  return params;
}

void StoreEstimate(const AutoEnhancePipelineParams& params, int width, int height, EditList* list) {
  BuildFreshEditList(list);

  MutableEstimate(list, redeye_filter_params)->set_bool_2(true);
  MutableEstimate(list, lut_curve_filter_params)->set_strength(0);
  MutableEstimate(list, teeth_whitening_filter_params)->set_strength(params.teeth_whitening_strength);

  auto* bcs = MutableEstimate(list, ae_bcs_filter_params);
  bcs->set_brightness(params.brightness);
  bcs->set_contrast(params.contrast);
  bcs->set_saturation(params.saturation);
  bcs->set_red_saturation_scale(params.red_saturation_scale);
  LOG(INFO) << "ESTIMATE: BCS  " << params.brightness << " " << params.contrast << " " << params.saturation << " "
            << params.red_saturation_scale;

  auto* structure = MutableEstimate(list, lsc_tonal_structure_filter_params);
  structure->set_structure_strength(params.structure_strength);
  structure->set_fill_light_strength(params.fill_light_strength);
  structure->set_warmth_strength(params.warmth_strength);
  structure->set_image_width(static_cast<float>(width));
  structure->set_image_height(static_cast<float>(height));
  if (params.compute_structure_mask) structure->set_structure_mask_mode(STRUCTURE_MASK_MODE_1);
  if (params.scurve_fill_light_correction) {
    structure->set_scurve_fill_light_correction(SCURVE_FILL_LIGHT_CORRECTION_MODE_1);
  }
  LOG(INFO) << "ESTIMATE: Structure  " << params.fill_light_strength << " " << params.structure_strength << " "
            << params.warmth_strength;

  auto* color_pop = MutableEstimate(list, selective_color_pop_filter_params);
  color_pop->set_strength(params.selective_color_pop_strength);
  LOG(INFO) << "ESTIMATE: Pop strength " << params.selective_color_pop_strength;
  const std::vector<float>& hsv = params.hsv_params;
  if (hsv.size() % kHSVParamsSize != 0) LOG(ERROR) << "(params.hsv_params.size() % kHSVParamsSize) == 0";
  for (size_t i = 0; i + kHSVParamsSize <= hsv.size(); i += kHSVParamsSize) {
    HSVAdjustFilterParams* sector = color_pop->add_hsv_params();
    sector->set_hue_shift_degrees(hsv[i]);
    sector->set_saturation_scale(hsv[i + 1]);
    sector->set_value_scale(hsv[i + 2]);
    sector->set_hue_center_angle_in_degrees(hsv[i + 3]);
    sector->set_hue_inner_range(hsv[i + 4]);
    sector->set_hue_outer_range(hsv[i + 5]);
    sector->set_range_scale(hsv[i + 6]);
    LOG(INFO) << "ESTIMATE: Pop[" << i << "] =  " << hsv[i] << " " << hsv[i + 1] << " " << hsv[i + 2] << " "
              << hsv[i + 3] << " " << hsv[i + 4] << " " << hsv[i + 5] << " " << hsv[i + 6];
  }

  auto* softener = MutableEstimate(list, skin_softener_filter_params);
  softener->set_strength(params.skin_softener_strength);
  softener->set_image_width(static_cast<float>(params.skin_estimate_width));
  softener->set_image_height(static_cast<float>(params.skin_estimate_height));

  auto* vignette = MutableEstimate(list, vignette_filter_params);
  vignette->mutable_center()->set_x(params.center_x);
  vignette->mutable_center()->set_y(params.center_y);
  vignette->set_center_brightness(params.center_brightness);
  vignette->set_diameter(params.diameter);
  vignette->set_vignette_value(params.vignette_value);
  LOG(INFO) << "ESTIMATE: Vignette  " << params.center_x << " " << params.center_y << " " << params.center_brightness
            << " " << params.diameter << " " << params.vignette_value;
}

}  // namespace brisel_editing_auto_enhance_halide
