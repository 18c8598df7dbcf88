#include "base/math/matrix3x3.h"

#include <gtest/gtest.h>

namespace brisel_mobile_tamm::base {
namespace {

void ExpectNear(const Matrix3x3& expected, const Matrix3x3& actual) {
  for (int i = 0; i < 9; ++i) EXPECT_NEAR(expected[i], actual[i], 1e-6) << i;
}

TEST(Matrix3x3, TurnsThePlane) {
  ExpectNear(RotationMatrix3x3(90), {0, -1, 0, 1, 0, 0, 0, 0, 1});
  ExpectNear(RotationMatrix3x3(0), {1, 0, 0, 0, 1, 0, 0, 0, 1});
  // Columns first.
  ExpectNear(QuarterTurnMatrix(1), {0, 1, 0, -1, 0, 0, 0, 0, 1});
  ExpectNear(QuarterTurnMatrix(2), {-1, 0, 0, 0, -1, 0, 0, 0, 1});
  ExpectNear(QuarterTurnMatrix(3), {0, -1, 0, 1, 0, 0, 0, 0, 1});
  ExpectNear(QuarterTurnMatrix(4), QuarterTurnMatrix(0));
}

}  // namespace
}  // namespace brisel_mobile_tamm::base
