/*
 * Draws small test pictures from a function that gives the colour at each position, called row by
 * row.
 */
#pragma once

#include <array>
#include <functional>

#include "pipelines/picture_testing.h"

namespace brisel_editing_autofix {

using Color = std::array<int, 3>;

inline Color Grey(int value) { return {value, value, value}; }

// An RGB image whose pixels follow a formula.
inline Picture<uint8_t> DrawImage(int width, int height, const std::function<Color(int x, int y)>& color) {
  Picture<uint8_t> image(width, height, 3);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      const Color pixel = color(x, y);
      // The cast keeps the low 8 bits, so formulas should stay within 0 to 255: 256 would become
      // 0.
      for (int c = 0; c < 3; ++c) image(x, y, c) = static_cast<uint8_t>(pixel[c]);
    }
  }
  return image;
}

}  // namespace brisel_editing_autofix
