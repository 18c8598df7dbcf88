#include "base/math/matrix3x3.h"

#include <cmath>

namespace brisel_mobile_tamm::base {

void SetIdentity3x3(Matrix3x3* matrix) { *matrix = {1, 0, 0, 0, 1, 0, 0, 0, 1}; }

Matrix3x3 RotationMatrix3x3(float degrees) {
  const float angle = degrees * 0.017453292f;
  const float c = std::cos(angle), s = std::sin(angle);
  return {c, -s, 0, s, c, 0, 0, 0, 1};
}

}  // namespace brisel_mobile_tamm::base
