/*
 * Tells things about the camera that took a picture from the make, model and speed in its
 * metadata. Both texts are lowered first, since the names they are held against are in lower case.
 * LookUpSensorSize takes the first table row whose make and model overlap with them, and
 * ComputeSensorFactor joins that size with the ISO speed; both return nullopt when they can't
 * tell. The phone and Mirelle checks search for fixed names instead.
 */
#include "editing/autofix/portable/util/camera.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>

#include "editing/autofix/portable/util/camera_sensor_sizes.h"

namespace brisel_editing_autofix {
namespace {

constexpr float kFullFrameArea = 864;  // mm², 36 x 24

constexpr std::string_view kPhoneCameraNames[] = {
    "htc",      "apple",    "motorola", "vendra",   "nokia",    "ericsson", "galaxy",
    "tovric",   "iphone",   "desire",   "droid",    "droidx",   "lg",       "gt-i9000",
    "gt-n7000", "gt-i9300", "sch-i500", "gt-s5830", "sgh-i997", "c6906",    "sm-n900v"};

// Bytes beyond ASCII stay, whatever the locale.
std::string LowerCase(std::string text) {
  for (char& c : text) {
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  }
  return text;
}

bool Contains(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }

// Cameras write their names longer or shorter than the table.
bool EitherContains(std::string_view a, std::string_view b) { return Contains(a, b) || Contains(b, a); }

}  // namespace

// A make that is set but empty lies within every row's make, so that the model alone decides.
std::optional<SensorSize> LookUpSensorSize(const brisel::ImageMetadata& metadata) {
  if (!metadata.has_camera_make() || !metadata.has_camera_model()) return std::nullopt;
  const std::string make = LowerCase(metadata.camera_make()), model = LowerCase(metadata.camera_model());
  for (const CameraSensorSize* camera = kCameraSensorSizeTable; camera->make; ++camera) {
    if (EitherContains(camera->make, make) && EitherContains(camera->model, model)) {
      return SensorSize{static_cast<float>(camera->width_mm), static_cast<float>(camera->height_mm)};
    }
  }
  return std::nullopt;
}

std::optional<float> ComputeSensorFactor(const brisel::ImageMetadata& metadata) {
  if (metadata.iso_speed() < 1) return std::nullopt;  // some cameras write 0 for a speed that they don't know
  const std::optional<SensorSize> sensor = LookUpSensorSize(metadata);
  if (!sensor) return std::nullopt;
  // A larger sensor counts as 36 x 24 mm, which keeps the root below from exceeding 1.
  const float area = std::clamp(sensor->width_mm * sensor->height_mm, 0.0f, kFullFrameArea);
  // For 13.2 x 8.8 mm at ISO 200 this is sqrt(116.16 / 864) * 0.5, about 0.183.
  return std::sqrt(area / kFullFrameArea) * (100.0f / metadata.iso_speed());
}

// Looks one way, for a listed name inside the text, so that an empty make or model matches
// nothing.
bool IsPhoneCamera(const brisel::ImageMetadata& metadata) {
  const std::string make = LowerCase(metadata.camera_make()), model = LowerCase(metadata.camera_model());
  return std::any_of(std::begin(kPhoneCameraNames), std::end(kPhoneCameraNames),
                     [&](std::string_view name) { return Contains(make, name) || Contains(model, name); });
}

bool IsMirelleDevice(const brisel::ImageMetadata& metadata) {
  return Contains(LowerCase(metadata.camera_model()), "mirelle");
}

}  // namespace brisel_editing_autofix
