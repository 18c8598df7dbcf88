#include <gtest/gtest.h>

#include <string>

#include "brisel/editing/auto_enhance/auto_enhance.pb.h"
#include "brisel/editing/auto_enhance/auto_enhance_signals.pb.h"
#include "brisel/editing/auto_enhance/protos/ae_bcs_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/redeye_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/selective_color_pop_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/vignette_filter_params.pb.h"
#include "brisel/editing/filters/protos/edit_list.pb.h"

namespace {

using brisel_editing_auto_enhance::redeye_filter_params;
using brisel_editing_filters::EditList;
using brisel_editing_filters::FilterParams;

using namespace std::string_literals;

TEST(Messages, KeepWhatTheyDoNotKnow) {
  const std::string known_flag = "\x08\x01"s;
  const std::string known_name = "\x2a\x01x"s;
  const std::string registered_extension = "\xda\xb7\xae\xb9\x01\x00"s;
  const std::string unregistered_extension = "\xc0\x3e\x01"s;
  const std::string unknown_filter_type = "\x20\x07"s;

  FilterParams filter;
  ASSERT_TRUE(filter.ParseFromString(unregistered_extension + registered_extension + unknown_filter_type + known_name +
                                     known_flag));
  EXPECT_TRUE(filter.bool_1());
  EXPECT_TRUE(filter.HasExtension(brisel_editing_auto_enhance::ae_bcs_filter_params));
  EXPECT_FALSE(filter.has_filter_type());
  EXPECT_EQ(filter.SerializeAsString(),
            known_flag + known_name + registered_extension + unregistered_extension + unknown_filter_type);
}

TEST(Messages, AbsentFieldsReadAsTheirDefaults) {
  EXPECT_EQ(brisel_editing_filters::AutoEnhanceData().auto_enhance_level(), 1);
  EXPECT_EQ(brisel_editing_auto_enhance::AutoEnhanceSignals().auto_enhance_level(), 1);
  EXPECT_EQ(brisel_editing_auto_enhance::AutoEnhanceParams().auto_enhance_level(), 1);
  EXPECT_EQ(brisel_editing_core::CompactFaceParams::ExtendedLandmark().type(), 15000);
  EXPECT_EQ(brisel_vision_service_face::FaceParams::ExtendedLandmark().type(), 15000);
  EXPECT_EQ(human_sensing::Face::Landmark().type(), 15000);
  EXPECT_EQ(brisel_vision_service_face::FaceThumbnail().kind(), 1);
  EXPECT_EQ(brisel_vision_service_face::FaceThumbnail().version(), 7);
  EXPECT_EQ(brisel::ImageMetadata().field_4(), 4);
  EXPECT_EQ(brisel::ImageMetadata().field_36(), 1);
  EXPECT_EQ(brisel_editing_filters::Crop().rect().width(), 1);
  EXPECT_EQ(brisel_editing_auto_enhance::HSVAdjustFilterParams().hue_inner_range(), 0.08333f);
  EXPECT_EQ(brisel_editing_auto_enhance::VignetteFilterParams().internal_params().vignette_value(), -0.3f);
  EXPECT_TRUE(brisel_editing_auto_enhance::RedeyeFilterInternalParams().bool_5());
}

TEST(Messages, EditListsThatLackARequiredFieldDoNotParse) {
  const auto parses = [](const EditList& list) { return EditList().ParseFromString(list.SerializePartialAsString()); };

  EditList eyes;
  auto* eye = eyes.add_filters()->MutableExtension(redeye_filter_params)->mutable_internal_params();
  auto* box = eye->add_parameters_per_redeye();
  box->set_x_min(0);
  box->set_y_min(0);
  box->set_x_max(1);
  EXPECT_FALSE(parses(eyes));
  box->set_y_max(1);
  EXPECT_TRUE(parses(eyes));

  EditList photo;
  auto* metadata = photo.mutable_edit_list_data()->mutable_auto_enhance_data()->mutable_image_metadata();
  metadata->set_field_2(0);
  EXPECT_FALSE(parses(photo));
  metadata->set_field_3(0);
  EXPECT_TRUE(parses(photo));

  EditList faces;
  auto* landmark = faces.mutable_edit_list_data()->mutable_face_data()->add_face_params()->add_landmark();
  landmark->set_x(1);
  landmark->set_y(2);
  EXPECT_FALSE(parses(faces));
  landmark->set_type(brisel_vision_service_face::FaceParams::LandmarkPosition::NOSE_TIP);
  EXPECT_TRUE(parses(faces));
}

}  // namespace
