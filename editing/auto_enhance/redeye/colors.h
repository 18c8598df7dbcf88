#pragma once

#include <vector>

#include "editing/auto_enhance/redeye/pixel_map.h"
#include "editing/auto_enhance/redeye/region.h"

namespace brisel_editing_auto_enhance_halide::redeye {

inline int ColorDistanceSquared(Color a, Color b) {
  const int red = a.red - b.red, green = a.green - b.green, blue = a.blue - b.blue;
  return red * red + green * green + blue * blue;
}

// The colours at the region's points, in their order.
std::vector<Color> ColorsAt(const ColorImage& image, const Region& region);

// Cut to whole numbers. There is at least one colour.
Color MeanColor(const std::vector<Color>& colors);

// How red each pixel is, its brightness apart: the Cr channel of BT.601.
PixelMap<uint8_t> RednessMap(const ColorImage& image);

FloatMap LuminanceMap(const ColorImage& image);

// Hue, saturation and value in one byte each; a full turn of the hue is 255. Grey has hue and saturation 0.
struct Hsv {
  uint8_t hue, saturation, value;
};
Hsv RgbToHsv8(Color color);
Color Hsv8ToRgb(Hsv hsv);

// From one colour to the other by the given share of the way, cut to whole numbers.
Color Mix(Color from, Color to, float share);

// Every channel times the factor, at most 255.
Color Scale(Color color, float factor);

}  // namespace brisel_editing_auto_enhance_halide::redeye
