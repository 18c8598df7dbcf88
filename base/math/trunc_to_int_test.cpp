#include "base/math/trunc_to_int.h"

#include <gtest/gtest.h>

#include <cmath>

namespace brisel_mobile_tamm::base {

TEST(TruncToInt, SaturatesAndTakesNoNumberForZero) {
  EXPECT_EQ(TruncToInt(-2.9), -2);
  EXPECT_EQ(TruncToInt(2147483648.0f), 2147483647);
  EXPECT_EQ(TruncToInt(-INFINITY), std::numeric_limits<int>::min());
  EXPECT_EQ(TruncToInt(NAN), 0);
  EXPECT_EQ(TruncToInt<uint8_t>(256.5), 255);
  EXPECT_EQ(TruncToInt<int16_t>(-40000), -32768);
}

}  // namespace brisel_mobile_tamm::base
