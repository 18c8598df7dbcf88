/*
 * Red pupils are darkened in two stages whose order matters. First each box is cut from the input,
 * searched and corrected into a sheet of tiles; then the sheet is blended over the output. Since
 * nothing is written before the sheet is complete, a box that cannot be cut leaves the output
 * alone, and input and output can share their pixels.
 */
#include "editing/auto_enhance/redeye/red_eye_filter.h"

#include <algorithm>
#include <new>
#include <utility>
#include <vector>

#include "base/math/trunc_to_int.h"
#include "editing/auto_enhance/halide/aligned_image_buffer.h"
#include "editing/auto_enhance/halide/timer_util.h"
#include "editing/auto_enhance/redeye/eye_tile.h"
#include "editing/auto_enhance/redeye/red_eye_correction.h"
#include "editing/auto_enhance/redeye/red_region.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using brisel_editing_auto_enhance::RedeyeFilterInternalParams;
using brisel_mobile_tamm::base::TruncToInt;
using redeye::ColorImage;
using redeye::EyeBox;
using research_vision_redeye::ParametersPerRedeye;

constexpr int kMostPairs = 16;

struct CorrectedEye {
  EyeBox box;
  ColorImage before, after;
};
using EyeTileSheet = std::vector<CorrectedEye>;

// Boxes come from outside: those that reach further than one picture beyond the picture, or are no numbers, are no
// eyes.
bool IsPlausible(const ParametersPerRedeye& eye) {
  // A NaN fails both comparisons, so it needs no check of its own.
  const float corners[] = {eye.x_min(), eye.y_min(), eye.x_max(), eye.y_max()};
  return std::all_of(std::begin(corners), std::end(corners), [](float corner) { return corner >= -1 && corner <= 2; });
}

EyeBox InPixels(const ParametersPerRedeye& eye, const buffer_t& photo) {
  // IsPlausible has to come first, as it bounds these products: in a photo 640 wide, columns run
  // from -640 to 1280.
  const float width = photo.extent[0], height = photo.extent[1];
  return {TruncToInt(width * eye.x_min()), TruncToInt(height * eye.y_min()), TruncToInt(width * eye.x_max()),
          TruncToInt(height * eye.y_max())};
}

bool BuildEyeTileSheet(const buffer_t& photo, const RedeyeFilterInternalParams& parameters, EyeTileSheet* sheet) {
  // An odd last box has no partner and is dropped, as are all beyond the limit: 5 boxes make 2
  // pairs, 34 make 16.
  const int pairs = std::min(parameters.parameters_per_redeye_size() / 2, kMostPairs);
  for (int pair = 0; pair < pairs; ++pair) {
    std::vector<CorrectedEye> corrected;
    for (int i = 2 * pair; i < 2 * pair + 2; ++i) {
      const ParametersPerRedeye& eye = parameters.parameters_per_redeye(i);
      // Skipped, not failed: the face then lacks an eye and stays as it is, though its other box
      // is still cut and can still fail the call.
      if (!IsPlausible(eye)) continue;
      const EyeBox box = InPixels(eye, photo);
      const std::optional<ColorImage> tile = redeye::CutEyeTile(photo, box);
      if (!tile) return false;
      if (const auto red = redeye::FindRedRegion(*tile)) {
        corrected.push_back({box, *tile, redeye::CorrectRedEye(*tile, *red)});
      }
    }
    // Tiles wait in a list of their own until the second eye proves red too; a lone one is dropped
    // with it.
    if (corrected.size() == 2) std::move(corrected.begin(), corrected.end(), std::back_inserter(*sheet));
  }
  return true;
}

bool CorrectRedEyes(const buffer_t* input, const RedeyeFilterInternalParams& parameters, TotalTimer* timer,
                    buffer_t* output) {
  EyeTileSheet sheet;
  {
    const ScopedStageTimer stage(timer, "filter", "RedEyeCorrect");
    if (!BuildEyeTileSheet(*input, parameters, &sheet)) return false;
  }
  const ScopedStageTimer stage(timer, "filter", "RedEyeBlend");
  // In place there is nothing to copy. Otherwise the output needs the whole photo before single
  // boxes are blended over it.
  if (input->host != output->host && !CopyBufferContents(input, output)) return false;
  for (const CorrectedEye& eye : sheet) redeye::BlendEyeTile(eye.before, eye.after, eye.box, output);
  return true;
}

bool IsColorImage(const buffer_t* image) {
  return image != nullptr && image->host != nullptr && image->elem_size == 1 && image->extent[2] >= 3;
}

}  // namespace

bool AutoEnhanceRedEyeFilter(const buffer_t* input, const RedeyeFilterInternalParams& parameters, buffer_t* output) {
  if (!IsColorImage(input) || !IsColorImage(output)) return false;
  TotalTimer timer("AutoEnhanceRedEyeFilter", input->extent[0] * input->extent[1]);
  bool corrected = false;
  // When memory runs out, corrected still holds false, and the timer is logged on that path too.
  try {
    corrected = CorrectRedEyes(input, parameters, &timer, output);
  } catch (const std::bad_alloc&) {
  }
  timer.Log();
  return corrected;
}

}  // namespace brisel_editing_auto_enhance_halide
