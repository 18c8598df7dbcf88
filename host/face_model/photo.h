#pragma once

#include <string>
#include <vector>

#include "eim_ByteImage.h"
#include "vtk_DCR.h"

namespace face_model {

// A photo as packed red, green and blue, as large as the editor searches it for faces.
struct Photo {
  std::string name;
  int width = 0, height = 0;
  float scale = 1;  // against the file
  std::vector<uint8_t> pixels;
};

Photo ReadPhoto(const std::string& file);
vtk_DCR CarrierOf(const Photo& photo);   // what modules take
eim_ByteImage Grey(const Photo& photo);  // as detectors see it

}  // namespace face_model
