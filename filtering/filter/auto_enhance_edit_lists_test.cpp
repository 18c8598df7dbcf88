#include "filtering/filter/auto_enhance_edit_lists.h"

#include <gtest/gtest.h>

#include "brisel/editing/auto_enhance/protos/redeye_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/vignette_filter_params.pb.h"
#include "filtering/filterchain/filter_parameter.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using brisel_editing_auto_enhance::redeye_filter_params;
using brisel_editing_auto_enhance::vignette_filter_params;
using brisel_editing_filters::EditList;
using brisel_editing_filters::FilterAttributes;

TEST(AutoEnhanceEditLists, AreReadWithoutTheFiltersThatAreMarkedSo) {
  EditList list;
  for (int i = 0; i < 4; ++i) {
    list.add_filters()->set_string_5(std::to_string(i));
    if (i % 2) list.mutable_filters(i)->mutable_filter_attributes()->add_attributes(FilterAttributes::ATTRIBUTE_3);
  }
  FilterParameter parameter(FilterType::kAutoEnhance);
  WriteEditList(list, 2, &parameter);
  ASSERT_TRUE(ReadEditList(parameter, 2, &list));
  ASSERT_EQ(list.filters_size(), 2);
  EXPECT_EQ(list.filters(1).string_5(), "2");

  for (bool is_there : {false, true}) {  // absent and empty
    if (is_there) parameter.SetParameterBuffer(201, "", 0);
    EXPECT_TRUE(ReadEditList(parameter, 1, &list));
    EXPECT_EQ(list.ByteSizeLong(), 0u);
  }
  list.add_filters();
  parameter.SetParameterBuffer(201, "\x0a\x7f", 2);
  EXPECT_FALSE(ReadEditList(parameter, 1, &list));
  EXPECT_EQ(list.filters_size(), 1);
}

TEST(AutoEnhanceEditLists, LearnFromTheParametersAndFromTheOtherLevel) {
  EditList other, list;
  other.add_filters()->MutableExtension(vignette_filter_params);
  other.add_filters()->MutableExtension(redeye_filter_params)->mutable_internal_params()->set_int32_3(4);
  other.mutable_edit_list_data()->mutable_face_data()->set_image_width(800);
  other.mutable_edit_list_data()->mutable_auto_enhance_data()->set_float_10(0.5f);

  FilterParameter parameter(FilterType::kAutoEnhance);
  parameter.SetParameterString(kCameraMake, "");
  parameter.SetParameterString(kCameraModel, "d70");
  parameter.SetParameterInt(kIsoSpeed, 200);
  EXPECT_TRUE(CompleteEditList(parameter, 2, other, &list));
  const auto& data = list.edit_list_data().auto_enhance_data();
  EXPECT_EQ(data.auto_enhance_level(), 2);
  EXPECT_EQ(data.float_10(), 0.5f);
  EXPECT_EQ(data.image_metadata().camera_model(), "d70");
  EXPECT_FALSE(data.image_metadata().has_camera_make());
  EXPECT_EQ(list.edit_list_data().face_data().image_width(), 800);
  ASSERT_EQ(list.filters_size(), 1);
  EXPECT_EQ(list.filters(0).GetExtension(redeye_filter_params).internal_params().int32_3(), 4);

  // What the list knows by itself stays.
  parameter.SetParameterInt(kIsoSpeed, 400);
  other.mutable_edit_list_data()->mutable_face_data()->set_image_width(600);
  EXPECT_FALSE(CompleteEditList(parameter, 2, other, &list));
  EXPECT_EQ(data.image_metadata().iso_speed(), 200);
  EXPECT_EQ(list.edit_list_data().face_data().image_width(), 800);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
