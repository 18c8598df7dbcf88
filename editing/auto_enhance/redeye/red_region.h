#pragma once

#include <optional>

#include "editing/auto_enhance/redeye/region.h"

namespace brisel_editing_auto_enhance_halide::redeye {

// Where an eye tile is red.
struct RedRegion {
  Region pupil;  // the red area itself, its gaps closed
  Region eye;    // the same, grown to a size that tells its colours
};

// The red pupil of an eye tile, if it has one: a compact red area well inside the tile that is not part of something
// larger of the same colour, such as red skin or cloth.
std::optional<RedRegion> FindRedRegion(const ColorImage& tile);

}  // namespace brisel_editing_auto_enhance_halide::redeye
