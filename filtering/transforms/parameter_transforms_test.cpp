#include "filtering/transforms/parameter_transforms.h"

#include <gtest/gtest.h>

#include "filtering/transforms/crop_mapping.h"

namespace brisel_mobile_tamm::filtering::transforms {
namespace {

using filterchain::CropGeometry;
using filterchain::FilterParameter;

CropGeometry Geometry(float left, float top, float width, float height, float angle, int w, int h) {
  CropGeometry geometry;
  geometry.cropLeft = left, geometry.cropTop = top, geometry.cropWidth = width, geometry.cropHeight = height;
  geometry.angle = angle, geometry.imageWidth = w, geometry.imageHeight = h;
  return geometry;
}

TEST(CropMapping, MapsIntoTheCropAndBack) {
  const CropGeometry crop = Geometry(0.25f, 0.5f, 0.5f, 0.5f, 0, 400, 200);
  const UnitPoint inside = MapPointToCropSpace(crop, {0.5f, 0.75f});
  EXPECT_FLOAT_EQ(inside.x, 0.5f);
  EXPECT_FLOAT_EQ(inside.y, 0.5f);
  EXPECT_FLOAT_EQ(MapLengthToCropSpace(crop, 0.1f), 0.2f);

  // A quarter turn about the centre takes the right middle of a square to its bottom.
  const UnitPoint turned = MapPointToCropSpace(Geometry(0, 0, 1, 1, 90, 100, 100), {1, 0.5f});
  EXPECT_NEAR(turned.x, 0.5f, 1e-6);
  EXPECT_NEAR(turned.y, 1, 1e-6);

  const CropGeometry both = Geometry(0.1f, 0.2f, 0.7f, 0.6f, 12, 400, 300);
  const UnitPoint back = MapPointFromCropSpace(both, MapPointToCropSpace(both, {0.3f, 0.6f}));
  EXPECT_NEAR(back.x, 0.3f, 1e-5);
  EXPECT_NEAR(back.y, 0.6f, 1e-5);
  EXPECT_NEAR(MapLengthFromCropSpace(both, MapLengthToCropSpace(both, 0.3f)), 0.3f, 1e-6);

  // A crop that rounds to no pixel must not divide by zero.
  EXPECT_FLOAT_EQ(MapPointToCropSpace(Geometry(0, 0, 0.001f, 0.001f, 0, 100, 100), {0.5f, 0}).x, 50);
}

TEST(ParameterTransforms, MapWhatIsPlacedOnThePicture) {
  const CropGeometry half = Geometry(0.5f, 0, 0.5f, 1, 10, 200, 100);
  FilterParameter tilt(14);
  tilt.SetParameterFloat(18, 3141593);  // 180 degrees
  tilt.SetParameterFloat(17, 40);
  const auto mapped = MapParameterToCropSpace(half, tilt);
  EXPECT_NEAR(mapped->GetParameterFloat(18), 174533, 2);  // 190 wraps to 10 degrees
  EXPECT_FLOAT_EQ(mapped->GetParameterFloat(17), 80);
  EXPECT_NEAR(MapParameterToImageSpace(half, *mapped)->GetParameterFloat(17), 40, 1e-4);

  FilterParameter points(3);
  for (float x : {0.5f, 0.75f}) {
    points.AddSubParameter(std::make_unique<FilterParameter>(300));
    points.GetSubParameters().back()->SetParameterFloat(501, x);
    points.GetSubParameters().back()->SetParameterFloat(0, 7);
  }
  WriteGeometry(Geometry(0.5f, 0, 0.5f, 1, 0, 200, 100), &points);
  const auto cropped = TransformParameterToCropSpace(points);
  ASSERT_EQ(cropped->GetSubParameters().size(), 2u);
  EXPECT_FLOAT_EQ(cropped->GetSubParameters()[0]->GetParameterFloat(501), 0);
  EXPECT_FLOAT_EQ(cropped->GetSubParameters()[1]->GetParameterFloat(501), 0.5f);
  EXPECT_FLOAT_EQ(cropped->GetSubParameters()[1]->GetParameterFloat(0), 7);

  tilt.SetParameterFloat(24, 30000);
  EXPECT_EQ(MapParameterToCropSpace(CropGeometry(), tilt)->GetFloatMap(), tilt.GetFloatMap());
  EXPECT_EQ(MapParameterToCropSpace(Geometry(0.5f, 0, 0.5f, 1, 0, 0, 0), tilt)->GetFloatMap(), tilt.GetFloatMap());
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::transforms
