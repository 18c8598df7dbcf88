#pragma once

#include <cstdint>
#include <vector>

#include "base/opengles2/texture.h"
#include "base/thread/worker_thread_pool.h"
#include "filtering/rendering/job_provider_if.h"

namespace brisel_mobile_tamm::filtering::filter {

// The dominant tones of a picture, tile by tile: a curve of 64 bins for each tile pulls every tone towards those that
// are frequent around it. structure.fsh reads them.
struct LocalStructureCurves {
  void ComputeCurves(const base::image::ImageDataWrapper& image, base::thread::WorkerThreadPool* pool);

  // Of the photo that the host edits, from its preview or, where that is too small for tiles to hold enough of it, from
  // the whole photo. Of no use once the job is to end.
  void ComputeCurves(const rendering::JobProviderIF& provider, const base::image::ImageDataWrapper& preview,
                     int photo_width, int photo_height);

  // For one of GL_ALPHA and GL_NEAREST: curves lie beside each other.
  void CreateTexture(base::opengles2::Texture* texture) const;

  int columns = 0, rows = 0;
  float extent_x = 0, extent_y = 0;  // tiles that the picture covers
  std::vector<uint8_t> curves;       // row by row of tiles, a byte for each bin
};

}  // namespace brisel_mobile_tamm::filtering::filter
