#pragma once

#include <string>
#include <vector>

#include "egp_SpatialGraph.h"
#include "host/face_model/faces.h"

namespace face_model {

// All landmarks of a mean face that lies as the training faces do on average.
egp_SpatialGraph MeanFace(const std::vector<Face>& faces);

// Trains the module that places the landmarks within a face and returns its stored form. It is to have little
// confidence in lookalikes, which are close-ups of what a finder takes for faces.
std::string TrainLandmarks(const std::vector<Face>& faces, const std::vector<eim_ByteImage>& lookalikes);

}  // namespace face_model
