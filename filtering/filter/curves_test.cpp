#include "filtering/filter/curves.h"

#include <gtest/gtest.h>

namespace brisel_mobile_tamm::filtering::filter {
namespace {

TEST(Curves, HaveValuesBetweenTheirBytes) {
  constexpr uint8_t kTable[] = {10, 0, 0, 0, 20, 0, 0, 0, 60, 0, 0, 0};
  const std::pair<float, float> cases[] = {{-3, 10}, {0, 10}, {0.5f, 15}, {1, 20}, {1.25f, 30}, {2, 60}, {9, 60}};
  for (const auto& [x, value] : cases) EXPECT_EQ(SampleByteTableLinear(kTable, x, 3), value) << x;
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
