/*
 * Guards how stored edit lists are read: the protobuf classes must keep unknown data, supply fixed
 * defaults, refuse lists without required fields and give field numbers their old meaning. For the
 * last, small helpers write the wire format by hand, without the schema, and the tests parse the
 * bytes and read them through the generated accessors. Plain numbers are written as a base plus
 * their field number, so a value that turns up in the wrong accessor shows which field it came
 * from.
 */
#include <gmock/gmock.h>

#include <cstring>
#include <string>
#include <vector>

#include "brisel/editing/auto_enhance/auto_enhance.pb.h"
#include "brisel/editing/auto_enhance/auto_enhance_signals.pb.h"
#include "brisel/editing/auto_enhance/protos/ae_bcs_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/face_color_correction_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/lsc_tonal_structure_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/lut_curve_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/redeye_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/selective_color_pop_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/skin_softener_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/teeth_whitening_filter_params.pb.h"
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
  // The schema has no such enum value, so the parser treats it as an unknown field and
  // has_filter_type() stays false.
  const std::string unknown_filter_type = "\x20\x07"s;

  FilterParams filter;
  ASSERT_TRUE(filter.ParseFromString(unregistered_extension + registered_extension + unknown_filter_type + known_name +
                                     known_flag));
  EXPECT_TRUE(filter.bool_1());
  EXPECT_TRUE(filter.HasExtension(brisel_editing_auto_enhance::ae_bcs_filter_params));
  EXPECT_FALSE(filter.has_filter_type());
  // Known fields come out by field number with the registered extension after them, then the
  // unknown ones in the order they were read: the unregistered extension arrived first.
  EXPECT_EQ(filter.SerializeAsString(),
            known_flag + known_name + registered_extension + unregistered_extension + unknown_filter_type);
}

// Defaults live in the schema and not in the stored bytes, so changing one would alter the meaning
// of old lists that leave the field out.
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
  // An unset submessage reads as its default instance, so rect() can be followed without a check,
  // and its width is 1.
  EXPECT_EQ(brisel_editing_filters::Crop().rect().width(), 1);
  // The f matters: as a double, 0.08333 would differ from the float and the comparison would fail.
  EXPECT_EQ(brisel_editing_auto_enhance::HSVAdjustFilterParams().hue_inner_range(), 0.08333f);
  EXPECT_EQ(brisel_editing_auto_enhance::VignetteFilterParams().internal_params().vignette_value(), -0.3f);
  EXPECT_TRUE(brisel_editing_auto_enhance::RedeyeFilterInternalParams().bool_5());
}

// One missing required field, however deep, makes the parse of the whole list fail.
TEST(Messages, EditListsThatLackARequiredFieldDoNotParse) {
  // SerializePartialAsString writes messages that still lack required fields, which
  // SerializeAsString does not allow.
  const auto parses = [](const EditList& list) { return EditList().ParseFromString(list.SerializePartialAsString()); };

  EditList eyes;
  auto* eye = eyes.add_filters()->MutableExtension(redeye_filter_params)->mutable_internal_params();
  auto* box = eye->add_parameters_per_redeye();
  // Zero counts as set, because a required field is checked for its presence and not for its
  // value.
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

// Stored bytes, put together by field numbers alone.
std::string Varint(uint32_t value) {
  std::string bytes;
  // Seven bits go in a byte, the lowest first, with the top bit set on all but the last: 300 gives
  // AC 02 in hex, and anything up to 127 is a single byte.
  for (; value > 127; value >>= 7) bytes += static_cast<char>(value | 128);
  return bytes + static_cast<char>(value);
}

// A key is the field number shifted by three, with the wire type in the low bits; 0 means a
// varint. The largest field number used here, 60936852, still fits an int after the shift.
std::string Int(int field, int value) { return Varint(field << 3) + Varint(value); }

// Wire type 2 puts the length before the content, so nested messages are built from the inside
// out, and an empty content still marks the field as present.
std::string Message(int field, const std::string& content) {
  return Varint(field << 3 | 2) + Varint(content.size()) + content;
}

// Each field holds its own number and the base.
std::string Ints(int base, const std::vector<int>& fields) {
  std::string bytes;
  for (const int field : fields) bytes += Int(field, base + field);
  return bytes;
}

std::string Floats(int base, const std::vector<int>& fields) {
  std::string bytes;
  for (const int field : fields) {
    const float value = base + field;
    // The wire holds a float's four bytes lowest first, so copying them as they lie in memory
    // needs a little-endian host.
    char little_endian[sizeof value];
    std::memcpy(little_endian, &value, sizeof value);
    bytes += Varint(field << 3 | 5) + std::string(little_endian, sizeof value);
  }
  return bytes;
}

// Brings floats, integers, bools and enums to one type, so that one ElementsAre can check them
// together.
template <class... Numbers>
std::vector<double> Read(Numbers... numbers) {
  return {static_cast<double>(numbers)...};
}

// Swapped or renumbered fields could make old lists load with wrong settings and no parse error;
// the distinct values expose that.
TEST(Messages, StoredFiltersMeanTheSameForEver) {
  using namespace brisel_editing_auto_enhance;
  using testing::ElementsAre;
  // Each filter takes field 1 of the list. In it field 3 holds the attributes and stage is the
  // extension's own number, with internal_params in its field 1 and an empty override_params in
  // field 2.
  const auto filter = [](int stage, const std::string& estimate) {
    return Message(1, Message(3, Int(1, 1)) + Message(stage, Message(1, estimate) + Message(2, "")));
  };
  EditList list;
  ASSERT_TRUE(list.ParseFromString(filter(48591739, Floats(100, {1, 2, 3, 4})) +
                                   filter(54053024, Message(1, Message(2, Floats(200, {1, 2}))) + Floats(210, {2})) +
                                   filter(48591920, Floats(300, {1, 2, 3})) +
                                   filter(48592164, Message(1, Floats(400, {1, 2, 3, 4, 5, 6, 7})) + Floats(410, {2})) +
                                   filter(48592003, Floats(500, {1})) + filter(48592239, Floats(600, {2})) +
                                   filter(60936852, Floats(700, {1})) +
                                   filter(48592306, Message(1, Floats(800, {1, 2})) + Floats(810, {2, 3, 4})) +
                                   filter(49150953, Message(1, Floats(900, {1, 2, 3, 4})))));

  // Filters are read in the order they were written, so a new entry or a changed order above needs
  // the same change in the reads below.
  int next = 0;
  const auto read = [&](const auto& stage) -> const auto& {
    const FilterParams& stored = list.filters(next++);
    EXPECT_EQ(stored.filter_attributes().attributes(0), brisel_editing_filters::FilterAttributes::ATTRIBUTE_1);
    EXPECT_TRUE(stored.GetExtension(stage).has_override_params());
    return stored.GetExtension(stage).internal_params();
  };
  const auto& tones = read(ae_bcs_filter_params);
  EXPECT_THAT(Read(tones.brightness(), tones.contrast(), tones.saturation(), tones.red_saturation_scale()),
              ElementsAre(101, 102, 103, 104));
  // The scales lie two messages deep with base 200, while float_2 is field 2 of the outer message
  // with base 210, hence 212.
  const auto& face_color = read(face_color_correction_filter_params);
  const auto& scales = face_color.face_color_correction_params().xz_scales();
  EXPECT_THAT(Read(scales.x_scale(), scales.z_scale(), face_color.float_2()), ElementsAre(201, 202, 212));
  const auto& structure = read(lsc_tonal_structure_filter_params);
  EXPECT_THAT(Read(structure.structure_strength(), structure.fill_light_strength(), structure.warmth_strength()),
              ElementsAre(301, 302, 303));
  const auto& pop = read(selective_color_pop_filter_params);
  const auto& sector = pop.hsv_params(0);
  EXPECT_THAT(Read(sector.hue_center_angle_in_degrees(), sector.hue_inner_range(), sector.hue_outer_range(),
                   sector.hue_shift_degrees(), sector.saturation_scale(), sector.value_scale(), sector.range_scale(),
                   pop.strength()),
              ElementsAre(401, 402, 403, 404, 405, 406, 407, 412));
  EXPECT_EQ(read(lut_curve_filter_params).strength(), 501);
  // The strength is field 2 here and reads 602, while the filters before and after keep theirs in
  // field 1.
  EXPECT_EQ(read(skin_softener_filter_params).strength(), 602);
  EXPECT_EQ(read(teeth_whitening_filter_params).strength(), 701);
  const auto& vignette = read(vignette_filter_params);
  EXPECT_THAT(Read(vignette.center().x(), vignette.center().y(), vignette.center_brightness(), vignette.diameter(),
                   vignette.vignette_value()),
              ElementsAre(801, 802, 812, 813, 814));
  const auto& eye = read(redeye_filter_params).parameters_per_redeye(0);
  EXPECT_THAT(Read(eye.x_min(), eye.y_min(), eye.x_max(), eye.y_max()), ElementsAre(901, 902, 903, 904));
}

// Bools and enums leave the pattern of base plus number: an enum value that the schema lacks would
// be set aside as unknown, and a bool reads back as 0 or 1.
TEST(Messages, StoredFactsAboutThePhotoMeanTheSameForEver) {
  using testing::ElementsAre;
  const auto point = [](int field, int base) { return Message(field, Ints(base, {1, 2})); };
  // Field 22 stands before field 2, which a parser must accept. The 9 and 314 are the stored
  // values of NOSE_TIP and CHIN_BOTTOM.
  const std::string old_face = Message(1, Ints(100, {1, 2, 3, 4})) + Message(22, Ints(110, {1, 2, 3, 4})) +
                               Message(2, Ints(120, {1, 2}) + Int(3, 9)) +
                               Message(21, Ints(130, {1, 2}) + Int(4, 314)) +
                               Floats(140, {3, 4, 5, 6, 7, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 24});
  // The compact form stores a box as two points, so 201 and 202 are its top left corner and 211
  // and 212 its bottom right.
  const std::string face = Message(1, point(1, 200) + point(2, 210)) + Message(2, point(1, 220) + point(2, 230)) +
                           Message(5, point(1, 240) + Int(2, 45)) + Message(6, point(1, 250) + Int(2, 314)) +
                           Ints(260, {3, 4}) + Floats(270, {10, 11, 12, 13, 22});
  // Field 4 is the valid flag and not a float, so the list of floats passes over it.
  const std::string skin = Floats(300, {1, 2, 3, 5, 6, 7, 8, 9, 10}) + Int(4, 1);
  const std::string metadata = Ints(400, {2, 3, 43}) + Message(34, "make") + Message(35, "model");
  const std::string colors = Floats(500, {1, 2, 3}) + Ints(500, {4, 5});
  // The empty message in field 2 of the teeth data adds one new_not_teeth entry, and the size of 1
  // below checks for it.
  const std::string photo = Message(1, Message(1, skin)) + Message(2, metadata) + Int(6, 2) +
                            Message(7, Message(1, colors) + Message(2, "") + Int(3, 1));

  EditList list;
  ASSERT_TRUE(list.ParseFromString(
      Message(5, Message(1, Message(1, old_face) + Ints(600, {2, 3}) + Message(4, face)) + Message(2, photo))));
  const auto& faces = list.edit_list_data().face_data();
  EXPECT_THAT(Read(faces.image_width(), faces.image_height()), ElementsAre(602, 603));

  const auto& old = faces.face_params(0);
  const auto read_box = [](const auto& box) { return Read(box.x_min(), box.y_min(), box.x_max(), box.y_max()); };
  const auto read_landmark = [](const auto& landmark) { return Read(landmark.x(), landmark.y(), landmark.type()); };
  EXPECT_THAT(read_box(old.bounding_box()), ElementsAre(101, 102, 103, 104));
  EXPECT_THAT(read_box(old.detector_bounding_box()), ElementsAre(111, 112, 113, 114));
  EXPECT_THAT(read_landmark(old.landmark(0)),
              ElementsAre(121, 122, brisel_vision_service_face::FaceParams::LandmarkPosition::NOSE_TIP));
  EXPECT_THAT(read_landmark(old.extended_landmark(0)),
              ElementsAre(131, 132, brisel_vision_service_face::FaceParams::ExtendedLandmark::CHIN_BOTTOM));
  EXPECT_THAT(Read(old.roll_angle(), old.pan_angle(), old.tilt_angle(), old.detection_confidence(),
                   old.landmark_confidence(), old.age(), old.female_score(), old.joy_score(), old.sorrow_score(),
                   old.anger_score(), old.surprise_score(), old.eyewear_score(), old.dark_eyewear_score(),
                   old.eyes_closed_score(), old.mouth_open_score(), old.beard_score(), old.quality_score()),
              ElementsAre(143, 144, 145, 146, 147, 149, 150, 151, 152, 153, 154, 155, 156, 157, 158, 159, 164));

  using Face = brisel_editing_core::CompactFaceParams;
  const Face& compact = faces.compact_face_params(0);
  const auto read_corners = [](const Face::BoundingBox& box) {
    return Read(box.top_left().x(), box.top_left().y(), box.bottom_right().x(), box.bottom_right().y());
  };
  const auto read_position = [](const auto& landmark) {
    return Read(landmark.position().x(), landmark.position().y(), landmark.type());
  };
  EXPECT_THAT(read_corners(compact.bounding_box()), ElementsAre(201, 202, 211, 212));
  EXPECT_THAT(read_corners(compact.detection_bounding_box()), ElementsAre(221, 222, 231, 232));
  EXPECT_THAT(read_position(compact.landmarks(0)), ElementsAre(241, 242, Face::MOUTH_CENTER));
  EXPECT_THAT(read_position(compact.extended_landmarks(0)), ElementsAre(251, 252, Face::CHIN_BOTTOM));
  EXPECT_THAT(Read(compact.image_width(), compact.image_height(), compact.age(), compact.detection_confidence(),
                   compact.landmark_confidence(), compact.female(), compact.beard()),
              ElementsAre(263, 264, 280, 281, 282, 283, 292));

  const auto& data = list.edit_list_data().auto_enhance_data();
  EXPECT_EQ(data.auto_enhance_level(), brisel_editing_auto_enhance::Enums::AUTO_ENHANCE_LEVEL_2);
  const auto& statistics = data.skin_color_analysis_results().skin_color_statistics(0);
  EXPECT_THAT(
      Read(statistics.result_0(), statistics.result_1(), statistics.result_2(), statistics.valid(),
           statistics.hue_mean(), statistics.hue_standard_deviation(), statistics.saturation_mean(),
           statistics.saturation_standard_deviation(), statistics.value_mean(), statistics.value_standard_deviation()),
      ElementsAre(301, 302, 303, 1, 305, 306, 307, 308, 309, 310));
  const brisel::ImageMetadata& camera = data.image_metadata();
  EXPECT_THAT(Read(camera.field_2(), camera.field_3(), camera.iso_speed()), ElementsAre(402, 403, 443));
  EXPECT_EQ(camera.camera_make() + camera.camera_model(), "makemodel");
  const auto& teeth = data.teeth_whitening_model_data();
  // The mean, scale and transform are repeated fields, and a single unpacked value in each is a
  // valid way to store them.
  EXPECT_THAT(Read(teeth.new_teeth(0).mean(0), teeth.new_teeth(0).scale(0), teeth.new_teeth(0).transform(0),
                   teeth.new_teeth(0).num_samples(), teeth.new_teeth(0).dimension(), teeth.new_not_teeth_size(),
                   teeth.models_valid(0)),
              ElementsAre(501, 502, 503, 504, 505, 1, 1));
}

}  // namespace
