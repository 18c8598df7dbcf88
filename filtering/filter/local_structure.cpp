#include "filtering/filter/local_structure.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "base/image/pixel_rect.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

constexpr int kTilesAlongLongerSide = 25;
constexpr int kBins = LocalStructure::kBins;
constexpr float kSigma = 5;  // bins
constexpr int kRadius = 15;

void ComputeCurve(const base::image::ImageDataWrapper& image, const base::image::PixelRect& tile, uint8_t* curve) {
  std::array<float, kBins> counts;
  counts.fill(1);
  for (int y = 0; y < tile.height; ++y) {
    const uint8_t* pixel = image.PixelPointer(tile.x, tile.y + y);
    for (int x = 0; x < tile.width; ++x, pixel += 4) {
      ++counts[static_cast<int>(0.5f + (pixel[0] + pixel[1] + pixel[2]) * 0.08235294f)];
    }
  }
  static const auto nearness = [] {
    std::array<float, kRadius + 1> table;
    for (int i = 0; i <= kRadius; ++i) table[i] = std::exp(-0.5f * (i / kSigma) * (i / kSigma));
    return table;
  }();
  for (int bin = 0; bin < kBins; ++bin) {
    float sum = 0, moment = 0;
    for (int k = std::max(bin - kRadius, 0); k <= std::min(bin + kRadius, kBins - 1); ++k) {
      const float weight = nearness[std::abs(k - bin)] * counts[k];
      sum += weight;
      moment += weight * (k + 0.5f);
    }
    curve[bin] = static_cast<uint8_t>(4 * moment / sum + 0.5f);
  }
}

// Computes it where the host has the photo: a copy of all its pixels would take longer.
class PhotoVisitor : public ApplicationIF::ImageDataVisitor {
 public:
  PhotoVisitor(const std::atomic<bool>& cancelled, base::thread::WorkerThreadPool* pool)
      : cancelled_(cancelled), pool_(pool) {}

  bool Visit(const uint8_t* pixels, int width, int height, int stride, int32_t type) override {
    const base::image::ImageDataWrapper photo(const_cast<uint8_t*>(pixels), width, height, stride, type, false);
    if (!cancelled_) structure = ComputeLocalStructure(photo, pool_);
    return true;
  }

  LocalStructure structure;

 private:
  const std::atomic<bool>& cancelled_;
  base::thread::WorkerThreadPool* const pool_;
};

bool TileSizeIsLargeEnough(int photo_width, int photo_height, const base::image::ImageDataWrapper& preview) {
  return photo_width * 0.2f <= preview.width() && photo_height * 0.2f <= preview.height();
}

}  // namespace

LocalStructure ComputeLocalStructure(const base::image::ImageDataWrapper& image, base::thread::WorkerThreadPool* pool) {
  const int width = image.width(), height = image.height();
  const int side = (std::max(width, height) + kTilesAlongLongerSide - 1) / kTilesAlongLongerSide;
  const auto tiles = base::image::SplitIntoTiles(width, height, side, side);
  LocalStructure structure;
  structure.extent_x = static_cast<float>(width) / side;
  structure.extent_y = static_cast<float>(height) / side;
  structure.columns = tiles.size();
  structure.rows = tiles[0].size();
  structure.curves.resize(size_t{kBins} * structure.columns * structure.rows);
  pool->RunBands(structure.rows, [&](int first, int end) {
    for (int row = first; row < end; ++row) {
      for (int column = 0; column < structure.columns; ++column) {
        ComputeCurve(image, tiles[column][row], &structure.curves[kBins * (row * structure.columns + column)]);
      }
    }
  });
  return structure;
}

LocalStructure ComputeLocalStructure(ApplicationIF* application, const base::image::ImageDataWrapper& preview,
                                     int photo_width, int photo_height, const std::atomic<bool>& cancelled) {
  auto& pool = base::thread::WorkerThreadPool::GetInstance(application);
  if (!TileSizeIsLargeEnough(photo_width, photo_height, preview)) {
    PhotoVisitor visitor(cancelled, &pool);
    if (application->VisitScaledSrcImage(&visitor)) return std::move(visitor.structure);
  }
  return ComputeLocalStructure(preview, &pool);
}

}  // namespace brisel_mobile_tamm::filtering::filter
