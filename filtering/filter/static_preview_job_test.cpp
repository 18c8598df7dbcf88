#include <gtest/gtest.h>

#include <cmath>

#include "filtering/filter/filter_testing.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using PreviewBlurTest = FilterTest;

TEST_F(PreviewBlurTest, BlursOnceForEachPlace) {
  for (const int32_t type : {FilterType::kCenterFocus, FilterType::kTiltAndShift}) {
    const auto filter = Create(type);
    const auto parameter = DefaultsOf(type);
    int blurs = application_.rerenders();
    for (const float x : {1000.0f, 2000.0f, std::nanf("")}) {
      parameter->SetParameterFloat(kCentreX, x);
      Draw(filter.get(), *parameter, photo_, kWidth, kHeight);
      Draw(filter.get(), *parameter, photo_, kWidth, kHeight);
      EXPECT_EQ(application_.rerenders(), ++blurs) << type << " " << x;
    }
  }
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
