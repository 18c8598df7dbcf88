#pragma once

#include <random>

#include "eim_ByteImage.h"

namespace face_model {

// How a training face comes to lie in a picture: turned, resized and moved around the middle of its patch, under
// another light. At size 1 the patch covers its window of the picture exactly.
struct Variant {
  float roll = 0;  // radians
  float size = 1;
  float width = 1;                 // less for a head that is turned away
  float dx = 0, dy = 0;            // in pixels of the patch
  float light_x = 0, light_y = 0;  // how much brighter the right and the lower edge are
  float gamma = 1, exposure = 1;
  float sharpening = 0;  // makes up for what small patches lack against photos
  bool mirrored = false;

  // Makes the patch as light or dark as skin can be: few faces to train on are dark.
  void SetAnyLight(const eim_ByteImage& patch, std::mt19937* random);
};

float Within(float limit, std::mt19937* random);  // from -limit to limit

// The patch enlarged to side pixels in the middle of a square picture with that margin, which repeats its edge.
eim_ByteImage Enlarged(const eim_ByteImage& patch, const Variant& variant, int side, int margin);

}  // namespace face_model
