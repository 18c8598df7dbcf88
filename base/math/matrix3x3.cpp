#include "base/math/matrix3x3.h"

#include <cmath>

namespace brisel_mobile_tamm::base {

void SetUpperLeft2x2(const std::array<float, 4>& values, Matrix3x3* matrix) {
  for (int i = 0; i < 4; ++i) (*matrix)[i / 2 * 3 + i % 2] = values[i];
}

Matrix3x3 RotationMatrix3x3(float degrees) {
  const float angle = degrees * 0.017453292f;
  const float c = std::cos(angle), s = std::sin(angle);
  Matrix3x3 matrix;
  SetIdentity3x3(&matrix);
  SetUpperLeft2x2({c, -s, s, c}, &matrix);
  return matrix;
}

Matrix3x3 QuarterTurnMatrix(int turns) { return RotationMatrix3x3(turns >= 1 && turns <= 3 ? -90 * turns : 0); }

}  // namespace brisel_mobile_tamm::base
