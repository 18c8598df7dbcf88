#pragma once

#include <array>

namespace brisel_mobile_tamm::base {

// Row by row.
using Matrix3x3 = std::array<float, 9>;

inline void SetIdentity3x3(Matrix3x3* matrix) { *matrix = {1, 0, 0, 0, 1, 0, 0, 0, 1}; }

// Row by row as well; the rest stays.
void SetUpperLeft2x2(const std::array<float, 4>& values, Matrix3x3* matrix);

// Of the plane.
Matrix3x3 RotationMatrix3x3(float degrees);

// For shaders, which take matrices column by column. Other counts than 1, 2 and 3 turn nothing.
Matrix3x3 QuarterTurnMatrix(int turns);

}  // namespace brisel_mobile_tamm::base
