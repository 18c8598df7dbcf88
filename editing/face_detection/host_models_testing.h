#pragma once

#include <fstream>
#include <iterator>
#include <string>

#include "editing/face_detection/face_modules.h"

namespace brisel_editing_face_detection {

// The models of the desktop host, for tests and benchmarks.
inline std::vector<uint8_t> HostModel(const std::string& name) {
  std::ifstream file(FACE_MODELS "/" + name + ".bin", std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

inline FaceModuleData HostModels() {
  FaceModuleData modules;
  modules[kFaceFinder] = HostModel("face_finder");
  modules[kLandmarks] = HostModel("face_landmarks");
  return modules;
}

}  // namespace brisel_editing_face_detection
