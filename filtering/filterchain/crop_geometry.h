#pragma once

#include <cstdint>

#include "filtering/filterchain/filter_parameter.h"

namespace brisel_mobile_tamm::filtering::filterchain {

// How a picture is cropped and straightened.
struct CropGeometry {
  float cropLeft = 0, cropTop = 0, cropWidth = 1, cropHeight = 1;  // in units of the straightened image
  float angle = 0;                                                 // degrees
  int32_t aspectRatio = 0;
  int32_t postRotation = 0;  // quarter turns
  int32_t imageWidth = 0, imageHeight = 0;
};

// Whether it leaves the picture as it is.
bool IsIdentityGeometry(const CropGeometry& geometry);

// Parameter sets carry the geometry of their chain in the keys 610 to 618.
CropGeometry ReadGeometry(const FilterParameter& parameter);
void WriteGeometry(const CropGeometry& geometry, FilterParameter* parameter);

}  // namespace brisel_mobile_tamm::filtering::filterchain
