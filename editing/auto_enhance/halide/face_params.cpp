/*
 * Brings the faces stored with an edit list into one form, compact records, at the scale of the
 * image at hand. FacesForImage drives it: stored compact records are taken first, less their
 * unknown landmarks, and when there are none the full records are converted instead. Rescaling
 * comes last because it reads the image size that a record carries, which the conversion has to
 * stamp on first.
 */
#include "editing/auto_enhance/halide/face_params.h"

#include <algorithm>

#include "base/math/trunc_to_int.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using brisel_editing_core::CompactFaceParams;
using brisel_editing_filters::EditListFaceData;
using brisel_mobile_tamm::base::TruncToInt;
using brisel_vision_service_face::FaceParams;

void SetPoint(int x, int y, CompactFaceParams::Point* point) {
  point->set_x(x);
  point->set_y(y);
}

void ConvertBox(const FaceParams::BoundingBox& box, CompactFaceParams::BoundingBox* compact) {
  SetPoint(box.x_min(), box.y_min(), compact->mutable_top_left());
  SetPoint(box.x_max(), box.y_max(), compact->mutable_bottom_right());
}

CompactFaceParams ConvertFaceParams(const FaceParams& face) {
  CompactFaceParams compact;
  ConvertBox(face.bounding_box(), compact.mutable_bounding_box());
  ConvertBox(face.detector_bounding_box(), compact.mutable_detection_bounding_box());

  // The compact record knows fewer landmarks; those that it can't hold are of no use to anyone.
  for (const auto& landmark : face.landmark()) {
    // Tested before anything is added, so that a skipped landmark leaves no empty entry behind.
    // The cast below keeps the number, and so relies on both enums numbering a landmark alike.
    if (!CompactFaceParams::LandmarkType_IsValid(landmark.type())) continue;
    auto* added = compact.add_landmarks();
    SetPoint(landmark.x(), landmark.y(), added->mutable_position());
    added->set_type(static_cast<CompactFaceParams::LandmarkType>(landmark.type()));
  }
  for (const auto& landmark : face.extended_landmark()) {
    if (!CompactFaceParams::ExtendedLandmarkType_IsValid(landmark.type())) continue;
    auto* added = compact.add_extended_landmarks();
    SetPoint(landmark.x(), landmark.y(), added->mutable_position());
    added->set_type(static_cast<CompactFaceParams::ExtendedLandmarkType>(landmark.type()));
  }

  // Fields that the detector left out stay unset here too, so that a missing score can still be
  // told from a measured 0. The angles go by index: 0 is tilt, 1 is pan, 2 is roll.
  if (face.has_roll_angle()) compact.set_pose_angle_2(face.roll_angle());
  if (face.has_pan_angle()) compact.set_pose_angle_1(face.pan_angle());
  if (face.has_tilt_angle()) compact.set_pose_angle_0(face.tilt_angle());
  if (face.has_age()) compact.set_age(face.age());
  if (face.has_detection_confidence()) compact.set_detection_confidence(face.detection_confidence());
  if (face.has_landmark_confidence()) compact.set_landmark_confidence(face.landmark_confidence());
  if (face.has_female_score()) compact.set_female(face.female_score());
  if (face.has_joy_score()) compact.set_joy(face.joy_score());
  if (face.has_sorrow_score()) compact.set_sorrow(face.sorrow_score());
  if (face.has_anger_score()) compact.set_anger(face.anger_score());
  if (face.has_surprise_score()) compact.set_surprise(face.surprise_score());
  if (face.has_eyewear_score()) compact.set_glasses(face.eyewear_score());
  if (face.has_dark_eyewear_score()) compact.set_dark_glasses(face.dark_eyewear_score());
  if (face.has_eyes_closed_score()) compact.set_eyes_closed(face.eyes_closed_score());
  if (face.has_mouth_open_score()) compact.set_mouth_open(face.mouth_open_score());
  if (face.has_beard_score()) compact.set_beard(face.beard_score());
  if (face.has_quality_score()) compact.set_quality(face.quality_score());
  return compact;
}

// A type that only later versions know reads as the first one, and would move the left eye.
void RemoveUnknownLandmarks(CompactFaceParams* face) {
  auto* landmarks = face->mutable_landmarks();
  // The protobuf parser keeps an enum value that it doesn't know among the unknown fields and
  // leaves the field itself unset. A landmark that merely lacks a type has no such leftovers and
  // stays.
  const auto is_unknown = [](const auto& landmark) {
    return !landmark.has_type() && !landmark.unknown_fields().empty();
  };
  landmarks->erase(std::remove_if(landmarks->begin(), landmarks->end(), is_unknown), landmarks->end());
}

// Needs a face with a nonzero image size, since it divides by it; RescaleFaces sees to that. From
// 4000 x 3000 to 1000 x 750 both scales are 0.25, and a point at (1000, 600) moves to (250, 150).
void RescaleCompactFaceParams(int width, int height, CompactFaceParams* face) {
  // The cast keeps this from being an integer division, which would make 0 of every reduction.
  const double x_scale = static_cast<double>(width) / face->image_width();
  const double y_scale = static_cast<double>(height) / face->image_height();
  const auto rescale = [&](CompactFaceParams::Point* point) {
    SetPoint(TruncToInt(point->x() * x_scale), TruncToInt(point->y() * y_scale), point);
  };
  // The mutable accessors create what is absent, so after a rescale both boxes count as set.
  for (auto* box : {face->mutable_bounding_box(), face->mutable_detection_bounding_box()}) {
    rescale(box->mutable_top_left());
    rescale(box->mutable_bottom_right());
  }
  for (auto& landmark : *face->mutable_landmarks()) rescale(landmark.mutable_position());
  for (auto& landmark : *face->mutable_extended_landmarks()) rescale(landmark.mutable_position());
  // Follows the coordinates, so that a later call with the same size finds a face that fits and
  // leaves it alone.
  face->set_image_width(width);
  face->set_image_height(height);
}

std::vector<CompactFaceParams> ConvertFaceDataToCompact(const EditListFaceData& data) {
  std::vector<CompactFaceParams> faces;
  for (const FaceParams& face : data.face_params()) {
    faces.push_back(ConvertFaceParams(face));
    // The full records share one size, kept beside them in the data. Without it on the face,
    // RescaleFaces would pass the face over.
    faces.back().set_image_width(data.image_width());
    faces.back().set_image_height(data.image_height());
  }
  return faces;
}

void RescaleFaces(int width, int height, std::vector<CompactFaceParams>* faces) {
  for (CompactFaceParams& face : *faces) {
    const bool has_size = face.image_width() > 0 && face.image_height() > 0;
    const bool fits = face.image_width() == width && face.image_height() == height;
    if (has_size && !fits) RescaleCompactFaceParams(width, height, &face);
  }
}

}  // namespace

std::vector<CompactFaceParams> FacesForImage(const EditListFaceData& data, int width, int height) {
  std::vector<CompactFaceParams> faces(data.compact_face_params().begin(), data.compact_face_params().end());
  for (CompactFaceParams& face : faces) RemoveUnknownLandmarks(&face);
  // Depends on the number of records alone: a compact face that lost its landmarks above still
  // counts, and the two kinds are not mixed.
  if (faces.empty()) faces = ConvertFaceDataToCompact(data);
  if (width > 0 && height > 0) RescaleFaces(width, height, &faces);
  return faces;
}

// The upper bound is exclusive: 13 is a child, 14 is not.
bool IsChild(const CompactFaceParams& face) { return face.age() > 0 && face.age() < 14; }

}  // namespace brisel_editing_auto_enhance_halide
