#pragma once

#include <cstdint>
#include <limits>

namespace brisel_mobile_tamm::base {

// The one way from a floating-point number to an integer: toward zero, too large and too small give the limits, what is
// no number gives 0. The plain cast answers differently on each processor.
template <class Integer = int32_t>
constexpr Integer TruncToInt(double value) {
  static_assert(sizeof(Integer) <= 4, "wider limits are not exact in a double");
  constexpr double least = std::numeric_limits<Integer>::min();
  constexpr double most = std::numeric_limits<Integer>::max();
  if (value != value) return 0;
  if (value <= least) return std::numeric_limits<Integer>::min();
  if (value >= most) return std::numeric_limits<Integer>::max();
  return static_cast<Integer>(value);
}

}  // namespace brisel_mobile_tamm::base
