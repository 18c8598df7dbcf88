#pragma once

#include <string>
#include <vector>

#include "egp_SpatialGraph.h"
#include "host/face_model/faces.h"

namespace face_model {

// Trains the module that finds faces and returns its stored form. The graph holds the landmarks of the mean face, in
// pixels of a patch. Close-ups of what looks like a face to a more generous module, but is none, go to the list.
std::string TrainFinder(const std::vector<Face>& faces, const std::vector<eim_ByteImage>& background,
                        const std::vector<std::string>& photos, const egp_SpatialGraph& mean_face,
                        std::vector<eim_ByteImage>* lookalikes);

}  // namespace face_model
