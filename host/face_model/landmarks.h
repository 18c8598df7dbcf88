#pragma once

#include <array>
#include <string>
#include <vector>

#include "egp_SpatialGraph.h"
#include "host/face_model/pictures.h"

namespace face_model {

// Where the eyes, the tip of the nose and the corners of the mouth are in a training face, in pixels of its patch.
constexpr std::array<int, 5> kMarkedNodes = {0, 1, 9, 12, 13};
struct Marks {
  int face;
  std::array<ets_Float2DVec, kMarkedNodes.size()> points;
};
std::vector<Marks> ReadMarks(const std::string& file);

// All landmarks of a mean face that lies as the marked ones do on average.
egp_SpatialGraph MeanFace(const std::vector<Marks>& marks);

// Trains the module that places the landmarks within a face and returns its stored form.
std::string TrainLandmarks(const std::vector<eim_ByteImage>& faces, const std::vector<Marks>& marks);

}  // namespace face_model
