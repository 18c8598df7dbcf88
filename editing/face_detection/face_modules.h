#pragma once

#include <array>
#include <cstdint>
#include <vector>

namespace brisel_editing_face_detection {

// What the face detector is made of. Only the finder must be there.
enum FaceModule {
  kFaceFinder,
  kLandmarks,
  kConverter,  // makes the templates by which faces are recognised
  kRelator,
  // Attributes of a face.
  kAge,
  kJoy,
  kSorrow,
  kAnger,
  kSurprise,
  kGlasses,
  kDarkGlasses,
  kFemale,
  kBeard,
  kMouthOpen,
  kEyesClosed,
  kFrontalGaze,
  kUnderExposed,
  kBlurred,
  kHeadwear,
  kLongHair,
  kNonHuman,
  kQuality,
  kFaceModuleCount
};

// Modules of the vision library as it stores them; empty for those that are not there.
using FaceModuleData = std::array<std::vector<uint8_t>, kFaceModuleCount>;

struct FaceDetectorOptions {
  bool write3dPositions = false;
  bool fitBoxToAllNodes = false;  // instead of the main landmarks
  float minFaceConfidence = 0.1f;
  float minLandmarkConfidence = 0.1f;
  float minFaceSize = 20;
  float maxFaceSize = 1000;
  float rollRange = 45;  // degrees
  float trackingQuality = 0.5f;
  float trackingSmoothness = 0.1f;
};

}  // namespace brisel_editing_face_detection
