#pragma once

#include <optional>

#include "brisel/thumbnailer/image_metadata.pb.h"

namespace brisel_editing_autofix {

struct SensorSize {
  float width_mm, height_mm;
};

// What the metadata of a picture tells of the camera that took it.
std::optional<SensorSize> LookUpSensorSize(const brisel::ImageMetadata& metadata);
// How much light the sensor gathered: 1 is a full frame of 36 x 24 mm, or a larger one, at ISO 100.
std::optional<float> ComputeSensorFactor(const brisel::ImageMetadata& metadata);
bool IsPhoneCamera(const brisel::ImageMetadata& metadata);
bool IsMirelleDevice(const brisel::ImageMetadata& metadata);

}  // namespace brisel_editing_autofix
