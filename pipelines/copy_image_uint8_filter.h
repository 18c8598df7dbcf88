#pragma once

#include "pipelines/buffer.h"

// Copies an image from any layout into any other, as copy_any_layout does. Photos take a quicker road between the
// host's bitmaps, pixel by pixel with alpha, and planes of red, green and blue.
extern "C" int copy_image_uint8_filter(buffer_t* copy_input, buffer_t* copy_output);
