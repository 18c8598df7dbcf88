#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "brisel/editing/filters/protos/edit_list.pb.h"
#include "pipelines/buffer.h"

namespace brisel_editing_face_detection {

// Serialised modules of the vision library, which the host keeps. Those that stay empty are done without.
using FaceModuleData = std::array<std::vector<uint8_t>, 22>;
enum FaceModule { kFaceFinder = 0, kLandmarks = 1, kAge = 4, kFemale = 11, kBeard = 12 };

struct FaceDetectorOptions {
  bool write3dPositions = false;
  bool fitBoxToAllNodes = false;
  float minFaceConfidence = 0.1f;
  float minLandmarkConfidence = 0.1f;
  float minFaceSize = 20;
  float maxFaceSize = 1000;
  float rollRange = 45;  // degrees
  float trackingQuality = 0.5f;
  float trackingSmoothness = 0.1f;
};

// Finds the faces of an 8-bit image on a copy whose longer side has the given length. On success the face data hold
// them, in pixels of that copy, and its size; else they stay as they were.
bool FillInFaceData(const FaceModuleData& modules, const buffer_t* image, int long_side,
                    const FaceDetectorOptions& options, brisel_editing_filters::EditListFaceData* face_data);

}  // namespace brisel_editing_face_detection
