#include "editing/auto_enhance/redeye/red_eye_correction.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "base/math/trunc_to_int.h"
#include "editing/auto_enhance/redeye/color_clusters.h"
#include "editing/auto_enhance/redeye/colors.h"
#include "editing/auto_enhance/redeye/copy_region.h"
#include "editing/auto_enhance/redeye/pupil.h"

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

using brisel_mobile_tamm::base::TruncToInt;

// The part of a tile around an eye.
Rect WindowAround(Point center, const ColorImage& tile) {
  constexpr int kHalf = 45;
  return IntersectRects({center.x - kHalf, center.y - kHalf, center.x + kHalf + 1, center.y + kHalf + 1},
                        {0, 0, tile.width, tile.height});
}

Region BorderOf(const Rect& window) {
  Region border;
  for (int x = window.x0; x < window.x1; ++x) {
    border.push_back({x, window.y0});
    border.push_back({x, window.y1 - 1});
  }
  for (int y = window.y0; y < window.y1; ++y) {
    border.push_back({window.x0, y});
    border.push_back({window.x1 - 1, y});
  }
  return border;
}

// 1 for the eye's colours, 0 for those of the skin around it.
FloatMap EyeLikeness(const ColorImage& tile, const Region& eye, const Region& skin) {
  FloatMap likeness = ColorDistanceMap(tile, ClusterColors(tile, skin));
  const FloatMap eye_distance = ColorDistanceMap(tile, ClusterColors(tile, eye));
  std::transform(likeness.pixels.begin(), likeness.pixels.end(), eye_distance.pixels.begin(), likeness.pixels.begin(),
                 [](float from_skin, float from_eye) { return (from_skin + 1 - from_eye) * 0.5f; });
  return likeness;
}

// 1 on the region, falling off around it.
FloatMap SoftMask(const Region& region, const ColorImage& tile) {
  FloatMap mask(tile.width, tile.height);
  for (const Point point : region) mask[point] = 1;
  SpreadRings(&mask, 6);
  return mask;
}

Color WithoutRed(Color color) {
  Hsv hsv = RgbToHsv8(color);
  const int from_red = std::min<int>(hsv.hue, 255 - hsv.hue);
  const float red = from_red < 20 ? 1 : from_red < 50 ? (50 - from_red) / 30.0f : 0;
  hsv.saturation = TruncToInt<uint8_t>((1 - red) * hsv.saturation);
  hsv.value = TruncToInt<uint8_t>((1 - 0.1f * red) * hsv.value);
  return Hsv8ToRgb(hsv);
}

// Pastes the window of one picture into the other, in the other's mean colour and with soft edges.
void PasteMatched(const ColorImage& source, const Rect& window, ColorImage* target) {
  const ColorImage patch = CropExclusive(source, window);
  const Color from = MeanColor(patch.pixels);
  const Color to = MeanColor(CropExclusive(*target, window).pixels);
  const auto shift = [](int channel, int from, int to) {
    return static_cast<uint8_t>(std::clamp(channel - from + to, 0, 255));
  };
  for (int y = 0; y < patch.height; ++y) {
    for (int x = 0; x < patch.width; ++x) {
      const int to_edge = std::min({x, patch.width - 1 - x, y, patch.height - 1 - y});
      const Color color = patch[{x, y}];
      const Color matched = {shift(color.red, from.red, to.red), shift(color.green, from.green, to.green),
                             shift(color.blue, from.blue, to.blue)};
      Color& pixel = (*target)[{window.x0 + x, window.y0 + y}];
      pixel = Mix(pixel, matched, std::min(1.0f, 0.5f * to_edge));
    }
  }
}

// Takes colour and light from what changed, the more so the more it did.
Color TonedDown(Color color, Color original) {
  if (color == original) return color;  // the way to HSV and back would tint the skin
  const float distance = std::sqrt(static_cast<double>(ColorDistanceSquared(original, color))) / 3;
  const float change = std::min(20.0f, distance) * 0.05f;
  Hsv hsv = RgbToHsv8(color);
  hsv.saturation = TruncToInt<uint8_t>(((1 - change) * 0.6f + 0.4f) * hsv.saturation);
  hsv.value = TruncToInt<uint8_t>((1 - 0.6f * change) * hsv.value);
  return Hsv8ToRgb(hsv);
}

int Sum(Color color) { return color.red + color.green + color.blue; }

// Nothing ends darker than the darkest pixel was.
void LiftToDarkest(const ColorImage& original, ColorImage* tile) {
  int darkest = 3 * 255;
  for (const Color color : original.pixels) darkest = std::min(darkest, Sum(color));
  for (Color& color : tile->pixels) {
    if (Sum(color) < darkest) color = Scale(color, static_cast<float>(darkest) / std::max(1, Sum(color)));
  }
}

// The largest set of the brightest points that is still as small as a reflex.
Region FindHighlight(const FloatMap& luminance, const Region& pupil, const Stats& stats) {
  const auto least = static_cast<size_t>(0.01f * pupil.size());
  const auto most = static_cast<size_t>(0.15f * pupil.size());
  Region highlight;
  float level = stats.max;
  for (int lowering = 0; lowering < 20; ++lowering) {
    level -= 0.05f * (stats.max - stats.mean);
    Region brightest;
    std::copy_if(pupil.begin(), pupil.end(), std::back_inserter(brightest),
                 [&](Point point) { return luminance[point] >= level; });
    if (!RegionBounds(brightest).FitIn(9) || brightest.size() > most) break;
    if (brightest.size() >= least) highlight = std::move(brightest);
  }
  return highlight;
}

void RestoreHighlight(const ColorImage& original, const Region& pupil, ColorImage* tile) {
  const FloatMap luminance = LuminanceMap(original);
  const Stats stats = RegionStats(luminance, pupil);
  if (stats.max <= stats.mean) return;
  for (const Point point : FindHighlight(luminance, pupil, stats)) {
    const auto grey = TruncToInt<uint8_t>(luminance[point]);
    const float strength = (luminance[point] - stats.mean) / (stats.max - stats.mean);
    (*tile)[point] = Mix((*tile)[point], {grey, grey, grey}, strength);
  }
}

}  // namespace

ColorImage CorrectRedEye(const ColorImage& tile, const RedRegion& red) {
  const Rect window = WindowAround(RegionCentroid(red.eye), tile);
  FloatMap likeness = EyeLikeness(tile, red.eye, BorderOf(window));

  ColorImage dark = tile;
  std::transform(dark.pixels.begin(), dark.pixels.end(), dark.pixels.begin(), WithoutRed);
  const FloatMap luminance = LuminanceMap(dark);
  const Region pupil = FindPupil(luminance, red.eye);
  if (!pupil.empty()) DarkenPupil(pupil, red.eye, luminance, RednessMap(tile), &dark);
  for (const Point point : pupil) likeness[point] = 1;

  ColorImage pasted = tile;
  PasteMatched(dark, window, &pasted);
  const FloatMap mask = SoftMask(red.eye, tile);
  ColorImage corrected = tile;
  for (size_t i = 0; i < corrected.pixels.size(); ++i) {
    const Color blended = Mix(tile.pixels[i], pasted.pixels[i], mask.pixels[i] * likeness.pixels[i]);
    corrected.pixels[i] = TonedDown(blended, tile.pixels[i]);
  }
  LiftToDarkest(tile, &corrected);
  RestoreHighlight(tile, red.pupil, &corrected);
  return corrected;
}

}  // namespace brisel_editing_auto_enhance_halide::redeye
