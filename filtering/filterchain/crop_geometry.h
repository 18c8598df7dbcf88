#pragma once

#include <cstdint>

namespace brisel_mobile_tamm::filtering::filterchain {

// How a picture is cropped and straightened. Every parameter set of a chain carries it in the keys 610 to 618.
struct CropGeometry {
  float cropLeft = 0, cropTop = 0, cropWidth = 1, cropHeight = 1;  // in units of the straightened image
  float angle = 0;                                                 // degrees
  int32_t aspectRatio = 0;
  int32_t postRotation = 0;  // quarter turns
  int32_t imageWidth = 0, imageHeight = 0;
};

}  // namespace brisel_mobile_tamm::filtering::filterchain
