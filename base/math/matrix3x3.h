#pragma once

#include <array>

namespace brisel_mobile_tamm::base {

// Row by row.
using Matrix3x3 = std::array<float, 9>;

void SetIdentity3x3(Matrix3x3* matrix);
Matrix3x3 RotationMatrix3x3(float degrees);
void SetUpperLeft2x2(Matrix3x3* matrix, const std::array<float, 4>& values);

}  // namespace brisel_mobile_tamm::base
