/*
 * Softens the skin of up to three faces in a copy of an image. The entry point at the end copies
 * the input, ranks the faces and runs one SkinSoftener after another on the output in place, so a
 * later face works on what earlier ones left. Each softener finds the eyes, then a region, then
 * the sizes of its tiles, in that order, as later steps read members that earlier ones set. For
 * each tile it rebuilds the unsoftened pixels around it, computes a mask from their blur, smooths
 * them at two scales and blends the results into the image.
 */
#include "editing/auto_enhance/halide/auto_enhance_skin_softener.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "base/math/trunc_to_int.h"
#include "base/port/logging.h"
#include "editing/auto_enhance/halide/aligned_image_buffer.h"
#include "editing/auto_enhance/halide/timer_util.h"
#include "pipelines/box_filter.h"
#include "pipelines/domain_transform_interactive.h"
#include "pipelines/runtime/scratch_memory.h"
#include "pipelines/skin_mask_bounding_box.h"
#include "pipelines/skin_mask_filter.h"
#include "pipelines/skin_softener_blend.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using brisel_editing_auto_enhance::SkinColorAnalysisResults;
using brisel_editing_auto_enhance::SkinColorStatistics;
using brisel_editing_core::CompactFaceParams;
using brisel_mobile_tamm::base::TruncToInt;

// Only points into the caller's faces and statistics, which must outlive it. The share counts just
// the visible part of the face's box.
struct SoftenedFace {
  const CompactFaceParams* face;
  const SkinColorStatistics* skin;
  float share_of_image;
  float priority;
};

// Between 14 and 40 it grows evenly, so 27 gives 13 * 0.9 / 26 = 0.45; at 40 it jumps from nearly
// 0.9 to 1.
float AgeFactor(const CompactFaceParams& face) {
  if (!(face.age() > 0)) return 0.5f;  // unknown
  if (IsChild(face)) return 0;
  return face.age() >= 40 ? 1 : (face.age() - 14) * (0.9f / 26);
}
// An unknown value gives 0.625, and 0 still gives 0.25.
float FemaleFactor(const CompactFaceParams& face) { return 0.25f + 0.75f * (face.has_female() ? face.female() : 0.5f); }

// In pixels.
float VisibleArea(const CompactFaceParams::BoundingBox& box, const buffer_t& image) {
  // Clips a side of the box to the image, whichever end comes first; a box wholly outside gives 0.
  // From -20 to 100 in 400 columns it is 100 - 0 - 1 = 99.
  const auto visible = [](int64_t a, int64_t b, int64_t size) -> float {
    return std::max<int64_t>(std::min(std::max(a, b), size) - std::max<int64_t>(std::min(a, b), 0) - 1, 0);
  };
  return visible(box.top_left().x(), box.bottom_right().x(), image.extent[0]) *
         visible(box.top_left().y(), box.bottom_right().y(), image.extent[1]);
}

// Those that are large enough to matter, the most important first.
std::vector<SoftenedFace> ChooseFaces(const buffer_t& image, const Faces& faces, const SkinColorAnalysisResults& skin,
                                      float strength) {
  // Both limits must be met. Above 234000 pixels the share is the stricter one: an image of 1000
  // by 1000 asks for about 15385 pixels, a square of 124.
  constexpr float kLeastArea = 60 * 60, kLeastShare = 1.0f / 65;
  std::vector<SoftenedFace> chosen;
  for (int i = 0; i < faces.size(); ++i) {
    const CompactFaceParams& face = faces.Get(i);
    const float area = VisibleArea(face.bounding_box(), image);
    const float share = area / (static_cast<float>(image.extent[0]) * image.extent[1]);
    if (area < kLeastArea || share < kLeastShare) continue;
    // Statistics belong to faces by index. A face without them is passed over, and the call can
    // still succeed.
    if (i >= skin.skin_color_statistics_size()) {
      LOG(ERROR) << "SkinSoftenerAllFaces: face has no skin_results, ignoring";
      continue;
    }
    if (IsChild(face) && strength <= 0.5f) continue;
    // The root of the area is at least 60 here, so a child comes after all adults. Age and sex add
    // at most 2 and thus only decide between faces of nearly the same size.
    const float priority = IsChild(face) ? 0 : std::sqrt(area) + FemaleFactor(face) + AgeFactor(face);
    chosen.push_back({&face, &skin.skin_color_statistics(i), share, priority});
  }
  // Stable, so that faces of equal priority stay in the order in which they were given.
  std::stable_sort(chosen.begin(), chosen.end(),
                   [](const SoftenedFace& a, const SoftenedFace& b) { return a.priority > b.priority; });
  return chosen;
}

// How far the skin moves towards its two smoothed versions.
struct BlendWeights {
  float coarse, fine;
};
// At a strength of 0.5 the coarse factor is 1.125 * (1 - 1/3) = 0.75 and the fine one 0.5; at 1
// both are 1. Up to 0.5 a full beard makes both weights 0.
BlendWeights ComputeBlendWeights(const CompactFaceParams& face, float strength) {
  float weight = 0.5f * (FemaleFactor(face) + AgeFactor(face));
  float bare = 1 - std::clamp(face.beard(), 0.0f, 1.0f);
  if (strength > 0.5f) {
    // Runs from 0 to 0.5 and lifts both factors towards 1: at full strength a weight of 0.6
    // becomes 0.5 + 0.6 * 0.5 = 0.8.
    const float insistence = strength - 0.5f;
    weight = insistence + weight * (1 - insistence);
    // Starts at 0 just above the strength up to which children are left alone, so their softening
    // sets in without a jump.
    if (IsChild(face)) weight *= 2 * insistence;
    bare = insistence + bare * (1 - insistence);
  }
  const float coarse = 1.125f * (1 - std::pow(9.0f, -strength));  // rises fast, to 1
  return {bare * weight * coarse, bare * weight * strength};
}

// An image as far as the given distance around a region.
buffer_t Surroundings(const buffer_t& image, const buffer_t& region, int distance) {
  const auto first = [&](int d) { return std::max(image.min[d], region.min[d] - distance); };
  // Exclusive, and one further out than the near side: 100 columns from 200 on, with a distance of
  // 34, become 166 to 334, which is 169 columns. InitTiles allows for the extra one.
  const auto end = [&](int d) {
    return std::min(region.min[d] + region.extent[d] + distance + 1, image.min[d] + image.extent[d]);
  };
  return Window(image, first(0), first(1), end(0) - first(0), end(1) - first(1));
}

// As far as blurring and smoothing must see around a tile for it to fit its neighbours.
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
  bool FindEyes();
  bool FindRegion();
  bool InitTiles();
  bool SoftenTile(const BlendWeights& weights, buffer_t* tile);
  bool ShowUntouched(const buffer_t& tile);
  bool ComputeMask(const buffer_t& tile, buffer_t* mask);
  bool Smooth(const char* stage, float spatial_sigma, const buffer_t& tile, buffer_t* smoothed);

  // The pipelines return 0 on success. Anything else is logged and becomes false, which ends the
  // softening of this face.
  template <class Call>
  bool Run(const char* stage, const char* pipeline, Call call) {
    const ScopedStageTimer stage_timer(&timer_, "filter", stage);
    if (call() == 0) return true;
    LOG(ERROR) << "SkinSoftener call to " << pipeline << " failed.";
    return false;
  }

  // References and pointers to what the caller keeps alive. Members are initialized in the order
  // of declaration, so face_ must stay ahead of the edges, and these ahead of detail_.
  const SoftenedFace& softened_;
  const std::function<bool()>& should_cancel_;
  const CompactFaceParams& face_;
  buffer_t* image_;
  float left_, right_, top_, bottom_;
  float detail_;  // the size of pores and wrinkles
  TotalTimer timer_;

  const CompactFaceParams::Point *left_eye_ = nullptr, *right_eye_ = nullptr;
  buffer_t region_;        // of the image: all that is changed
  buffer_t surroundings_;  // of the region, as far as smoothing looks
  float fine_sigma_, coarse_sigma_;

  // Large regions are softened tile by tile. Each sees its neighbours as they were.
  int distance_;                       // as far as a tile looks around itself
  int tile_width_, tile_height_;       // the last ones may be smaller
  AlignedImageBuffer above_, beside_;  // what the neighbours were
  // Room for any tile: memory that came and went with each would end up in pieces.
  AlignedImageBuffer seen_, blurred_, mask_, fine_, coarse_;
  buffer_t untouched_;  // the present tile and all that it looks at
};

bool InitPixelBytes(int width, int height, int channels, AlignedImageBuffer* pixels) {
  if (pixels->InitFromDimensions(width, height, channels, 1, 32)) return true;
  LOG(ERROR) << "SkinSoftener: InitPixelBytes failed.";
  return false;
}

// The place of a part of the image in memory that has room for it.
buffer_t Place(const AlignedImageBuffer& room, const buffer_t& part) {
  // Shares the memory of the room, so the next use of that room overwrites it. The part must not
  // be larger than the room; taking over its min keeps the coordinates of the image.
  buffer_t place = Window(*room.buffer(), 0, 0, part.extent[0], part.extent[1]);
  std::copy_n(part.min, 2, place.min);
  return place;
}

bool IsEmpty(const buffer_t& mask) {
  for (int y = 0; y < mask.extent[1]; ++y) {
    const uint8_t* const row = mask.host + int64_t{y} * mask.stride[1];
    if (std::any_of(row, row + mask.extent[0], [](uint8_t share) { return share != 0; })) return false;
  }
  return true;
}

// A missing eye is a failure, but eyes in one place count as success with nothing changed.
bool SkinSoftener::Soften(float strength) {
  if (!FindEyes()) return false;
  // The face is tilted like the line between the eyes. Without one there is nothing to go by.
  if (left_eye_->x() == right_eye_->x() && left_eye_->y() == right_eye_->y()) return true;
  if (!FindRegion()) return false;

  // A face that fills the picture is smoothed less.
  const float restraint = std::min(0.5f, 2 * std::max(0.0f, softened_.share_of_image - 0.45f));
  // Always odd. A face 1000 wide has a detail of 11.7, which without restraint gives a reach of 23
  // and variances of 23 and 45.
  const int reach = TruncToInt(2 * (1 - restraint) * detail_) | 1;
  fine_sigma_ = std::sqrt(static_cast<float>(reach)), coarse_sigma_ = std::sqrt(2.0f * reach - 1);
  surroundings_ = Surroundings(*image_, region_, reach - 1);
  const BlendWeights weights = ComputeBlendWeights(face_, strength);

  const ScratchMemory scratch;
  if (!InitTiles()) return false;
  const int width = region_.extent[0], height = region_.extent[1];
  AlignedImageBuffer lowest;
  for (int y = 0; y < height; y += tile_height_) {
    // These rows must be saved before the tiles overwrite them. If the band is higher than the row
    // of tiles, its upper part has already been softened, and above_ puts the old pixels back.
    const int rows = std::min(tile_height_, height - y), kept = std::min(distance_, y + rows);
    const buffer_t lowest_rows = Window(region_, region_.min[0], region_.min[1] + y + rows - kept, width, kept);
    if (!lowest.InitFromBuffer(&lowest_rows)) return false;
    CopyBufferContents(above_.buffer(), lowest.buffer());
    beside_.Free();
    for (int x = 0; x < width; x += tile_width_) {
      buffer_t tile = Window(region_, region_.min[0] + x, region_.min[1] + y, std::min(tile_width_, width - x), rows);
      if (!SoftenTile(weights, &tile)) return false;
    }
    // Only now, as the tiles of this row still needed the old band.
    std::swap(above_, lowest);
  }
  timer_.Log();
  return true;
}

bool SkinSoftener::InitTiles() {
  // Smoothing takes 24 bytes for each pixel that it sees. In smaller tiles most of these would lie around the tile.
  constexpr int64_t kMostPixels = 1'000'000;
  constexpr int kMostSeen = 840;  // along a side
  const int width = region_.extent[0], height = region_.extent[1];
  // For a coarse variance of 45 this is 67, so a side is at most 840 - 134 = 706. A region of 2300
  // by 3000 then gets 4 by 5 tiles of 575 by 600.
  distance_ = std::max(SeenAround(coarse_sigma_), kSeenByBlur);
  const bool is_large = int64_t{width} * height > kMostPixels;
  const int side = is_large ? std::max(kMostSeen - 2 * distance_, distance_) : std::max(width, height);
  const auto divide = [side](int size) {  // evenly
    const int tiles = (size + side - 1) / side;
    return (size + tiles - 1) / tiles;
  };
  tile_width_ = divide(width);
  tile_height_ = divide(height);
  const int seen_width = tile_width_ + 2 * distance_ + 1, seen_height = tile_height_ + 2 * distance_ + 1;
  // The first tile may see less than the others. What smoothing gets for it would be too small for them.
  const size_t smoothed_size = size_t{13} * seen_width * seen_height;
  const ScratchBlock blocks[] = {ScratchBlock(ScratchMemory::Allocate(smoothed_size)),
                                 ScratchBlock(ScratchMemory::Allocate(smoothed_size))};
  above_.Free();
  return InitPixelBytes(seen_width, seen_height, 3, &seen_) && InitPixelBytes(seen_width, seen_height, 3, &blurred_) &&
         InitPixelBytes(tile_width_, tile_height_, 1, &mask_) && InitPixelBytes(tile_width_, tile_height_, 3, &fine_) &&
         InitPixelBytes(tile_width_, tile_height_, 3, &coarse_);
}

// ShowUntouched comes first, even for a tile whose mask turns out empty: the other steps read
// untouched_, and the next tile needs what it leaves in beside_.
bool SkinSoftener::SoftenTile(const BlendWeights& weights, buffer_t* tile) {
  buffer_t mask = Place(mask_, *tile), fine = Place(fine_, *tile), coarse = Place(coarse_, *tile);
  if (!ShowUntouched(*tile) || !ComputeMask(*tile, &mask)) return false;
  if (IsEmpty(mask)) return true;
  return Smooth("domain_transform fine", fine_sigma_, *tile, &fine) &&
         Smooth("domain_transform coarse", coarse_sigma_, *tile, &coarse) &&
         Run("skin_softener_blend", "skin_softener_blend",
             [&] { return skin_softener_blend(&coarse, &fine, image_, &mask, weights.coarse, weights.fine, tile); });
}

// Copies the image as it is now, softened neighbours included, then lays their saved pixels over
// it. above_ spans the whole width of the region and so covers the corners too. beside_ is
// replaced only after it has been used.
bool SkinSoftener::ShowUntouched(const buffer_t& tile) {
  const buffer_t seen = Surroundings(*image_, tile, distance_);
  untouched_ = Place(seen_, seen);
  CopyBufferContents(&seen, &untouched_);
  CopyBufferContents(above_.buffer(), &untouched_);
  CopyBufferContents(beside_.buffer(), &untouched_);
  // Never reaches left of the region. With tiles 575 wide and a distance of 67, the first tile
  // keeps columns 508 to 574 of the region.
  const int end = tile.min[0] + tile.extent[0], kept = std::min(distance_, end - region_.min[0]);
  const buffer_t right = Window(untouched_, end - kept, tile.min[1], kept, tile.extent[1]);
  return beside_.InitFromBuffer(&right);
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

// Widens the box from the pipeline to multiples of 16: columns 37 to 90 become 32 to 96, both
// included. Rows stay as they are.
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
  // Happens when the right edge of the image cuts the range short: in 100 columns, 96 to 99
  // becomes 80 to 99. If first was 0 there is no room to the left, and the check below fails.
  if (last - first < 16) first -= 16;
  if (first < 0) {
    LOG(ERROR) << "SkinSoftener bounding_box logic error.";
    return false;
  }
  region_ = Window(*image_, first, y_min, last - first + 1, y_max - y_min + 1);
  return true;
}

// Blurs the untouched pixels around the tile, then lets skin_mask_filter fill the mask from the
// blur, the face's geometry and its color statistics.
bool SkinSoftener::ComputeMask(const buffer_t& tile, buffer_t* mask) {
  // The blur would be the same if it saw the whole image. In one much smaller than this it would be weaker.
  buffer_t sharp = Surroundings(untouched_, tile, kSeenByBlur);
  const int x = sharp.min[0], y = sharp.min[1];
  sharp.min[0] = sharp.min[1] = 0;  // as box_filter wants it
  buffer_t blurred = Place(blurred_, sharp);
  if (!Run("box_filter fine", "box_filter",
           [&] { return box_filter(&sharp, std::lround(std::min<float>(detail_, kLargestBlur)), &blurred); })) {
    return false;
  }
  // Back to the coordinates of the image, which the tile, the mask and the eyes are given in.
  blurred.min[0] = x, blurred.min[1] = y;
  return Run("skin_mask_filter", "skin_mask_filter", [&] {
    const SkinColorStatistics& skin = *softened_.skin;
    return skin_mask_filter(&blurred, image_, left_, right_, top_, bottom_, left_eye_->x(), left_eye_->y(),
                            right_eye_->x(), right_eye_->y(), skin.hue_mean(), skin.hue_standard_deviation(),
                            skin.saturation_mean(), skin.saturation_standard_deviation(), skin.value_mean(),
                            skin.value_standard_deviation(), mask);
  });
}

// Looks 10 sigmas around the tile, but not beyond surroundings_. That always lies within
// untouched_, as distance_ is at least as far for the coarse sigma, the larger of the two.
// Cancelling is checked here, before each smoothing, and makes the whole call fail.
bool SkinSoftener::Smooth(const char* stage, float spatial_sigma, const buffer_t& tile, buffer_t* smoothed) {
  constexpr float kRangeSigma = 1.1f;
  if (should_cancel_()) return false;
  buffer_t seen = Surroundings(surroundings_, tile, SeenAround(spatial_sigma));
  seen = Window(untouched_, seen.min[0], seen.min[1], seen.extent[0], seen.extent[1]);
  return Run(stage, "domain_transform",
             [&] { return domain_transform_interactive(&seen, kRangeSigma, spatial_sigma, smoothed); });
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
    // Faces finished before a failure stay softened in the output, so after false its content is
    // not the plain copy.
    if (!SkinSoftener(chosen[i], should_cancel, output).Soften(strength)) {
      LOG(ERROR) << "Skin softener failed at face " << i;
      return false;
    }
  }
  return true;
}

}  // namespace brisel_editing_auto_enhance_halide
