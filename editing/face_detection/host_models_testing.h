#pragma once

#include <fstream>
#include <iterator>
#include <string>

#include "editing/face_detection/face_modules.h"

namespace brisel_editing_face_detection {

// The models of the desktop host, for tests and benchmarks.
inline FaceModuleData HostModels() {
  const auto read = [](const std::string& name) {
    std::ifstream file(FACE_MODELS "/" + name + ".bin", std::ios::binary);
    return std::vector<uint8_t>(std::istreambuf_iterator<char>(file), {});
  };
  FaceModuleData modules;
  modules[kFaceFinder] = read("face_finder");
  modules[kLandmarks] = read("face_landmarks");
  return modules;
}

}  // namespace brisel_editing_face_detection
