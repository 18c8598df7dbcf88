#pragma once

#include <cstdint>

namespace brisel_mobile_tamm::filtering {

// The keys that more than one place reads. What a single filter has to itself is named in its file.
//
// Hosts store the numbers of all keys with every edit, so none may ever stand for another value; StoredNumbersTest.java
// knows what each does. A key that is new is missing in older edits and reads as 0 there, not as its default: 0 has to
// leave the picture as it was. 850 looks free and is not: in any edit it may name a picture that the host is to load.
enum ParameterKey : int32_t {
  kBrightness = 0,
  kContrast = 1,
  kSaturation = 2,
  kStyle = 3,  // of presets, the last that was applied
  kSize = 4,
  kVignette = 6,
  kStyleStrength = 9,
  kWarmth = 11,    // or white balance
  kStrength = 12,  // of auto-enhance, its level
  kGrain = 14,
  kTransition = 17,
  kAngle = 18,    // in millionths of a radian
  kBlur = 19,     // or glow
  kCentreX = 24,  // 0 to 65535, as the next
  kCentreY = 25,
  kInnerX = 201,
  kInnerY = 202,
  kUsesOffscreenVariant = 450,
  kPointX = 501,  // of a control point, 0 to 1, as the next
  kPointY = 502,

  // How the picture is cropped and straightened: every type has these.
  kCropLeft = 610,  // in units of the image, as the next three
  kCropTop = 611,
  kCropWidth = 612,
  kCropHeight = 613,
  kStraightenAngle = 614,  // in degrees
  kAspectRatio = 615,
  kPostRotation = 616,  // in quarter turns
  kImageWidth = 617,    // in pixels, as the next
  kImageHeight = 618,
};

}  // namespace brisel_mobile_tamm::filtering
