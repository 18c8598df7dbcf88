#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "egp_SpatialGraph.h"

namespace face_model {

// Where a face has its eyes, the tip of its nose and the corners of its mouth.
constexpr std::array<int, 5> kMarkedNodes = {0, 1, 9, 12, 13};
using Marks = std::array<ets_Float2DVec, kMarkedNodes.size()>;
egp_SpatialGraph GraphOf(const Marks& marks);

// The marked faces of each picture, by its name. Pictures that share one are told apart by their folders.
using MarkedFaces = std::map<std::string, std::vector<Marks>>;
MarkedFaces ReadMarks(const std::string& file);
std::vector<Marks> MarksIn(const std::string& picture, const MarkedFaces& marked);

}  // namespace face_model
