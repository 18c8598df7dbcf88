#include "filtering/transforms/crop_mapping.h"

#include <gtest/gtest.h>

namespace brisel_mobile_tamm::filtering::transforms {
namespace {

using filterchain::CropGeometry;

TEST(CropMapping, MapsIntoTheCropAndBack) {
  const CropGeometry crop = {0.25f, 0.5f, 0.5f, 0.5f, 0, 0, 0, 400, 200};
  const UnitPoint inside = MapPointToCropSpace(crop, {0.5f, 0.75f});
  EXPECT_FLOAT_EQ(inside.x, 0.5f);
  EXPECT_FLOAT_EQ(inside.y, 0.5f);
  EXPECT_FLOAT_EQ(MapLengthToCropSpace(crop, 0.1f), 0.2f);

  // A quarter turn about the centre takes the right middle of a square to its bottom.
  const UnitPoint turned = MapPointToCropSpace({0, 0, 1, 1, 90, 0, 0, 100, 100}, {1, 0.5f});
  EXPECT_NEAR(turned.x, 0.5f, 1e-6);
  EXPECT_NEAR(turned.y, 1, 1e-6);

  const CropGeometry both = {0.1f, 0.2f, 0.7f, 0.6f, 12, 0, 0, 400, 300};
  const UnitPoint back = MapPointFromCropSpace(both, MapPointToCropSpace(both, {0.3f, 0.6f}));
  EXPECT_NEAR(back.x, 0.3f, 1e-5);
  EXPECT_NEAR(back.y, 0.6f, 1e-5);
  EXPECT_NEAR(MapLengthFromCropSpace(both, MapLengthToCropSpace(both, 0.3f)), 0.3f, 1e-6);

  // A crop that rounds to no pixel must not divide by zero.
  EXPECT_FLOAT_EQ(MapPointToCropSpace({0, 0, 0.001f, 0.001f, 0, 0, 0, 100, 100}, {0.5f, 0}).x, 50);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::transforms
