#include "filtering/filter/local_structure_curves.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/image/pixel_rect.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

constexpr int kTilesAlongLongerSide = 25;
constexpr int kBins = 64;
constexpr float kSigma = 5;  // bins
constexpr int kRadius = 15;

void ComputeCurve(const base::image::ImageDataWrapper& image, const base::image::PixelRect& tile, uint8_t* curve) {
  // Neighbours are often alike, and a count must be written before it can be read again: so there are two of each.
  std::array<std::array<int32_t, 3 * 255 + 1>, 2> pixels = {};  // by the sum of their channels
  for (int y = 0; y < tile.height; ++y) {
    const uint8_t* pixel = image.PixelPointer(tile.x, tile.y + y);
    for (int x = 0; x < tile.width; ++x, pixel += 4) ++pixels[x % 2][pixel[0] + pixel[1] + pixel[2]];
  }
  std::array<float, kBins> counts;
  counts.fill(1);
  for (size_t sum = 0; sum < pixels[0].size(); ++sum) {
    counts[static_cast<int>(0.5f + sum * 0.08235294f)] += pixels[0][sum] + pixels[1][sum];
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
  PhotoVisitor(const rendering::JobProviderIF& provider, LocalStructureCurves* curves)
      : provider_(provider), curves_(curves) {}

  bool Visit(const uint8_t* pixels, int width, int height, int stride, int32_t type) override {
    const base::image::ImageDataWrapper photo(const_cast<uint8_t*>(pixels), width, height, stride, type, false);
    if (provider_.ShouldCancel()) return true;
    curves_->ComputeCurves(photo, &base::thread::WorkerThreadPool::GetInstance(provider_.GetApplicationIF()));
    return true;
  }

 private:
  const rendering::JobProviderIF& provider_;
  LocalStructureCurves* const curves_;
};

bool TileSizeIsLargeEnough(int photo_width, int photo_height, const base::image::ImageDataWrapper& preview) {
  return photo_width * 0.2f <= preview.width() && photo_height * 0.2f <= preview.height();
}

}  // namespace

void LocalStructureCurves::ComputeCurves(const base::image::ImageDataWrapper& image,
                                         base::thread::WorkerThreadPool* pool) {
  const int width = image.width(), height = image.height();
  const int side = (std::max(width, height) + kTilesAlongLongerSide - 1) / kTilesAlongLongerSide;
  const auto tiles = base::image::SplitIntoTiles(width, height, side, side);
  extent_x = static_cast<float>(width) / side;
  extent_y = static_cast<float>(height) / side;
  columns = tiles.size();
  rows = tiles[0].size();
  curves.resize(size_t{kBins} * columns * rows);
  pool->RunBands(rows, [&](int first, int end) {
    for (int row = first; row < end; ++row) {
      for (int column = 0; column < columns; ++column) {
        ComputeCurve(image, tiles[column][row], &curves[kBins * (row * columns + column)]);
      }
    }
  });
}

void LocalStructureCurves::ComputeCurves(const rendering::JobProviderIF& provider,
                                         const base::image::ImageDataWrapper& preview, int photo_width,
                                         int photo_height) {
  ApplicationIF* const application = provider.GetApplicationIF();
  if (!TileSizeIsLargeEnough(photo_width, photo_height, preview)) {
    PhotoVisitor visitor(provider, this);
    if (provider.ShouldCancel() || application->VisitScaledSrcImage(&visitor)) return;
  }
  ComputeCurves(preview, &base::thread::WorkerThreadPool::GetInstance(application));
}

void LocalStructureCurves::CreateTexture(base::opengles2::Texture* texture) const {
  texture->Upload(columns * kBins, rows, curves.data());
}

}  // namespace brisel_mobile_tamm::filtering::filter
