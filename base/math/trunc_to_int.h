#pragma once

#include <cstdint>
#include <limits>
#include <type_traits>

namespace brisel_mobile_tamm::base {

// The one way from a floating-point number to an integer: toward zero, too large and too small give the limits, what is
// no number gives 0. The plain cast answers differently on each processor.
template <class Integer = int32_t, class Real = double>
constexpr Integer TruncToInt(Real real) {
  static_assert(sizeof(Integer) <= 4, "wider limits are not exact in a double");
  // The limits must be exact. Choices instead of branches let loops become vectors.
  using Exact = std::conditional_t<std::is_same_v<Real, float> && sizeof(Integer) <= 2, float, double>;
  constexpr Exact least = std::numeric_limits<Integer>::min();
  constexpr Exact most = std::numeric_limits<Integer>::max();
  Exact value = real;
  if constexpr (least != 0) value = value == value ? value : 0;
  value = value > least ? value : least;  // also what is no number
  value = value < most ? value : most;
  return static_cast<Integer>(value);
}

}  // namespace brisel_mobile_tamm::base
