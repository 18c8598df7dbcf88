#pragma once

#include "filtering/filterchain/crop_geometry.h"

namespace brisel_mobile_tamm::filtering::transforms {

// In units of the image's width and height.
struct UnitPoint {
  float x, y;
};

// Between a picture and its crop. Lengths are in units of the longer side.
UnitPoint MapPointToCropSpace(const filterchain::CropGeometry& geometry, UnitPoint point);
UnitPoint MapPointFromCropSpace(const filterchain::CropGeometry& geometry, UnitPoint point);
float MapLengthToCropSpace(const filterchain::CropGeometry& geometry, float length);
float MapLengthFromCropSpace(const filterchain::CropGeometry& geometry, float length);

}  // namespace brisel_mobile_tamm::filtering::transforms
