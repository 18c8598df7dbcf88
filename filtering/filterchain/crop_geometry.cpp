#include "filtering/filterchain/crop_geometry.h"

#include <cmath>

#include "filtering/parameter_keys.h"

namespace brisel_mobile_tamm::filtering::filterchain {

bool IsIdentityGeometry(const CropGeometry& geometry) {
  return std::abs(geometry.angle) < 1e-5f && geometry.cropLeft == 0 && geometry.cropTop == 0 &&
         geometry.cropWidth == 1 && geometry.cropHeight == 1;
}

CropGeometry ReadGeometry(const FilterParameter& parameter) {
  CropGeometry geometry;
  geometry.cropLeft = parameter.GetParameterFloat(kCropLeft);
  geometry.cropTop = parameter.GetParameterFloat(kCropTop);
  geometry.cropWidth = parameter.GetParameterFloat(kCropWidth);
  geometry.cropHeight = parameter.GetParameterFloat(kCropHeight);
  geometry.angle = parameter.GetParameterFloat(kStraightenAngle);
  geometry.aspectRatio = parameter.GetParameterInt(kAspectRatio);
  geometry.postRotation = parameter.GetParameterInt(kPostRotation);
  geometry.imageWidth = parameter.GetParameterInt(kImageWidth);
  geometry.imageHeight = parameter.GetParameterInt(kImageHeight);
  return geometry;
}

void WriteGeometry(const CropGeometry& geometry, FilterParameter* parameter) {
  parameter->SetParameterFloat(kCropLeft, geometry.cropLeft);
  parameter->SetParameterFloat(kCropTop, geometry.cropTop);
  parameter->SetParameterFloat(kCropWidth, geometry.cropWidth);
  parameter->SetParameterFloat(kCropHeight, geometry.cropHeight);
  parameter->SetParameterFloat(kStraightenAngle, geometry.angle);
  parameter->SetParameterInt(kAspectRatio, geometry.aspectRatio);
  parameter->SetParameterInt(kPostRotation, geometry.postRotation);
  parameter->SetParameterInt(kImageWidth, geometry.imageWidth);
  parameter->SetParameterInt(kImageHeight, geometry.imageHeight);
}

}  // namespace brisel_mobile_tamm::filtering::filterchain
