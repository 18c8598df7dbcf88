#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/opengles2/context.h"
#include "base/opengles2/offscreen_renderer.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/render_context.h"
#include "filtering/filterchain/filter_chain.h"
#include "filtering/filterchain/filterchain_renderer_application_if.h"

namespace brisel_mobile_tamm::filtering::filterchain {

// Renders chains of edits onto pictures in memory, in a GL context of its own; the caller's context is current again
// when the renderer ends.
class FilterChainRenderer {
 public:
  explicit FilterChainRenderer(filter::ApplicationIF* host,
                               const filter::FilterRegistry& registry = filter::FilterRegistry::GetInstance());
  ~FilterChainRenderer();

  bool IsValid() const { return context_->IsValid(); }

  // Crops and straightens the RGBA image, then applies each edit in order, and tells the host of every step. The image
  // may change its size. Answers the chain with what the filters wrote into their parameters.
  std::unique_ptr<FilterChain> Render(const FilterChain& chain, int render_scale_mode,
                                      base::image::ImageDataWrapper* image);

 private:
  struct Progress;

  void ApplyGeometryStep(const CropGeometry& geometry, const Progress& progress, base::image::ImageDataWrapper* image);
  void RenderNode(const FilterChain& chain, size_t index, const filter::FilterInfo& info, FilterParameter* result,
                  base::image::ImageDataWrapper* image);
  void RenderTiles(const FilterParameter& parameter, const filter::RenderContext& context, filter::EmptyFilter* filter,
                   bool is_last, base::image::ImageDataWrapper* image);
  void DrawInStrips(int width, int height, const std::function<void()>& draw);
  void UpdateImage(base::image::ImageDataWrapper* image);
  void KeepOnly(const base::image::PixelRect& rect, base::image::ImageDataWrapper* image);
  void DropTiles();

  const base::opengles2::ScopedContextRestorer callers_context_;
  const std::unique_ptr<base::opengles2::Context> context_;
  base::opengles2::OffscreenRendererTexture target_;
  const filter::FilterRegistry& registry_;
  FilterchainRendererApplicationIF application_;

  // The picture as the next edit finds it: each tile's texture, or none where it is still to be taken from the image.
  std::vector<filter::TileInfo> tiles_;
  int tile_border_ = 0;          // that the edits of the chain need together
  bool image_is_stale_ = false;  // the tiles are newer; pixels are read back only where something needs them

  // Rows that the GPU draws at a time, a millisecond or two: a live frame of another thread waits for no more.
  int strip_height_ = 128;
};

// The parts in which a picture is drawn, so that a large one needs no large textures. Each has a border in common with
// its neighbours.
std::vector<filter::TileInfo> ComputeTiles(int width, int height, int border = 0);

}  // namespace brisel_mobile_tamm::filtering::filterchain
