#include "base/port/system.h"

#include <gtest/gtest.h>

namespace brisel_mobile_tamm::base {

// Overrides the cached count, then clears it with 0, which must bring back the device's own.
TEST(System, TestsSetTheCpuCount) {
  const int cores = GetCpuCount();
  EXPECT_GE(cores, 1);
  SetCpuCountForTesting(1);
  EXPECT_EQ(GetCpuCount(), 1);
  SetCpuCountForTesting(0);
  EXPECT_EQ(GetCpuCount(), cores);
}

}  // namespace brisel_mobile_tamm::base
