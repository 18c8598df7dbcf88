#pragma once

#include "pipelines/buffer.h"

// Writes the share of an RGB image's pixels that have the colour of skin, a float. Returns 0, or a negative code for
// buffers that it can't read or write.
extern "C" int skin_color_percentage(buffer_t* input, buffer_t* result);
