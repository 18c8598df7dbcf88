#include "filtering/transforms/crop_mapping.h"

#include <algorithm>
#include <cmath>

#include "base/math/matrix3x3.h"

namespace brisel_mobile_tamm::filtering::transforms {
namespace {

using filterchain::CropGeometry;

bool HasSize(const CropGeometry& geometry) { return geometry.imageWidth > 0 && geometry.imageHeight > 0; }

UnitPoint RotatePointAboutCentre(const CropGeometry& geometry, UnitPoint point, float degrees) {
  if (std::abs(degrees) < 1e-5f) return point;
  const float half_width = geometry.imageWidth / 2.0f, half_height = geometry.imageHeight / 2.0f;
  const float x = (2 * point.x - 1) * half_width, y = (2 * point.y - 1) * half_height;
  const base::Matrix3x3 turn = base::RotationMatrix3x3(degrees);
  return {0.5f + 0.5f * (turn[0] * x + turn[1] * y) / half_width,
          0.5f + 0.5f * (turn[3] * x + turn[4] * y) / half_height};
}

struct CropInPixels {
  explicit CropInPixels(const CropGeometry& geometry)
      : left(geometry.imageWidth * geometry.cropLeft),
        top(geometry.imageHeight * geometry.cropTop),
        width(std::max(std::round(geometry.imageWidth * geometry.cropWidth), 1.0f)),
        height(std::max(std::round(geometry.imageHeight * geometry.cropHeight), 1.0f)) {}

  const float left, top, width, height;
};

}  // namespace

UnitPoint MapPointToCropSpace(const CropGeometry& geometry, UnitPoint point) {
  if (IsIdentityGeometry(geometry) || !HasSize(geometry)) return point;
  point = RotatePointAboutCentre(geometry, point, geometry.angle);
  const CropInPixels crop(geometry);
  return {(geometry.imageWidth * point.x - crop.left) / crop.width,
          (geometry.imageHeight * point.y - crop.top) / crop.height};
}

UnitPoint MapPointFromCropSpace(const CropGeometry& geometry, UnitPoint point) {
  if (IsIdentityGeometry(geometry) || !HasSize(geometry)) return point;
  const CropInPixels crop(geometry);
  point = {(crop.left + crop.width * point.x) / geometry.imageWidth,
           (crop.top + crop.height * point.y) / geometry.imageHeight};
  return RotatePointAboutCentre(geometry, point, -geometry.angle);
}

float MapLengthToCropSpace(const CropGeometry& geometry, float length) {
  if (!HasSize(geometry)) return length;
  return length * std::max(geometry.imageWidth, geometry.imageHeight) /
         std::max({geometry.imageWidth * geometry.cropWidth, geometry.imageHeight * geometry.cropHeight, 1.0f});
}

float MapLengthFromCropSpace(const CropGeometry& geometry, float length) {
  if (!HasSize(geometry)) return length;
  return length * std::max(geometry.imageWidth * geometry.cropWidth, geometry.imageHeight * geometry.cropHeight) /
         std::max(geometry.imageWidth, geometry.imageHeight);
}

}  // namespace brisel_mobile_tamm::filtering::transforms
