#pragma once

#include <memory>

#include "filtering/filterchain/crop_geometry.h"

namespace brisel_mobile_tamm::filtering::transforms {

// What a user places on the cropped and straightened view (centres, widths, angles, control points), expressed in that
// crop or in the whole picture. Parameter sets of other filters are only copied.
std::unique_ptr<filterchain::FilterParameter> MapParameterToCropSpace(const filterchain::CropGeometry& geometry,
                                                                      const filterchain::FilterParameter& parameter);
std::unique_ptr<filterchain::FilterParameter> MapParameterToImageSpace(const filterchain::CropGeometry& geometry,
                                                                       const filterchain::FilterParameter& parameter);

// With the geometry that the parameter set carries.
std::unique_ptr<filterchain::FilterParameter> TransformParameterToCropSpace(
    const filterchain::FilterParameter& parameter);

}  // namespace brisel_mobile_tamm::filtering::transforms
