#pragma once

#include "base/image/imagedata_wrapper.h"

namespace brisel_mobile_tamm::base::image {

// A packed copy of RGBA pixels as the given type: the pixels themselves, their luma or their red.
std::unique_ptr<ImageDataWrapper> ConvertPixels(const uint8_t* rgba, int width, int height, int stride, int32_t type);

}  // namespace brisel_mobile_tamm::base::image
