#include "editing/face_detection/face_box.h"

#include <gtest/gtest.h>

#include <limits>

namespace brisel_editing_face_detection {
namespace {

using Box = brisel_editing_core::CompactFaceParams::BoundingBox;

// Main landmarks of the mean head, seen from the front: 50 pixels a unit, the middle at (200, 300).
const LandmarkPoints kFrontal = {{0, {150, 251.48f}},       {1, {250, 251.48f}},      {2, {117.215f, 228.375f}},
                                 {9, {200, 309.005f}},      {10, {200, 348.65f}},     {11, {200, 376.66f}},
                                 {12, {161.25f, 360.715f}}, {13, {238.75f, 360.715f}}};

LandmarkPoints Some(std::initializer_list<int> ids) {
  LandmarkPoints points;
  for (const int id : ids) points[id] = kFrontal.at(id);
  return points;
}

TEST(FaceBox, HoldsTheWholeHead) {
  Box box;
  for (const LandmarkPoints& landmarks : {kFrontal, Some({0, 1, 9, 12, 11})}) {
    ASSERT_TRUE(FillFaceParams(landmarks, &box));
    // 2.2 * 100 above the middle, 1.66 * 100 to the other sides
    EXPECT_EQ(box.top_left().x(), 34);
    EXPECT_EQ(box.top_left().y(), 80);
    EXPECT_EQ(box.bottom_right().x(), 366);
    EXPECT_EQ(box.bottom_right().y(), 466);
  }
}

TEST(FaceBox, NeedsLandmarksThatTellHowTheHeadStands) {
  LandmarkPoints damaged = kFrontal;
  damaged[9].x() = std::numeric_limits<float>::quiet_NaN();
  const LandmarkPoints eyes_and_mouth = Some({0, 1, 12, 13});  // all but in one plane
  for (const LandmarkPoints& landmarks : {Some({0, 1}), Some({0, 1, 9}), eyes_and_mouth, damaged}) {
    Box box;
    EXPECT_FALSE(FillFaceParams(landmarks, &box));
    EXPECT_FALSE(box.has_top_left());
  }
}

TEST(FaceBox, RoundsHalvesAwayFromZero) {
  brisel_editing_core::CompactFaceParams::Point point;
  SetPoint(10.5f, -10.5f, &point);
  EXPECT_EQ(point.x(), 11);
  EXPECT_EQ(point.y(), -11);
}

}  // namespace
}  // namespace brisel_editing_face_detection
