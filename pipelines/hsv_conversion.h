#pragma once

#include "pipelines/buffer.h"

// Splits an RGB image into hue (int16, 32768 is 180 degrees, red 0, green above it), saturation and value (uint16,
// 65535 is 1). Dark colours count as less saturated than they are by the numbers. Returns 0, or a negative code for
// buffers that it can't read or write.
extern "C" int hsv_conversion(buffer_t* input, buffer_t* hsv_result_0, buffer_t* hsv_result_1, buffer_t* hsv_result_2);
