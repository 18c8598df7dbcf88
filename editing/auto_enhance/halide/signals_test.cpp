#include "editing/auto_enhance/halide/signals.h"

#include <gtest/gtest.h>

#include <limits>

namespace brisel_editing_auto_enhance_halide {
namespace {

using brisel_editing_auto_enhance::AutoEnhanceSignals;
using brisel_editing_core::CompactFaceParams;
using brisel_editing_filters::AutoEnhanceData;
using brisel_editing_filters::EditList;
using brisel_editing_filters::EditListFaceData;
using brisel_vision_service_face::FaceParams;

CompactFaceParams* AddFace(float confidence, int image_width, int image_height, EditListFaceData* data) {
  CompactFaceParams* face = data->add_compact_face_params();
  face->set_landmark_confidence(confidence);
  face->set_image_width(image_width);
  face->set_image_height(image_height);
  auto* corner = face->mutable_bounding_box()->mutable_bottom_right();
  corner->set_x(101);
  corner->set_y(-99);
  return face;
}

AutoEnhanceSignals SignalsOf(const EditList& list, int width, int height) {
  AutoEnhanceSignals signals;
  FillInSignals(list, width, height, &signals);
  return signals;
}

TEST(FillInSignals, LeavesOutDoubtfulFaces) {
  EditList list;
  EditListFaceData* faces = list.mutable_edit_list_data()->mutable_face_data();
  AddFace(0.2f, 0, 0, faces);
  AddFace(0.2001f, 0, 0, faces);
  const AutoEnhanceSignals signals = SignalsOf(list, 10, 10);
  ASSERT_EQ(signals.faces_size(), 1);
  EXPECT_EQ(signals.faces(0).landmark_confidence(), 0.2001f);
}

TEST(FillInSignals, LeavesOutLandmarksOfUnknownTypes) {
  EditList list;
  CompactFaceParams* face = AddFace(1, 0, 0, list.mutable_edit_list_data()->mutable_face_data());
  ASSERT_TRUE(face->add_landmarks()->ParseFromString("\x10\x2b"));  // type 43
  face->add_landmarks()->set_type(CompactFaceParams::NOSE_TIP);
  face->add_landmarks();
  const AutoEnhanceSignals signals = SignalsOf(list, 10, 10);
  ASSERT_EQ(signals.faces(0).landmarks_size(), 2);
  EXPECT_EQ(signals.faces(0).landmarks(0).type(), CompactFaceParams::NOSE_TIP);
}

TEST(FillInSignals, ScalesFacesToTheImage) {
  struct {
    int recorded_width, recorded_height, width, height, x, y;
  } const cases[] = {
      {1000, 800, 500, 400, 50, -49},  // toward zero
      {1000, 800, 1000, 800, 101, -99},
      {1000, 800, 0, 0, 101, -99},
      {0, 800, 500, 400, 101, -99},
      {-1000, 800, 500, 400, 101, -99},
      {1, 1, 100'000'000, 100'000'000, std::numeric_limits<int>::max(), std::numeric_limits<int>::min()},
  };
  for (const auto& c : cases) {
    EditList list;
    CompactFaceParams* face =
        AddFace(1, c.recorded_width, c.recorded_height, list.mutable_edit_list_data()->mutable_face_data());
    *face->add_landmarks()->mutable_position() = face->bounding_box().bottom_right();
    const CompactFaceParams scaled = SignalsOf(list, c.width, c.height).faces(0);
    for (const auto& point : {scaled.bounding_box().bottom_right(), scaled.landmarks(0).position()}) {
      EXPECT_EQ(point.x(), c.x);
      EXPECT_EQ(point.y(), c.y);
    }
  }
}

TEST(FillInSignals, TakesFacesOfTheVisionServiceWhenThereAreNoOthers) {
  EditList list;
  EditListFaceData* data = list.mutable_edit_list_data()->mutable_face_data();
  data->set_image_width(100);
  data->set_image_height(200);
  FaceParams* face = data->add_face_params();
  face->set_landmark_confidence(0.5f);
  face->set_roll_angle(30);
  face->mutable_bounding_box()->set_x_min(1);
  face->mutable_bounding_box()->set_y_max(4);
  for (auto type : {FaceParams::LandmarkPosition::NOSE_BOTTOM, FaceParams::LandmarkPosition::NOSE_TIP}) {
    face->add_landmark()->set_type(type);
  }
  for (auto type : {FaceParams::ExtendedLandmark::LEFT_PUPIL, FaceParams::ExtendedLandmark::CHIN_BOTTOM}) {
    face->add_extended_landmark()->set_type(type);
  }

  const AutoEnhanceSignals signals = SignalsOf(list, 100, 200);
  ASSERT_EQ(signals.faces_size(), 1);
  const CompactFaceParams& compact = signals.faces(0);
  EXPECT_EQ(compact.image_width(), 100);
  EXPECT_EQ(compact.image_height(), 200);
  EXPECT_EQ(compact.pose_angle_2(), 30);
  EXPECT_FALSE(compact.has_age());
  EXPECT_EQ(compact.bounding_box().top_left().x(), 1);
  EXPECT_EQ(compact.bounding_box().bottom_right().y(), 4);
  // Landmarks that the compact record can't hold are left out.
  ASSERT_EQ(compact.landmarks_size(), 1);
  EXPECT_EQ(compact.landmarks(0).type(), 9);
  ASSERT_EQ(compact.extended_landmarks_size(), 1);
  EXPECT_EQ(compact.extended_landmarks(0).type(), 314);

  AddFace(1, 0, 0, data);
  EXPECT_EQ(SignalsOf(list, 100, 200).faces(0).landmark_confidence(), 1);
}

TEST(EstimatedSignals, ReplaceWhatWasStored) {
  EditList list;
  AutoEnhanceData* data = list.mutable_edit_list_data()->mutable_auto_enhance_data();
  data->mutable_teeth_whitening_model_data()->add_models_valid(true);
  data->mutable_exposure_quality_score();
  AutoEnhanceSignals signals = SignalsOf(list, 10, 10);
  EXPECT_EQ(signals.auto_enhance_level(), 1);

  signals.clear_exposure_quality_score();
  signals.mutable_image_metadata()->set_iso_speed(100);
  signals.set_value_14(0.5f);
  CopyEstimatedSignalsToAutoEnhanceData(signals, data);
  EXPECT_EQ(data->teeth_whitening_model_data().models_valid_size(), 1);
  EXPECT_TRUE(data->has_exposure_quality_score());
  EXPECT_EQ(data->image_metadata().iso_speed(), 100);
  EXPECT_EQ(data->float_10(), 0.5f);
  EXPECT_FALSE(data->has_bool_11());
  EXPECT_TRUE(list.IsInitialized());
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
