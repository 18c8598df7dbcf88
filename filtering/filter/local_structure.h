#pragma once

#include <cstdint>
#include <vector>

#include "base/image/imagedata_wrapper.h"
#include "base/opengles2/texture.h"
#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::filtering::filter {

// The dominant tones of a picture, tile by tile: a curve of 64 bins for each tile pulls every tone towards those that
// are frequent around it. structure.fsh reads them.
struct LocalStructure {
  int columns = 0, rows = 0;
  float extent_x = 0, extent_y = 0;  // tiles that the picture covers
  std::vector<uint8_t> curves;       // row by row of tiles, 64 bytes a tile
};

LocalStructure ComputeLocalStructure(const base::image::ImageDataWrapper& image, base::thread::WorkerThreadPool* pool);

}  // namespace brisel_mobile_tamm::filtering::filter
