#pragma once

#include <string>
#include <vector>

#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "ets_Float2DAlt.h"
#include "host/face_model/marks.h"

namespace face_model {

constexpr int kFaceSide = 25;      // of the patches that show training faces
constexpr int kCloseUpSide = 160;  // see CloseUp()

struct Face {
  eim_ByteImage patch;
  Marks marks;  // in the patch
  eim_ByteImage close_up;
};

// The patches of a NumPy file.
std::vector<eim_ByteImage> ReadPatches(const std::string& file);

// The faces among patches, which are marked by their numbers.
std::vector<Face> FacesAmong(const std::vector<eim_ByteImage>& patches, const MarkedFaces& marked);

// Cuts the marked faces out of a photo, so that their eyes and mouths lie as those of the mean face.
std::vector<Face> CutOut(const std::string& photo, const std::vector<Marks>& marked, const egp_SpatialGraph& mean_face);

// Shows a patch of a picture in detail, with half as much again on each side. The map goes from the picture to pixels
// of the patch.
eim_ByteImage CloseUp(const eim_ByteImage& picture, const ets_Float2DAlt& to_patch);

}  // namespace face_model
