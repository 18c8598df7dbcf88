#pragma once

#include <string>
#include <vector>

#include "eim_ByteImage.h"
#include "ets_Float2DVec.h"
#include "ets_IntRect.h"
#include "vtk_DCR.h"

namespace face_model {

// A photo as packed red, green and blue, as large as the editor searches it for faces.
struct Photo {
  std::string name;
  int width = 0, height = 0;
  ets_Float2DVec corner;  // where it begins in the file
  float scale = 1;        // against the file
  std::vector<uint8_t> pixels;
};

Photo ReadPhoto(const std::string& file, const ets_IntRect* part = nullptr);  // all of it unless a part is given
vtk_DCR CarrierOf(const Photo& photo);                                        // what modules take
eim_ByteImage Grey(const Photo& photo);                                       // as detectors see it

}  // namespace face_model
