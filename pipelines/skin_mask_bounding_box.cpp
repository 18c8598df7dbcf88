/*
 * Passes the width and height of an image on to skin_mask_box, with the face's measures unchanged.
 */
#include "pipelines/skin_mask_bounding_box.h"

#include <HalideRuntime.h>

#include "pipelines/skin_mask_box.h"

int skin_mask_bounding_box(buffer_t* input, float face_x1, float face_x2, float face_y1, float face_y2,
                           float left_eye_x, float left_eye_y, float right_eye_x, float right_eye_y,
                           buffer_t* bounding_box) {
  // Has to come first, since the extents are read through input right below.
  if (!input) return halide_error_buffer_argument_is_null(nullptr, "input");
  return skin_mask_box(input->extent[0], input->extent[1], face_x1, face_x2, face_y1, face_y2, left_eye_x, left_eye_y,
                       right_eye_x, right_eye_y, bounding_box);
}
