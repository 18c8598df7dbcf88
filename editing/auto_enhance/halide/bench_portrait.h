#pragma once

#include <map>

#include "editing/auto_enhance/halide/drawn_portrait_testing.h"

namespace brisel_editing_auto_enhance_halide {

// A portrait of 12 megapixels for benchmarks, with red eyes. Drawn once: that takes longer than what is measured.
inline DrawnPortrait& Portrait(int face_width) {
  static std::map<int, DrawnPortrait> portraits;
  return portraits.try_emplace(face_width, 4000, 3000, 2000, 1500, face_width / 2, redeye::kRedPupil).first->second;
}

}  // namespace brisel_editing_auto_enhance_halide
