#include "filtering/filterchain/filter_parameter.h"

#include <gtest/gtest.h>

#include <cmath>

#include "filtering/filterchain/filter_chain.h"
#include "filtering/filterchain/filter_parameter_descriptor.h"

namespace brisel_mobile_tamm::filtering::filterchain {
namespace {

TEST(FilterParameter, AnswersNothingForAbsentKeys) {
  FilterParameter parameter(7);
  EXPECT_EQ(parameter.GetActiveKey(), 1000);
  EXPECT_EQ(parameter.GetParameterFloat(5), 0);
  EXPECT_EQ(parameter.GetParameterString(5), "");
  EXPECT_FALSE(parameter.HasKey(5));
  EXPECT_DEATH(parameter.GetParameterBuffer(5), "filter parameter type 5 doesn't exist in filter 7\\.");
  EXPECT_DEATH(parameter.ReleaseSubParameter(&parameter), "Check failed: it != sub_filter_parameters_.end\\(\\) ");
}

TEST(FilterParameter, KeepsBuffers) {
  FilterParameter parameter(7);
  parameter.SetParameterBuffer(1, nullptr, 0);
  EXPECT_TRUE(parameter.HasBufferKey(1) && parameter.GetParameterBuffer(1).empty());
  parameter.AppendToParameterBuffer(2, "ab", 2);
  parameter.AppendToParameterBuffer(2, "c", 1);
  EXPECT_EQ(parameter.GetParameterBuffer(2), (FilterParameter::Buffer{'a', 'b', 'c'}));
}

TEST(FilterParameter, CopiesDeeplyAndFromItself) {
  FilterParameter parameter(3);
  parameter.SetActiveKey(7);
  parameter.SetParameterFloat(1, 2.9f);
  parameter.AddSubParameter(std::make_unique<FilterParameter>(300));
  FilterParameter* point = parameter.GetSubParameters()[0].get();
  point->SetParameterString(4, "x");
  parameter.CopyFrom(parameter);

  const auto clone = parameter.Clone();
  EXPECT_EQ(clone->GetFilterType(), 3);
  EXPECT_EQ(clone->GetActiveKey(), 1000);
  EXPECT_EQ(clone->GetParameterInt(1), 2);
  ASSERT_EQ(clone->GetSubParameters().size(), 1u);
  EXPECT_EQ(clone->GetSubParameters()[0]->GetParameterString(4), "x");

  // A set nested in this one is deleted by the copy, but read before.
  clone->CopyFrom(*clone->GetSubParameters()[0]);
  EXPECT_EQ(clone->GetParameterString(4), "x");
  EXPECT_EQ(clone->GetFilterType(), 3);
  EXPECT_TRUE(clone->GetSubParameters().empty());
}

TEST(FilterParameterDescriptor, GivesRangesAndDefaults) {
  const FilterParameterDescriptor descriptor(7, {{3, -1, 2, 5}, {1, 0, 10, 20}}, {201}, {850});
  EXPECT_EQ(descriptor.GetMinValue(3), -1);
  EXPECT_EQ(descriptor.GetMaxValue(614), 45);
  EXPECT_EQ(descriptor.GetDefaultValue(612), 1);
  EXPECT_EQ(descriptor.GetDefaultValue(99), 50);
  const auto parameter = descriptor.CreateDefaultParameter();
  EXPECT_EQ(parameter->GetActiveKey(), 3);
  EXPECT_EQ(parameter->GetFloatMap(), (std::map<int32_t, float>{{1, 10}, {3, 2}}));
  EXPECT_TRUE(parameter->HasBufferKey(201) && parameter->HasStringKey(850));
}

TEST(FilterParameterDescriptor, BringsNumbersIntoTheirRanges) {
  const FilterParameterDescriptor descriptor(7, {{3, -1, 2, 5}});
  const struct {
    int32_t key;
    float value, clamped;
  } cases[] = {{3, 5, 5}, {3, 5.1f, 5}, {3, -7, -1}, {614, 50, 45}, {99, 101, 100}};  // the last one is unknown
  for (const auto& c : cases) {
    FilterParameter parameter(7);
    parameter.SetParameterFloat(c.key, c.value);
    EXPECT_EQ(descriptor.ClampParameter(&parameter), c.value != c.clamped) << c.key;
    EXPECT_EQ(parameter.GetParameterFloat(c.key), c.clamped);
  }
  FilterParameter parameter(7);
  parameter.SetParameterFloat(3, NAN);
  EXPECT_FALSE(descriptor.ClampParameter(&parameter));
}

TEST(FilterChain, WritesItsGeometryIntoEverySet) {
  FilterChain chain;
  chain.AddFilterParameter(std::make_unique<FilterParameter>(7));
  CropGeometry geometry;
  geometry.angle = 3;
  geometry.imageWidth = 4000;
  chain.SetGeometry(geometry);
  chain.AddFilterParameter(std::make_unique<FilterParameter>(9));
  const auto clone = chain.Clone();
  for (size_t i = 0; i < 2; ++i) {
    EXPECT_EQ(ReadGeometry(clone->parameter(i)).angle, 3);
    EXPECT_EQ(ReadGeometry(clone->parameter(i)).imageWidth, 4000);
    EXPECT_EQ(ReadGeometry(clone->parameter(i)).cropWidth, 1);
  }
  EXPECT_FALSE(IsIdentityGeometry(clone->GetGeometry()));
  EXPECT_TRUE(IsIdentityGeometry(FilterChain().GetGeometry()));

  chain.Clear();
  EXPECT_TRUE(chain.empty());
  EXPECT_TRUE(IsIdentityGeometry(chain.GetGeometry()));
  EXPECT_EQ(chain.GetGeometry().imageWidth, 4000);
  chain.CopyFrom(*clone);
  EXPECT_EQ(ReadGeometry(chain.parameter(1)).angle, 3);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filterchain
