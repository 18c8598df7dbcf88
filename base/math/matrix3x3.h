#pragma once

#include <array>

namespace brisel_mobile_tamm::base {

// Row by row.
using Matrix3x3 = std::array<float, 9>;

}  // namespace brisel_mobile_tamm::base
