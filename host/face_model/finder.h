#pragma once

#include <string>
#include <vector>

#include "egp_SpatialGraph.h"
#include "host/face_model/pictures.h"

namespace face_model {

// Trains the module that finds faces and returns its stored form. The graph holds the landmarks of the mean face, in
// pixels of a patch.
std::string TrainFinder(const std::vector<eim_ByteImage>& faces, const std::vector<eim_ByteImage>& background,
                        const std::vector<std::string>& photos, const egp_SpatialGraph& mean_face);

}  // namespace face_model
