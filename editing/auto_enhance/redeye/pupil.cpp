#include "editing/auto_enhance/redeye/pupil.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "editing/auto_enhance/redeye/colors.h"

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

// The widest area around the brightest point that is brighter than its surroundings and lies inside the eye.
Region FloodPupil(const FloatMap& luminance, const Region& eye) {
  Mask surroundings = RasterizeRegion(eye, luminance.width, luminance.height);
  DilateLabel(&surroundings, kMarked, 12);
  DilateLabel(&surroundings, 0, 8);

  const Stats stats = RegionStats(luminance, eye);
  float level = stats.mean + (stats.max - stats.mean) * 0.5f;
  Region pupil = GrowRegionFloat(luminance, stats.first_max, level);
  if (!IsRegionEnclosed(pupil, surroundings)) return {};
  const float step = (stats.max - stats.mean) * 0.05f;
  if (step <= 0) return pupil;
  for (int lowering = 0; lowering < 31; ++lowering) {
    level -= step;
    if (level < 0) return {};
    Region wider = GrowRegionFloat(luminance, stats.first_max, level);
    if (!IsRegionEnclosed(wider, surroundings)) return pupil;
    pupil = std::move(wider);
  }
  return {};
}

// 0 outside the area, rising toward 1 in its middle.
FloatMap InnerRamp(const Region& area, int width, int height) {
  FloatMap ramp(width, height, 1);
  for (const Point point : area) ramp[point] = 0;
  SpreadRings(&ramp, static_cast<int>(std::sqrt(static_cast<float>(area.size())) * 0.3f));
  for (float& value : ramp.pixels) value = 1 - value;
  return ramp;
}

float RednessOfCore(const PixelMap<uint8_t>& redness, const Region& eye) {
  int sum = 0, count = 0;
  for (const Point point : eye) {
    if (redness[point] <= 139) continue;
    sum += redness[point];
    ++count;
  }
  return count > 0 ? static_cast<float>(sum) / count : 140;
}

}  // namespace

Region FindPupil(const FloatMap& luminance, const Region& eye) {
  const Region flooded = FloodPupil(luminance, eye);
  if (flooded.empty()) return {};
  const Point center = RegionCentroid(flooded);
  const int radius = static_cast<int>(0.5f * std::sqrt(static_cast<float>(flooded.size()))) + 5;
  Region disc;
  for (int dx = -radius; dx <= radius; ++dx) {
    for (int dy = -radius; dy <= radius; ++dy) {
      const Point point = {center.x + dx, center.y + dy};
      if (dx * dx + dy * dy <= radius * radius && luminance.Contains(point)) disc.push_back(point);
    }
  }
  return disc;
}

void DarkenPupil(const Region& pupil, const Region& eye, const FloatMap& luminance, const PixelMap<uint8_t>& redness,
                 ColorImage* tile) {
  Mask mask = RasterizeRegion(pupil, tile->width, tile->height);
  Close(&mask, 6);
  DilateLabel(&mask, kMarked, 6);
  const Region area = CollectNonZero(mask);
  const FloatMap ramp = InnerRamp(area, tile->width, tile->height);

  const Stats stats = RegionStats(luminance, eye);
  const float span = stats.max - stats.min;
  const float dark = stats.min + 0.1f * span;
  const float dim = stats.min + 0.3f * span;
  const float contrast = span > 0 ? (dim - dark) / (stats.max - dark) : 0;
  const float darkest = 0.85f * stats.min;

  const Point center = RegionCentroid(eye);
  const float core_radius = std::min(8, static_cast<int>(std::sqrt(static_cast<float>(eye.size())) * 0.4f));
  const float core_redness = RednessOfCore(redness, eye);
  const int least_red = static_cast<int>(core_redness - 5);
  const int fully_red = static_cast<int>(core_redness);

  for (const Point point : area) {
    const float light = luminance[point];
    if (light <= 0) continue;  // black stays black
    const float depth = ramp[point] * ramp[point];
    const float distance = std::hypot(static_cast<float>(point.x - center.x), static_cast<float>(point.y - center.y));
    const float core = distance > core_radius ? 1 : 1 - (1 - distance / core_radius) * 0.6f;
    const float compressed = (dark + (light - dark) * contrast) * (1 - 0.3f * depth) * core;
    const float target = std::max(darkest, (1 - depth) * light + compressed * depth);
    const float red = std::clamp(static_cast<float>(redness[point] - least_red) / (fully_red - least_red), 0.0f, 1.0f);
    Color& color = (*tile)[point];
    color = Mix(color, Scale(color, target / light), red);
  }
}

}  // namespace brisel_editing_auto_enhance_halide::redeye
