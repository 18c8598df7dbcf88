#include "filtering/transforms/parameter_transforms.h"

#include "filtering/filter_type.h"
#include "filtering/parameter_keys.h"
#include "filtering/transforms/crop_mapping.h"

namespace brisel_mobile_tamm::filtering::transforms {
namespace {

using filterchain::CropGeometry;
using filterchain::FilterParameter;

// One direction of the mapping.
struct Mapping {
  UnitPoint (*point)(const CropGeometry&, UnitPoint);
  float (*length)(const CropGeometry&, float);
  float turn;  // how the straighten angle adds to an angle on the picture
};

constexpr Mapping kToCrop = {MapPointToCropSpace, MapLengthToCropSpace, 1};
constexpr Mapping kToImage = {MapPointFromCropSpace, MapLengthFromCropSpace, -1};

// Centres are stored as 0 to 65535, lengths in hundredths, angles in millionths of a radian.
void MapCentre(const CropGeometry& geometry, const Mapping& mapping, FilterParameter* parameter) {
  constexpr float kUnit = 1.5259022e-05f;
  const UnitPoint centre = mapping.point(
      geometry, {parameter->GetParameterFloat(kCentreX) * kUnit, parameter->GetParameterFloat(kCentreY) * kUnit});
  parameter->SetParameterFloat(kCentreX, centre.x * 65535);
  parameter->SetParameterFloat(kCentreY, centre.y * 65535);
}

void MapLength(const CropGeometry& geometry, const Mapping& mapping, int32_t key, FilterParameter* parameter) {
  parameter->SetParameterFloat(key, mapping.length(geometry, parameter->GetParameterFloat(key) * 0.01f) * 100);
}

void MapAngle(const CropGeometry& geometry, const Mapping& mapping, FilterParameter* parameter) {
  float degrees = parameter->GetParameterFloat(kAngle) * 5.7295776e-05f + mapping.turn * geometry.angle;
  if (degrees > 180) {
    degrees -= 180;
  } else if (degrees < 0) {
    degrees += 180;
  }
  parameter->SetParameterFloat(kAngle, degrees * 17453.293f);
}

void MapControlPoint(const CropGeometry& geometry, const Mapping& mapping, FilterParameter* point) {
  const UnitPoint position =
      mapping.point(geometry, {point->GetParameterFloat(kPointX), point->GetParameterFloat(kPointY)});
  point->SetParameterFloat(kPointX, position.x);
  point->SetParameterFloat(kPointY, position.y);
  point->SetParameterFloat(kSize, mapping.length(geometry, point->GetParameterFloat(kSize)));
}

std::unique_ptr<FilterParameter> MapParameter(const CropGeometry& geometry, const Mapping& mapping,
                                              const FilterParameter& parameter) {
  std::unique_ptr<FilterParameter> mapped = parameter.Clone();
  if (IsIdentityGeometry(geometry) || geometry.imageWidth <= 0 || geometry.imageHeight <= 0) return mapped;
  switch (parameter.GetFilterType()) {
    case FilterType::kControlPoints:
      for (const auto& point : mapped->GetSubParameters()) MapControlPoint(geometry, mapping, point.get());
      break;
    case FilterType::kCenterFocus:
      MapCentre(geometry, mapping, mapped.get());
      MapLength(geometry, mapping, kSize, mapped.get());
      break;
    case FilterType::kTiltAndShift:
      MapCentre(geometry, mapping, mapped.get());
      MapAngle(geometry, mapping, mapped.get());
      for (int32_t key : {kTransition, kInnerX, kInnerY}) MapLength(geometry, mapping, key, mapped.get());
      break;
  }
  return mapped;
}

}  // namespace

std::unique_ptr<FilterParameter> MapParameterToCropSpace(const CropGeometry& geometry,
                                                         const FilterParameter& parameter) {
  return MapParameter(geometry, kToCrop, parameter);
}

std::unique_ptr<FilterParameter> MapParameterToImageSpace(const CropGeometry& geometry,
                                                          const FilterParameter& parameter) {
  return MapParameter(geometry, kToImage, parameter);
}

std::unique_ptr<FilterParameter> TransformParameterToCropSpace(const FilterParameter& parameter) {
  return MapParameterToCropSpace(filterchain::ReadGeometry(parameter), parameter);
}

}  // namespace brisel_mobile_tamm::filtering::transforms
