/*
 * Runs structure_mask with a working size of at most 400 on the longer side, raised to at least 2
 * on either.
 */
#include "editing/auto_enhance/halide/fixed_size_structure_mask.h"

#include <algorithm>
#include <vector>

#include "pipelines/structure_mask.h"

namespace brisel_editing_auto_enhance_halide {

bool FixedSizeStructureMask(const buffer_t* image, buffer_t* output) {
  constexpr int kLongSide = 400, kLeast = 2;
  const int64_t width = image->extent[0], height = image->extent[1];
  if (width == 0 || height == 0) return false;
  int64_t mask_width = std::min<int64_t>(width, kLongSide), mask_height = std::min<int64_t>(height, kLongSide);
  // The shorter side follows the proportions, rounded down: 4000 x 3000 gives 400 x 300. For 1200
  // x 2 it comes to 0, hence the lower limit below.
  if (width <= height) {
    mask_width = mask_height * width / height;
  } else {
    mask_height = mask_width * height / width;
  }

  // Faces count like everything else. One row does for all.
  std::vector<uint8_t> no_faces(width);
  buffer_t face_mask = TableBuffer(no_faces.data(), image->extent[0]);
  face_mask.extent[1] = image->extent[1];
  // The pipeline takes pointers to mutable buffers, so it gets a copy of the descriptor; the
  // pixels are shared.
  buffer_t input = *image;
  return structure_mask(&face_mask, &input, std::max<int>(mask_height, kLeast), std::max<int>(mask_width, kLeast),
                        output) == 0;
}

}  // namespace brisel_editing_auto_enhance_halide
