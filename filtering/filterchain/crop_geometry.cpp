#include "filtering/filterchain/crop_geometry.h"

#include <cmath>

namespace brisel_mobile_tamm::filtering::filterchain {

bool IsIdentityGeometry(const CropGeometry& geometry) {
  return std::abs(geometry.angle) < 1e-5f && geometry.cropLeft == 0 && geometry.cropTop == 0 &&
         geometry.cropWidth == 1 && geometry.cropHeight == 1;
}

CropGeometry ReadGeometry(const FilterParameter& parameter) {
  CropGeometry geometry;
  geometry.cropLeft = parameter.GetParameterFloat(610);
  geometry.cropTop = parameter.GetParameterFloat(611);
  geometry.cropWidth = parameter.GetParameterFloat(612);
  geometry.cropHeight = parameter.GetParameterFloat(613);
  geometry.angle = parameter.GetParameterFloat(614);
  geometry.aspectRatio = parameter.GetParameterInt(615);
  geometry.postRotation = parameter.GetParameterInt(616);
  geometry.imageWidth = parameter.GetParameterInt(617);
  geometry.imageHeight = parameter.GetParameterInt(618);
  return geometry;
}

void WriteGeometry(const CropGeometry& geometry, FilterParameter* parameter) {
  parameter->SetParameterFloat(610, geometry.cropLeft);
  parameter->SetParameterFloat(611, geometry.cropTop);
  parameter->SetParameterFloat(612, geometry.cropWidth);
  parameter->SetParameterFloat(613, geometry.cropHeight);
  parameter->SetParameterFloat(614, geometry.angle);
  parameter->SetParameterInt(615, geometry.aspectRatio);
  parameter->SetParameterInt(616, geometry.postRotation);
  parameter->SetParameterInt(617, geometry.imageWidth);
  parameter->SetParameterInt(618, geometry.imageHeight);
}

}  // namespace brisel_mobile_tamm::filtering::filterchain
