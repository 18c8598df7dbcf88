#pragma once

#include <algorithm>
#include <cmath>

#include "editing/auto_enhance/redeye/colors.h"

// Drawn eyes for tests: skin, an almond of white with an iris, a pupil and its reflex.
namespace brisel_editing_auto_enhance_halide::redeye {

constexpr Color kRedPupil = {190, 40, 45};
constexpr Color kDarkPupil = {25, 20, 20};

// How much of a pixel lies inside a shape whose edge is at the given distance.
inline float Coverage(float distance_inside) { return std::clamp(distance_inside + 0.5f, 0.0f, 1.0f); }

// The colour at (x, y) of an eye around (0, 0), 1 being half its width.
inline Color DrawnEye(float x, float y, Color pupil, float pixels_per_unit) {
  const auto inside = [&](float center_x, float center_y, float radius) {
    return Coverage((radius - std::hypot(x - center_x, y - center_y)) * pixels_per_unit);
  };
  const auto shade = static_cast<uint8_t>(10 * (1 + std::sin(x * 3 + y * 5)));
  const Color skin = {static_cast<uint8_t>(205 + shade), static_cast<uint8_t>(155 + shade),
                      static_cast<uint8_t>(125 + shade)};
  const float almond = std::min(inside(0, 0.9f, 1.3f), inside(0, -0.9f, 1.3f));
  Color eye = Mix({225, 220, 215}, {90, 70, 50}, inside(0, 0, 0.34f));
  eye = Mix(eye, pupil, inside(0, 0, 0.2f));
  eye = Mix(eye, {250, 250, 250}, inside(0.06f, -0.07f, 0.045f));
  return Mix(skin, eye, almond);
}

}  // namespace brisel_editing_auto_enhance_halide::redeye
