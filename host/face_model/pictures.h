#pragma once

#include <array>
#include <map>
#include <random>
#include <string>
#include <vector>

#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "ets_Float2DAlt.h"

namespace face_model {

constexpr int kLongSide = 800;     // of the pictures that the editor searches for faces
constexpr int kFaceSide = 25;      // of the training faces
constexpr int kCloseUpSide = 160;  // see CloseUp()

// A photo as packed red, green and blue.
struct Photo {
  std::string name;
  int width = 0, height = 0;
  float scale = 1;  // against the file
  std::vector<uint8_t> pixels;
};
Photo ReadPhoto(const std::string& file);  // as large as the editor searches it
eim_ByteImage Grey(const Photo& photo);    // as detectors see it

// Where a face has its eyes, the tip of its nose and the corners of its mouth.
constexpr std::array<int, 5> kMarkedNodes = {0, 1, 9, 12, 13};
using Marks = std::array<ets_Float2DVec, kMarkedNodes.size()>;
egp_SpatialGraph GraphOf(const Marks& marks);

// The marked faces of each picture, by its name.
using MarkedFaces = std::map<std::string, std::vector<Marks>>;
MarkedFaces ReadMarks(const std::string& file);

// A training face, kFaceSide pixels wide and high.
struct Face {
  eim_ByteImage patch;
  Marks marks;
  eim_ByteImage close_up;
};

// The patches of a NumPy file: the first half shows faces, which are marked by their numbers, the other anything else.
void ReadPatches(const std::string& file, const MarkedFaces& marked, std::vector<Face>* faces,
                 std::vector<eim_ByteImage>* background);

// Shows a patch of a picture in detail, with half as much again on each side. The map goes from the picture to pixels
// of the patch.
eim_ByteImage CloseUp(const eim_ByteImage& picture, const ets_Float2DAlt& to_patch);

// Cuts the marked faces out of a photo, so that their eyes and mouths lie as those of the mean face.
std::vector<Face> CutOut(const std::string& photo, const std::vector<Marks>& marked, const egp_SpatialGraph& mean_face);

// How a training face comes to lie in a picture: turned, resized and moved around the middle of its patch, under
// another light. At scale 1 the patch covers its window of the picture exactly.
struct Variant {
  float roll = 0;  // radians
  float size = 1;
  float width = 1;                 // less for a head that is turned away
  float dx = 0, dy = 0;            // in pixels of the patch
  float light_x = 0, light_y = 0;  // how much brighter the right and the lower edge are
  float gamma = 1, exposure = 1;
  float sharpening = 0;  // makes up for what small patches lack against photos
  bool mirrored = false;
};
Variant InAnyLight(std::mt19937* random);
float Within(float limit, std::mt19937* random);  // from -limit to limit

// The patch enlarged to side pixels in the middle of a square picture with that margin, which repeats its edge.
eim_ByteImage Enlarged(const eim_ByteImage& patch, const Variant& variant, int side, int margin);

}  // namespace face_model
