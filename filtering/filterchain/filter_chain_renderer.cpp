#include "filtering/filterchain/filter_chain_renderer.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

#include "base/image/crop.h"
#include "base/image/histogram.h"
#include "base/image/scale.h"
#include "base/opengles2/texture.h"
#include "base/port/logging.h"
#include "base/thread/worker_thread_pool.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filter_registry.h"

namespace brisel_mobile_tamm::filtering::filterchain {
namespace {

using base::image::ImageDataWrapper;
using base::opengles2::DeleteTexture;
using base::thread::WorkerThreadPool;
using filter::FilterInfo;
using filter::FilterRegistry;
using filter::RenderContext;
using filter::TileInfo;

constexpr int32_t kAutoEnhance = 18;
constexpr int32_t kFrames = 17;
constexpr int32_t kGeometryStep = 20;  // what progress calls cropping and straightening
constexpr int32_t kChainFinished = 1000;
constexpr int kPreviewSide = 512;
constexpr int kTileSide = 1024;
constexpr int kLeastTileSide = 16;

bool NeedsPreview(const FilterInfo& info) { return info.flags.needsPreviewImage || info.flags.needsPreviewTexture; }

// An auto-enhance edit whose level was never set leaves the picture alone.
bool DrawsNothing(const FilterParameter& parameter) {
  return parameter.GetFilterType() == kAutoEnhance && parameter.GetParameterInt(12) == 0;
}

// The picture must go through auto-enhance whole, so the geometry waits until then.
bool GeometryFollowsFirstNode(const FilterChain& chain) {
  return !chain.empty() && chain.parameter(0).GetFilterType() == kAutoEnhance;
}

std::unique_ptr<ImageDataWrapper> PreviewOf(const FilterChainNode& node, const ImageDataWrapper& image) {
  return node.previewLayer ? node.previewLayer->View() : base::image::ScaleImageToFit(image, kPreviewSide);
}

// What is left of a side after whole tiles must not be too thin to draw: the last one then begins earlier.
struct Span {
  int start, length, skip;
};

std::vector<Span> Split(int side) {
  std::vector<Span> spans;
  for (int start = 0; start < side; start += kTileSide) {
    const int length = std::min(kTileSide, side - start);
    const int skip = side >= kLeastTileSide ? std::max(kLeastTileSide - length, 0) : 0;
    spans.push_back({start - skip, length + skip, skip});
  }
  return spans;
}

uint32_t Upload(const ImageDataWrapper& image, const TileInfo& tile) {
  const auto pixels = base::image::CropImage(image, {tile.x, tile.y, tile.width, tile.height});
  return base::opengles2::CreateTextureFromPixels(tile.width, tile.height, GL_NEAREST, GL_RGBA, GL_CLAMP_TO_EDGE,
                                                  pixels->data());
}

void ReadBack(const base::opengles2::OffscreenRenderer& target, const TileInfo& tile, ImageDataWrapper* image) {
  // Pixels that a neighbour covers too are left to it: it may still have to take them from the image.
  if (tile.width == image->width() && tile.rowSkip == 0 && image->IsPacked()) {
    target.ReadPixels(image->RowPointer(tile.y));
    return;
  }
  ImageDataWrapper pixels(tile.width, tile.height);
  target.ReadPixels(pixels.data());
  const int columns = tile.width - tile.columnSkip;
  for (int y = tile.rowSkip; y < tile.height; ++y) {
    std::memcpy(image->PixelPointer(tile.x + tile.columnSkip, tile.y + y), pixels.PixelPointer(tile.columnSkip, y),
                size_t{4} * columns);
  }
}

class ScopedRenderScaleMode {
 public:
  explicit ScopedRenderScaleMode(int mode) { filter::SetRenderScaleMode(mode); }
  ~ScopedRenderScaleMode() { filter::ResetRenderScaleMode(); }
};

}  // namespace

std::vector<TileInfo> ComputeTiles(int width, int height) {
  std::vector<TileInfo> tiles;
  for (const Span& column : Split(width)) {
    for (const Span& row : Split(height)) {
      TileInfo tile;
      tile.x = column.start, tile.width = column.length, tile.columnSkip = column.skip;
      tile.y = row.start, tile.height = row.length, tile.rowSkip = row.skip;
      tiles.push_back(tile);
    }
  }
  return tiles;
}

struct FilterChainRenderer::Progress {
  filter::ApplicationIF* host;
  float total;
  float step = 0;

  void Tell(int32_t type) const { host->OnFilterChainProgressChanged(type, step, total); }
};

FilterChainRenderer::FilterChainRenderer(filter::ApplicationIF* host)
    : context_(base::opengles2::Context::Create()), application_(host) {}

FilterChainRenderer::~FilterChainRenderer() { DropTiles(); }

void FilterChainRenderer::Render(const FilterChain& chain, int render_scale_mode, ImageDataWrapper* image) {
  const ScopedRenderScaleMode mode(render_scale_mode);
  const CropGeometry& geometry = chain.GetGeometry();
  const bool has_geometry = !IsIdentityGeometry(geometry);
  Progress progress{&application_, static_cast<float>(chain.size() + has_geometry)};

  if (has_geometry && !GeometryFollowsFirstNode(chain)) ApplyGeometry(geometry, progress, image);

  for (size_t i = 0; i < chain.size(); ++i) {
    // A frame's style is fitted to the photo, not to what the edits before it made.
    if (chain.parameter(i).GetFilterType() == kFrames) {
      application_.SetPreviewHistogram(base::image::ComputeImageHistogram(*PreviewOf(chain.node(0), *image)));
      break;
    }
  }

  for (size_t i = 0; i < chain.size(); ++i) {
    const int32_t type = chain.parameter(i).GetFilterType();
    progress.Tell(type);
    ++progress.step;
    const FilterInfo* info = FilterRegistry::GetInstance().GetFilterInfo(type);
    if (!info) LOG(ERROR) << "The chain skips an edit of the unknown filter type " << type;
    if (info && !DrawsNothing(chain.parameter(i))) RenderNode(chain, i, *info, image);
    if (i == 0 && has_geometry && GeometryFollowsFirstNode(chain)) ApplyGeometry(geometry, progress, image);
  }
  UpdateImage(image);
  DropTiles();
  progress.step = progress.total;
  progress.Tell(kChainFinished);
}

void FilterChainRenderer::ApplyGeometry(const CropGeometry& geometry, const Progress& progress,
                                        ImageDataWrapper* image) {
  progress.Tell(kGeometryStep);
  const base::image::PixelRect rect = base::image::NormalizedRectToPixelRect(
      {geometry.cropLeft, geometry.cropTop, geometry.cropWidth, geometry.cropHeight}, image->width(), image->height());
  base::image::StraightenImageInPlace(geometry.angle, rect, &WorkerThreadPool::GetInstance(&application_), image);
  DropTiles();
}

void FilterChainRenderer::RenderNode(const FilterChain& chain, size_t index, const FilterInfo& info,
                                     ImageDataWrapper* image) {
  const FilterParameter& parameter = chain.parameter(index);
  RenderContext context;
  context.hundredPercentWidth = context.scaledWidth = image->width();
  context.hundredPercentHeight = context.scaledHeight = image->height();

  const bool makes_preview = NeedsPreview(info) && !chain.node(index).previewLayer;
  if (info.flags.needsImageData || makes_preview) UpdateImage(image);
  application_.SetSourceImage(image);
  std::unique_ptr<ImageDataWrapper> preview;
  if (NeedsPreview(info)) {
    preview = PreviewOf(chain.node(index), *image);
    application_.SetPreviewImage(preview.get());
    context.previewWidth = preview->width();
    context.previewHeight = preview->height();
  }
  if (info.flags.needsPreviewTexture) {
    context.previewSrcTexture = base::opengles2::CreateTextureFromPixels(preview->width(), preview->height(), GL_LINEAR,
                                                                         GL_RGBA, GL_CLAMP_TO_EDGE, preview->data());
  }

  const std::unique_ptr<filter::EmptyFilter> filter =
      FilterRegistry::GetInstance().CreateOffscreenFilter(parameter.GetFilterType(), &application_);
  if (filter) {
    // The first time starts the filter's job, the second takes its result.
    filter->Prepare(parameter, context);
    WorkerThreadPool::GetInstance(&application_).WaitForMainWorker();
    filter->Prepare(parameter, context);

    if (!info.flags.rendersWholeImage) {
      DrawTiles(parameter, context, filter.get(), index + 1 == chain.size(), image);
    } else if (filter->ApplyToImage(image)) {
      DropTiles();
    }
    if (info.resultRect) KeepOnly(info.resultRect(parameter, image->width(), image->height()), image);
  }
  if (context.previewSrcTexture) DeleteTexture(context.previewSrcTexture);
  application_.SetPreviewImage(nullptr);
  application_.SetSourceImage(nullptr);
}

void FilterChainRenderer::DrawTiles(const FilterParameter& parameter, const RenderContext& context,
                                    filter::EmptyFilter* filter, bool is_last, ImageDataWrapper* image) {
  if (tiles_.empty()) tiles_ = ComputeTiles(image->width(), image->height());
  // Backwards, since a last thin tile begins within its neighbour, whose pixels must still be there.
  for (auto tile = tiles_.rbegin(); tile != tiles_.rend(); ++tile) {
    if (!tile->sourceTexture) tile->sourceTexture = Upload(*image, *tile);
    target_.SetSize(tile->width, tile->height);
    filter->RenderImage(parameter, context, *tile, &target_);
    if (is_last) {
      ReadBack(target_, *tile, image);
      DeleteTexture(std::exchange(tile->sourceTexture, 0));
    } else {
      // The result is the next edit's source; its source is drawn over next.
      tile->sourceTexture = target_.ExchangeTexture(tile->sourceTexture);
    }
  }
  image_is_stale_ = !is_last;
}

void FilterChainRenderer::UpdateImage(ImageDataWrapper* image) {
  if (!image_is_stale_) return;
  image_is_stale_ = false;
  for (TileInfo& tile : tiles_) {
    target_.SetSize(tile.width, tile.height);
    const uint32_t spare = target_.ExchangeTexture(tile.sourceTexture);
    ReadBack(target_, tile, image);
    target_.ExchangeTexture(spare);
  }
}

void FilterChainRenderer::KeepOnly(const base::image::PixelRect& rect, ImageDataWrapper* image) {
  if (rect == base::image::PixelRect{0, 0, image->width(), image->height()}) return;
  UpdateImage(image);
  base::image::CropImageInPlace(rect, image);
  DropTiles();
}

void FilterChainRenderer::DropTiles() {
  for (const TileInfo& tile : tiles_) DeleteTexture(tile.sourceTexture);
  tiles_.clear();
}

}  // namespace brisel_mobile_tamm::filtering::filterchain
