#pragma once

#include "pipelines/runtime/buffer.h"

// skin_mask_box for the image given, of which only the size matters: it needs no pixels.
extern "C" int skin_mask_bounding_box(buffer_t* input, float face_x1, float face_x2, float face_y1, float face_y2,
                                      float left_eye_x, float left_eye_y, float right_eye_x, float right_eye_y,
                                      buffer_t* bounding_box);
