#pragma once

#include "pipelines/buffer.h"

// Scales an 8-bit image in any layout to another size. Returns 0 on success.
extern "C" int resize_image_bilinear(buffer_t* input, int32_t src_width, int32_t src_height, int32_t src_channels,
                                     int32_t dst_width, int32_t dst_height, int32_t dst_channels, buffer_t* output);
