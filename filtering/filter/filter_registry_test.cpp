#include "filtering/filter/filter_registry.h"

#include <gtest/gtest.h>

#include "filtering/filter/filters.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

TEST(FilterRegistry, KeepsTheFirstRegistration) {
  FilterRegistry registry;
  auto info = [](float max) {
    FilterInfo info = EmptyFilterInfo();
    info.descriptor = FilterParameterDescriptor(3, {{0, 0, 0, max}});
    info.subDescriptors = {FilterParameterDescriptor(300, {})};
    return info;
  };
  EXPECT_TRUE(registry.RegisterFilterInfo(info(1)));
  EXPECT_FALSE(registry.RegisterFilterInfo(info(2)));
  EXPECT_EQ(registry.GetDescriptor(3)->GetMaxValue(0), 1);
  EXPECT_NE(registry.GetDescriptor(300), nullptr);
  EXPECT_EQ(registry.GetFilterInfo(300), nullptr);
  EXPECT_EQ(registry.CreateOffscreenFilter(999, nullptr), nullptr);
  FilterParameter parameter(3);
  EXPECT_TRUE(registry.ActivatePreset(3, &parameter, 3, 1));
  EXPECT_FALSE(registry.ActivatePreset(999, &parameter, 3, 1));
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
