#include "filtering/filterchain/filter_chain.h"

#include <gtest/gtest.h>

namespace brisel_mobile_tamm::filtering::filterchain {
namespace {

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
