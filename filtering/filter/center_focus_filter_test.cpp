#include <gtest/gtest.h>

#include "filtering/filter/filter_testing.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using CenterFocusFilter = FilterTest;

enum Key { kInnerBrightness = 22, kOuterBrightness = 23 };

TEST_F(CenterFocusFilter, LightensOrDarkensMiddleAndCorners) {
  const struct {
    int outer, inner;
    Rgb middle, half_way, corner;
  } checks[] = {
      {-50, 0, {200, 120, 60}, {175, 96, 43}, {152, 76, 30}},
      {-100, 0, {200, 120, 60}, {125, 54, 18}, {75, 23, 5}},
      {50, 0, {200, 120, 60}, {223, 162, 96}, {239, 199, 141}},
      {0, 100, {241, 191, 110}, {207, 128, 64}, {200, 120, 60}},
      {0, 0, {200, 120, 60}, {200, 120, 60}, {200, 120, 60}},
  };
  for (const auto& c : checks) {
    const auto parameter = DefaultsOf(FilterType::kCenterFocus);
    parameter->SetParameterInt(kOuterBrightness, c.outer);
    parameter->SetParameterInt(kInnerBrightness, c.inner);
    const Pixels pixels = DrawPhoto(*parameter);
    const std::string what = "outer " + std::to_string(c.outer) + ", inner " + std::to_string(c.inner);
    ExpectNear(c.middle, At(pixels, 150, 100), what);
    ExpectNear(c.half_way, At(pixels, 225, 100), what);
    ExpectNear(c.corner, At(pixels, 0, 0), what);
  }
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
