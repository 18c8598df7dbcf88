#include "editing/auto_enhance/halide/auto_enhance_skin_softener.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/math/trunc_to_int.h"
#include "base/port/logging.h"
#include "editing/auto_enhance/halide/aligned_image_buffer.h"
#include "editing/auto_enhance/halide/timer_util.h"
#include "pipelines/box_filter.h"
#include "pipelines/domain_transform_interactive.h"
#include "pipelines/skin_mask_bounding_box.h"
#include "pipelines/skin_mask_filter.h"
#include "pipelines/skin_softener_blend.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using brisel_editing_auto_enhance::SkinColorAnalysisResults;
using brisel_editing_auto_enhance::SkinColorStatistics;
using brisel_editing_core::CompactFaceParams;
using brisel_mobile_tamm::base::TruncToInt;

struct SoftenedFace {
  const CompactFaceParams* face;
  const SkinColorStatistics* skin;
  float share_of_image;
  float priority;
};

float AgeFactor(const CompactFaceParams& face) {
  if (!(face.age() > 0)) return 0.5f;  // unknown
  if (IsChild(face)) return 0;
  return face.age() >= 40 ? 1 : (face.age() - 14) * (0.9f / 26);
}
float FemaleFactor(const CompactFaceParams& face) { return 0.25f + 0.75f * (face.has_female() ? face.female() : 0.5f); }

// In pixels.
float VisibleArea(const CompactFaceParams::BoundingBox& box, const buffer_t& image) {
  const auto visible = [](int64_t a, int64_t b, int64_t size) -> float {
    return std::max<int64_t>(std::min(std::max(a, b), size) - std::max<int64_t>(std::min(a, b), 0) - 1, 0);
  };
  return visible(box.top_left().x(), box.bottom_right().x(), image.extent[0]) *
         visible(box.top_left().y(), box.bottom_right().y(), image.extent[1]);
}

// Those that are large enough to matter, the most important first.
std::vector<SoftenedFace> ChooseFaces(const buffer_t& image, const Faces& faces, const SkinColorAnalysisResults& skin,
                                      float strength) {
  constexpr float kLeastArea = 60 * 60, kLeastShare = 1.0f / 65;
  std::vector<SoftenedFace> chosen;
  for (int i = 0; i < faces.size(); ++i) {
    const CompactFaceParams& face = faces.Get(i);
    const float area = VisibleArea(face.bounding_box(), image);
    const float share = area / (static_cast<float>(image.extent[0]) * image.extent[1]);
    if (area < kLeastArea || share < kLeastShare) continue;
    if (i >= skin.skin_color_statistics_size()) {
      LOG(ERROR) << "SkinSoftenerAllFaces: face has no skin_results, ignoring";
      continue;
    }
    if (IsChild(face) && strength <= 0.5f) continue;
    const float priority = IsChild(face) ? 0 : std::sqrt(area) + FemaleFactor(face) + AgeFactor(face);
    chosen.push_back({&face, &skin.skin_color_statistics(i), share, priority});
  }
  std::stable_sort(chosen.begin(), chosen.end(),
                   [](const SoftenedFace& a, const SoftenedFace& b) { return a.priority > b.priority; });
  return chosen;
}

// How far the skin moves towards its two smoothed versions.
struct BlendWeights {
  float coarse, fine;
};
BlendWeights ComputeBlendWeights(const CompactFaceParams& face, float strength) {
  float weight = 0.5f * (FemaleFactor(face) + AgeFactor(face));
  float bare = 1 - std::clamp(face.beard(), 0.0f, 1.0f);
  if (strength > 0.5f) {
    const float insistence = strength - 0.5f;
    weight = insistence + weight * (1 - insistence);
    if (IsChild(face)) weight *= 2 * insistence;
    bare = insistence + bare * (1 - insistence);
  }
  const float coarse = 1.125f * (1 - std::pow(9.0f, -strength));  // rises fast, to 1
  return {bare * weight * coarse, bare * weight * strength};
}

// An image as far as the given distance around a region.
buffer_t Surroundings(const buffer_t& image, const buffer_t& region, int distance) {
  const auto first = [&](int d) { return std::max(image.min[d], region.min[d] - distance); };
  const auto end = [&](int d) {
    return std::min(region.min[d] + region.extent[d] + distance + 1, image.min[d] + image.extent[d]);
  };
  return Window(image, first(0), first(1), end(0) - first(0), end(1) - first(1));
}

// As far as blurring and smoothing must see around a band for it to fit its neighbours.
constexpr int kLargestBlur = 16, kSeenByBlur = 2 * kLargestBlur + 2;
int SeenAround(float spatial_sigma) { return TruncToInt(10 * spatial_sigma); }

// Softens one face in an image.
class SkinSoftener {
 public:
  SkinSoftener(const SoftenedFace& softened, const std::function<bool()>& should_cancel, buffer_t* image)
      : softened_(softened),
        should_cancel_(should_cancel),
        face_(*softened.face),
        image_(image),
        left_(face_.bounding_box().top_left().x()),
        right_(face_.bounding_box().bottom_right().x()),
        top_(face_.bounding_box().top_left().y()),
        bottom_(face_.bounding_box().bottom_right().y()),
        detail_(std::max(2.0f, (right_ - left_) * 3 / 256)),
        timer_("SkinSoftener", image->extent[0] * image->extent[1]) {}

  bool Soften(float strength);

 private:
  // Some rows of the region.
  struct Band {
    buffer_t rows;
    AlignedImageBuffer mask, fine, coarse;
  };

  bool FindEyes();
  bool FindRegion();
  bool ComputeMask(Band* band);
  bool Smooth(const char* stage, const buffer_t& surroundings, float spatial_sigma, const buffer_t& rows,
              AlignedImageBuffer* smoothed);
  bool Blend(const BlendWeights& weights, Band* band);

  template <class Call>
  bool Run(const char* stage, const char* pipeline, Call call) {
    const ScopedStageTimer stage_timer(&timer_, "filter", stage);
    if (call() == 0) return true;
    LOG(ERROR) << "SkinSoftener call to " << pipeline << " failed.";
    return false;
  }

  const SoftenedFace& softened_;
  const std::function<bool()>& should_cancel_;
  const CompactFaceParams& face_;
  buffer_t* image_;
  float left_, right_, top_, bottom_;
  float detail_;  // the size of pores and wrinkles
  TotalTimer timer_;

  const CompactFaceParams::Point *left_eye_ = nullptr, *right_eye_ = nullptr;
  buffer_t region_;  // of the image: all that is changed
};

bool InitPixelBytes(const buffer_t& region, int channels, AlignedImageBuffer* pixels) {
  if (!pixels->InitFromDimensions(region.extent[0], region.extent[1], channels, 1, 32)) {
    LOG(ERROR) << "SkinSoftener: InitPixelBytes failed.";
    return false;
  }
  std::copy_n(region.min, 2, pixels->buffer()->min);
  return true;
}

bool SkinSoftener::Soften(float strength) {
  if (!FindEyes()) return false;
  // The face is tilted like the line between the eyes. Without one there is nothing to go by.
  if (left_eye_->x() == right_eye_->x() && left_eye_->y() == right_eye_->y()) return true;
  if (!FindRegion()) return false;

  // A face that fills the picture is smoothed less.
  const float restraint = std::min(0.5f, 2 * std::max(0.0f, softened_.share_of_image - 0.45f));
  const int reach = TruncToInt(2 * (1 - restraint) * detail_) | 1;
  const float fine_sigma = std::sqrt(static_cast<float>(reach)), coarse_sigma = std::sqrt(2.0f * reach - 1);
  const buffer_t surroundings = Surroundings(*image_, region_, reach - 1);
  const BlendWeights weights = ComputeBlendWeights(face_, strength);

  // Smoothing takes 24 bytes a pixel, so large regions are done in bands. Each sees its neighbours as they were: it is
  // blended in when the next one is smoothed, and none is so low that others see beyond it.
  constexpr int64_t kMostPixels = 1'000'000;
  const int64_t width = region_.extent[0], height = region_.extent[1];
  const int64_t most_bands = std::max<int64_t>(height / std::max(SeenAround(coarse_sigma) + 1, kSeenByBlur), 1);
  const int bands = std::min(width * height / kMostPixels + 1, most_bands);
  Band last;
  for (int i = 0; i < bands; ++i) {
    const int first = height * i / bands, end = height * (i + 1) / bands;
    Band band;
    band.rows = Window(region_, region_.min[0], region_.min[1] + first, width, end - first);
    if (!ComputeMask(&band) || !Smooth("domain_transform fine", surroundings, fine_sigma, band.rows, &band.fine) ||
        !Smooth("domain_transform coarse", surroundings, coarse_sigma, band.rows, &band.coarse) ||
        (i > 0 && !Blend(weights, &last))) {
      return false;
    }
    last = std::move(band);
  }
  if (!Blend(weights, &last)) return false;
  timer_.Log();
  return true;
}

bool SkinSoftener::Blend(const BlendWeights& weights, Band* band) {
  return Run("skin_softener_blend", "skin_softener_blend", [&] {
    return skin_softener_blend(band->coarse.buffer(), band->fine.buffer(), image_, band->mask.buffer(), weights.coarse,
                               weights.fine, &band->rows);
  });
}

bool SkinSoftener::FindEyes() {
  const ScopedStageTimer stage_timer(&timer_, "filter", "ProcessFaceFeatures");
  for (const auto& landmark : face_.landmarks()) {
    if (landmark.type() == CompactFaceParams::LEFT_EYE) left_eye_ = &landmark.position();
    if (landmark.type() == CompactFaceParams::RIGHT_EYE) right_eye_ = &landmark.position();
  }
  const bool found = left_eye_ && right_eye_;
  if (!found) LOG(ERROR) << "Not all face features are found!";
  return found;
}

bool SkinSoftener::FindRegion() {
  int16_t box[4];
  buffer_t box_buffer = TableBuffer(box, 4);
  if (!Run("skin_mask_bounding_box", "skin_mask_bounding_box", [&] {
        return skin_mask_bounding_box(image_, left_, right_, top_, bottom_, left_eye_->x(), left_eye_->y(),
                                      right_eye_->x(), right_eye_->y(), &box_buffer);
      })) {
    return false;
  }
  const auto& [x_min, x_max, y_min, y_max] = box;
  // Whole vectors of columns.
  int first = x_min & ~15, last = std::min((x_max + 16) & ~15, image_->extent[0] - 1);
  if (last - first < 16) first -= 16;
  if (first < 0) {
    LOG(ERROR) << "SkinSoftener bounding_box logic error.";
    return false;
  }
  region_ = Window(*image_, first, y_min, last - first + 1, y_max - y_min + 1);
  return true;
}

bool SkinSoftener::ComputeMask(Band* band) {
  // The blur would be the same if it saw the whole image. In one much smaller than this it would be weaker.
  buffer_t sharp = Surroundings(*image_, band->rows, kSeenByBlur);
  const int x = sharp.min[0], y = sharp.min[1];
  sharp.min[0] = sharp.min[1] = 0;  // as box_filter wants it
  AlignedImageBuffer blurred;
  if (!InitPixelBytes(sharp, 3, &blurred) || !InitPixelBytes(band->rows, 1, &band->mask) ||
      !Run("box_filter fine", "box_filter",
           [&] { return box_filter(&sharp, std::lround(std::min<float>(detail_, kLargestBlur)), blurred.buffer()); })) {
    return false;
  }
  blurred.buffer()->min[0] = x, blurred.buffer()->min[1] = y;
  return Run("skin_mask_filter", "skin_mask_filter", [&] {
    const SkinColorStatistics& skin = *softened_.skin;
    return skin_mask_filter(blurred.buffer(), image_, left_, right_, top_, bottom_, left_eye_->x(), left_eye_->y(),
                            right_eye_->x(), right_eye_->y(), skin.hue_mean(), skin.hue_standard_deviation(),
                            skin.saturation_mean(), skin.saturation_standard_deviation(), skin.value_mean(),
                            skin.value_standard_deviation(), band->mask.buffer());
  });
}

bool SkinSoftener::Smooth(const char* stage, const buffer_t& surroundings, float spatial_sigma, const buffer_t& rows,
                          AlignedImageBuffer* smoothed) {
  constexpr float kRangeSigma = 1.1f;
  if (should_cancel_() || !InitPixelBytes(rows, 3, smoothed)) return false;
  buffer_t seen = Surroundings(surroundings, rows, SeenAround(spatial_sigma));
  return Run(stage, "domain_transform",
             [&] { return domain_transform_interactive(&seen, kRangeSigma, spatial_sigma, smoothed->buffer()); });
}

}  // namespace

bool SkinSoftenerAllFaces(const buffer_t* input, const Faces& faces, const SkinColorAnalysisResults& skin_results,
                          float strength, buffer_t* output, const std::function<bool()>& should_cancel) {
  if (input->extent[0] == 0 || input->extent[1] == 0) {
    LOG(ERROR) << "SkinSoftenerAllFaces called with zero width or height.";
    return false;
  }
  std::vector<SoftenedFace> chosen = ChooseFaces(*input, faces, skin_results, strength);
  if (!CopyBufferContents(input, output)) {
    LOG(ERROR) << "Skin softener failed at CopyBufferContents.";
    return false;
  }
  constexpr size_t kMostFaces = 3;
  for (size_t i = 0; i < std::min(kMostFaces, chosen.size()); ++i) {
    if (!SkinSoftener(chosen[i], should_cancel, output).Soften(strength)) {
      LOG(ERROR) << "Skin softener failed at face " << i;
      return false;
    }
  }
  return true;
}

}  // namespace brisel_editing_auto_enhance_halide
