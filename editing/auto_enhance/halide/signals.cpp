/*
 * Carries what is known about a picture from the edit list into the signals of a run, and
 * estimates from the signals back into the list. Apart from the level on the way in, single fields
 * are copied when they are set, so that an absent one doesn't overwrite what the receiver has.
 */
#include "editing/auto_enhance/halide/signals.h"

#include "editing/auto_enhance/halide/face_params.h"

namespace brisel_editing_auto_enhance_halide {

using brisel_editing_auto_enhance::AutoEnhanceSignals;
using brisel_editing_core::CompactFaceParams;
using brisel_editing_filters::AutoEnhanceData;
using brisel_editing_filters::EditList;

void FillInSignals(const EditList& list, int width, int height, AutoEnhanceSignals* signals) {
  constexpr float kLeastConfidence = 0.2f;
  for (const CompactFaceParams& face : FacesForImage(list.edit_list_data().face_data(), width, height)) {
    // The limit itself is not enough: a confidence of exactly 0.2f drops the face. Faces already
    // among the signals stay.
    if (face.landmark_confidence() > kLeastConfidence) *signals->add_faces() = face;
  }

  const AutoEnhanceData& data = list.edit_list_data().auto_enhance_data();
  if (data.has_skin_color_analysis_results()) {
    *signals->mutable_skin_color_analysis_results() = data.skin_color_analysis_results();
  }
  if (data.has_teeth_whitening_model_data()) {
    *signals->mutable_teeth_whitening_model_data() = data.teeth_whitening_model_data();
  }
  if (data.has_image_metadata()) *signals->mutable_image_metadata() = data.image_metadata();
  if (data.has_noise_profile()) *signals->mutable_noise_profile() = data.noise_profile();
  if (data.has_exposure_quality_score()) *signals->mutable_exposure_quality_score() = data.exposure_quality_score();
  // Copied even when unset, in which case the signals get the field's default.
  signals->set_auto_enhance_level(data.auto_enhance_level());
}

// Faces are not written back.
void CopyEstimatedSignalsToAutoEnhanceData(const AutoEnhanceSignals& signals, AutoEnhanceData* data) {
  if (signals.has_skin_color_analysis_results()) {
    *data->mutable_skin_color_analysis_results() = signals.skin_color_analysis_results();
  }
  if (signals.has_noise_profile()) *data->mutable_noise_profile() = signals.noise_profile();
  if (signals.has_exposure_quality_score()) *data->mutable_exposure_quality_score() = signals.exposure_quality_score();
  if (signals.has_teeth_whitening_model_data()) {
    *data->mutable_teeth_whitening_model_data() = signals.teeth_whitening_model_data();
  }
  if (signals.has_value_14()) data->set_float_10(signals.value_14());
  if (signals.has_flag_17()) data->set_bool_11(signals.flag_17());
  if (signals.has_image_metadata()) {
    // Reading an unset field gives its default, and setting it marks it as present. This has to
    // follow the assignment, which replaces the whole message and would undo it.
    brisel::ImageMetadata* metadata = data->mutable_image_metadata();
    *metadata = signals.image_metadata();
    // Without these two the edit list could not be read again.
    metadata->set_field_2(metadata->field_2());
    metadata->set_field_3(metadata->field_3());
  }
  if (signals.has_auto_enhance_level()) data->set_auto_enhance_level(signals.auto_enhance_level());
}

}  // namespace brisel_editing_auto_enhance_halide
