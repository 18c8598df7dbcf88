#include "filtering/filterchain/filter_parameter.h"

#include <gtest/gtest.h>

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

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filterchain
