#include "editing/filters/halide/face_skin_color_util.h"

#include <algorithm>
#include <cmath>

#include "base/math/trunc_to_int.h"
#include "base/port/logging.h"
#include "pipelines/face_skin_color.h"

namespace brisel_editing_auto_enhance_halide {

using brisel_editing_auto_enhance::SkinColorAnalysisResults;
using brisel_editing_auto_enhance::SkinColorStatistics;
using brisel_editing_core::CompactFaceParams;
using brisel_mobile_tamm::base::TruncToInt;

bool ComputeFaceSkinColor(const buffer_t* image, const Faces& faces, SkinColorAnalysisResults* results) {
  results->clear_skin_color_statistics();
  for (const CompactFaceParams& face : faces) {
    SkinColorStatistics* statistics = results->add_skin_color_statistics();
    statistics->set_valid(false);

    // The middle three quarters, without hair and background. The edges themselves are left out.
    const float left = face.bounding_box().top_left().x(), top = face.bounding_box().top_left().y();
    const float right = face.bounding_box().bottom_right().x(), bottom = face.bounding_box().bottom_right().y();
    const float center = (left + right) * 0.5f, half_width = (right - left) * 0.375f;
    const int x1 = std::max(TruncToInt(std::round(center - half_width)), 0);
    const int x2 = std::min(TruncToInt(std::round(center + half_width)), image->extent[0]);
    const int y1 = std::max(TruncToInt(top), 0), y2 = std::min(TruncToInt(bottom), image->extent[1]);
    constexpr int kColumnsRead = 4;  // at least, the last ones before x2
    if (x2 - x1 < 2 || y2 - y1 < 2 || x2 < kColumnsRead) continue;

    buffer_t input = *image;
    float result[10];
    buffer_t result_buffer = TableBuffer(result, 10);
    if (face_skin_color(&input, x1, x2, y1, y2, &result_buffer) != 0) {
      LOG(ERROR) << "face_skin_color filter failed.";
      return false;
    }
    if (result[3] <= 0.5f) continue;
    statistics->set_valid(true);
    statistics->set_result_0(result[0]);
    statistics->set_result_1(result[1]);
    statistics->set_result_2(result[2]);
    statistics->set_hue_mean(result[4]);
    statistics->set_hue_standard_deviation(result[5]);
    statistics->set_saturation_mean(result[6]);
    statistics->set_saturation_standard_deviation(result[7]);
    statistics->set_value_mean(result[8]);
    statistics->set_value_standard_deviation(result[9]);
  }
  return true;
}

}  // namespace brisel_editing_auto_enhance_halide
