#include "editing/auto_enhance/halide/stored_params.h"

#include <gtest/gtest.h>

#include "brisel/editing/auto_enhance/protos/face_color_correction_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/lut_curve_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/selective_color_pop_filter_params.pb.h"
#include "editing/auto_enhance/halide/edit_list.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using namespace brisel_editing_auto_enhance;
using brisel_editing_filters::EditList;

TEST(StoredParams, ComeBackAsTheyWereEstimated) {
  AutoEnhancePipelineParams estimate;
  estimate.brightness = 0.1f;
  estimate.contrast = 0.2f;
  estimate.saturation = 0.3f;
  estimate.red_saturation_scale = 0.4f;
  estimate.skin_softener_strength = 0.5f;
  estimate.structure_strength = 0.6f;
  estimate.fill_light_strength = 0.7f;
  estimate.warmth_strength = 0.8f;
  estimate.hsv_params = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14};
  estimate.selective_color_pop_strength = 0.9f;
  estimate.center_brightness = 1.1f;
  estimate.center_x = 1.2f;
  estimate.center_y = 1.3f;
  estimate.diameter = 1.4f;
  estimate.vignette_value = -1.5f;
  estimate.teeth_whitening_strength = 1.6f;

  EditList list;
  StoreEstimate(estimate, 400, 300, &list);
  const AutoEnhancePipelineParams stored = ReadStoredParams(list);
  EXPECT_EQ(stored.brightness, 0.1f);
  EXPECT_EQ(stored.contrast, 0.2f);
  EXPECT_EQ(stored.saturation, 0.3f);
  EXPECT_EQ(stored.red_saturation_scale, 0.4f);
  EXPECT_EQ(stored.skin_softener_strength, 0.5f);
  EXPECT_EQ(stored.structure_strength, 0.6f);
  EXPECT_EQ(stored.fill_light_strength, 0.7f);
  EXPECT_EQ(stored.warmth_strength, 0.8f);
  EXPECT_EQ(stored.hsv_params, estimate.hsv_params);
  EXPECT_EQ(stored.selective_color_pop_strength, 0.9f);
  EXPECT_EQ(stored.center_brightness, 1.1f);
  EXPECT_EQ(stored.center_x, 1.2f);
  EXPECT_EQ(stored.center_y, 1.3f);
  EXPECT_EQ(stored.diameter, 1.4f);
  EXPECT_EQ(stored.vignette_value, -1.5f);
  EXPECT_EQ(stored.teeth_whitening_strength, 1.6f);
  EXPECT_EQ(stored.tonal_brightening_strength, 0);

  const HSVAdjustFilterParams& sector = FindFilter(list, selective_color_pop_filter_params)
                                            ->GetExtension(selective_color_pop_filter_params)
                                            .internal_params()
                                            .hsv_params(1);
  EXPECT_EQ(sector.hue_shift_degrees(), 8);
  EXPECT_EQ(sector.hue_center_angle_in_degrees(), 11);
  EXPECT_EQ(sector.range_scale(), 14);
}

TEST(StoredParams, OverridesReplaceTheEstimateWhole) {
  EditList list;
  auto* curve = list.add_filters()->MutableExtension(lut_curve_filter_params);
  EXPECT_EQ(ReadStoredParams(list).tonal_brightening_strength, 0.5f);  // the message's default
  curve->mutable_internal_params()->set_strength(0);
  EXPECT_EQ(ReadStoredParams(list).tonal_brightening_strength, 0);
  curve->mutable_override_params();
  EXPECT_EQ(ReadStoredParams(list).tonal_brightening_strength, 0.5f);

  auto* color = list.add_filters()->MutableExtension(face_color_correction_filter_params)->mutable_override_params();
  color->mutable_face_color_correction_params()->mutable_xz_scales()->set_z_scale(2);
  EXPECT_EQ(ReadStoredParams(list).face_color_x_scale, 1);
  EXPECT_EQ(ReadStoredParams(list).face_color_y_scale, 2);
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
