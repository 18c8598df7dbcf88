#pragma once

#include <random>
#include <string>
#include <vector>

#include "eim_ByteImage.h"

namespace face_model {

constexpr int kLongSide = 800;  // of the pictures that the editor searches for faces
constexpr int kFaceSide = 25;   // of the training faces

// A photo as packed red, green and blue.
struct Photo {
  std::string name;
  int width = 0, height = 0;
  float scale = 1;  // against the file
  std::vector<uint8_t> pixels;
};
Photo ReadPhoto(const std::string& file);       // as large as the editor searches it
Photo ReadSmallPhoto(const std::string& file);  // no larger than that
eim_ByteImage Grey(const Photo& photo);         // as detectors see it

// The patches of a NumPy file: the first half shows faces, the other anything else.
std::vector<eim_ByteImage> ReadPatches(const std::string& file);

// How a training face comes to lie in a picture: turned, resized and moved around the middle of its patch, under
// another light. At scale 1 the patch covers its window of the picture exactly.
struct Variant {
  float roll = 0;  // radians
  float size = 1;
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
