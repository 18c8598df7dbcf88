/*
 * Checks that a parameter set placed on the whole picture is mapped into a crop and back, both
 * with a given geometry and with the one stored in the set. Also checks which geometries leave the
 * values as they are.
 */
#include "filtering/transforms/parameter_transforms.h"

#include <gtest/gtest.h>

#include "filtering/filter_type.h"
#include "filtering/parameter_keys.h"

namespace brisel_mobile_tamm::filtering::transforms {
namespace {

using filterchain::CropGeometry;
using filterchain::FilterParameter;

TEST(ParameterTransforms, MapWhatIsPlacedOnThePicture) {
  const CropGeometry half = {0.5f, 0, 0.5f, 1, 10, 0, 0, 200, 100};
  FilterParameter tilt(FilterType::kTiltAndShift);
  tilt.SetParameterFloat(kAngle, 3141593);  // 180 degrees
  tilt.SetParameterFloat(kTransition, 40);
  const auto mapped = MapParameterToCropSpace(half, tilt);
  EXPECT_NEAR(mapped->GetParameterFloat(kAngle), 174533, 2);  // 190 wraps to 10 degrees
  // The crop is half as wide as the picture, so a length measured against it doubles: 40 / 0.5 =
  // 80.
  EXPECT_FLOAT_EQ(mapped->GetParameterFloat(kTransition), 80);
  EXPECT_NEAR(MapParameterToImageSpace(half, *mapped)->GetParameterFloat(kTransition), 40, 1e-4);

  FilterParameter points(FilterType::kControlPoints);
  for (float x : {0.5f, 0.75f}) {
    points.AddSubParameter(std::make_unique<FilterParameter>(FilterType::kControlPoint));
    points.GetSubParameters().back()->SetParameterFloat(kPointX, x);
    points.GetSubParameters().back()->SetParameterFloat(kBrightness, 7);
  }
  WriteGeometry({0.5f, 0, 0.5f, 1, 0, 0, 0, 200, 100}, &points);
  const auto cropped = TransformParameterToCropSpace(points);
  ASSERT_EQ(cropped->GetSubParameters().size(), 2u);
  // The crop starts at 0.5 and is 0.5 wide: (0.5 - 0.5) / 0.5 = 0 and (0.75 - 0.5) / 0.5 = 0.5.
  // Brightness is no place, so it must stay 7.
  EXPECT_FLOAT_EQ(cropped->GetSubParameters()[0]->GetParameterFloat(kPointX), 0);
  EXPECT_FLOAT_EQ(cropped->GetSubParameters()[1]->GetParameterFloat(kPointX), 0.5f);
  EXPECT_FLOAT_EQ(cropped->GetSubParameters()[1]->GetParameterFloat(kBrightness), 7);

  tilt.SetParameterFloat(kCentreX, 30000);
  EXPECT_EQ(MapParameterToCropSpace(CropGeometry(), tilt)->GetFloatMap(), tilt.GetFloatMap());
  // A crop without a picture size must not change the values either.
  EXPECT_EQ(MapParameterToCropSpace({0.5f, 0, 0.5f, 1, 0, 0, 0, 0, 0}, tilt)->GetFloatMap(), tilt.GetFloatMap());
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::transforms
