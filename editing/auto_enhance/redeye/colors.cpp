#include "editing/auto_enhance/redeye/colors.h"

#include <algorithm>
#include <array>

#include "base/math/trunc_to_int.h"

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

using brisel_mobile_tamm::base::TruncToInt;

uint8_t RoundToByte(float value) { return TruncToInt<uint8_t>(0.5f + value); }

// 255 / i in 12-bit fixed point, rounded; 0 for 0.
constexpr std::array<int, 256> MakeReciprocals() {
  std::array<int, 256> table = {};
  for (int i = 1; i < 256; ++i) table[i] = (255 * 4096 + i / 2) / i;
  return table;
}
constexpr std::array<int, 256> kReciprocal = MakeReciprocals();

}  // namespace

std::vector<Color> ColorsAt(const ColorImage& image, const Region& region) {
  std::vector<Color> colors(region.size());
  std::transform(region.begin(), region.end(), colors.begin(), [&](Point point) { return image[point]; });
  return colors;
}

Color MeanColor(const std::vector<Color>& colors) {
  uint32_t red = 0, green = 0, blue = 0;
  for (const Color color : colors) {
    red += color.red;
    green += color.green;
    blue += color.blue;
  }
  const uint32_t count = colors.size();
  return {static_cast<uint8_t>(red / count), static_cast<uint8_t>(green / count), static_cast<uint8_t>(blue / count)};
}

PixelMap<uint8_t> RednessMap(const ColorImage& image) {
  PixelMap<uint8_t> redness(image.width, image.height);
  std::transform(image.pixels.begin(), image.pixels.end(), redness.pixels.begin(), [](Color color) {
    const int luma = (4899 * color.red + 9617 * color.green + 1868 * color.blue + 8192) >> 14;
    const int cr = (((color.red - luma) * 11682 + 8192) >> 14) + 128;
    return static_cast<uint8_t>(std::clamp(cr, 0, 255));
  });
  return redness;
}

FloatMap LuminanceMap(const ColorImage& image) {
  FloatMap luminance(image.width, image.height);
  std::transform(image.pixels.begin(), image.pixels.end(), luminance.pixels.begin(),
                 [](Color color) { return 0.3f * color.red + 0.59f * color.green + 0.11f * color.blue; });
  return luminance;
}

Hsv RgbToHsv8(Color color) {
  const int red = color.red, green = color.green, blue = color.blue;
  const int value = std::max({red, green, blue});
  const int chroma = value - std::min({red, green, blue});
  const int saturation = (chroma * kReciprocal[value]) >> 12;
  const int sixth = value == red     ? green - blue
                    : value == green ? blue - red + 2 * chroma
                                     : red - green + 4 * chroma;  // of a turn, times the chroma
  const int half_degrees = ((sixth * kReciprocal[chroma] * 15 + (1 << 18)) >> 19) + (sixth < 0 ? 180 : 0);
  const uint8_t hue = RoundToByte(255 * half_degrees * 0.005586592f);  // 1 / 179
  return {hue, static_cast<uint8_t>(saturation), static_cast<uint8_t>(value)};
}

Color Hsv8ToRgb(Hsv hsv) {
  const float value = hsv.value * (1 / 255.0);
  const float saturation = hsv.saturation * (1 / 255.0);
  const float sixth = static_cast<float>(hsv.hue * (359 / 255.0)) * 0.016666668f;  // of a turn, below 6
  const int sector = static_cast<int>(sixth);
  const float fraction = sixth - sector;
  const uint8_t high = RoundToByte(value * 255);
  const uint8_t low = RoundToByte(value * (1 - saturation) * 255);
  const uint8_t falling = RoundToByte(value * (1 - saturation * fraction) * 255);
  const uint8_t rising = RoundToByte(value * (1 - saturation * (1 - fraction)) * 255);
  switch (sector) {
    case 0:
      return {high, rising, low};
    case 1:
      return {falling, high, low};
    case 2:
      return {low, high, rising};
    case 3:
      return {low, falling, high};
    case 4:
      return {rising, low, high};
    default:
      return {high, low, falling};
  }
}

Color Mix(Color from, Color to, float share) {
  const auto mix = [share](uint8_t a, uint8_t b) { return TruncToInt<uint8_t>(a * (1 - share) + b * share); };
  return {mix(from.red, to.red), mix(from.green, to.green), mix(from.blue, to.blue)};
}

Color Scale(Color color, float factor) {
  return {TruncToInt<uint8_t>(color.red * factor), TruncToInt<uint8_t>(color.green * factor),
          TruncToInt<uint8_t>(color.blue * factor)};
}

}  // namespace brisel_editing_auto_enhance_halide::redeye
