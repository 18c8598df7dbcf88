#pragma once

#include <memory>

#include "base/opengles2/gl_testing.h"
#include "base/thread/worker_thread_pool.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/fake_application_if.h"

// For tests of filters: what one makes of a small picture on the real GL.
namespace brisel_mobile_tamm::filtering::filter {

inline RenderContext ContextOf(int width, int height) {
  RenderContext context;
  context.hundredPercentWidth = context.scaledWidth = context.previewWidth = width;
  context.hundredPercentHeight = context.scaledHeight = context.previewHeight = height;
  return context;
}

// Into a target of the picture's size.
inline base::opengles2::Pixels Draw(EmptyFilter* filter, const FilterParameter& parameter,
                                    const base::opengles2::Pixels& pixels, int width, int height) {
  RenderContext context = ContextOf(width, height);
  TileInfo tile;
  tile.width = width;
  tile.height = height;
  tile.sourceTexture = context.previewSrcTexture = base::opengles2::TextureOf(pixels, width, height);
  filter->PrepareOffscreen(parameter, context);
  base::opengles2::OffscreenRendererRenderBuffer target;
  target.SetSize(width, height);
  filter->RenderImage(parameter, context, tile, &target);
  base::opengles2::DeleteTexture(tile.sourceTexture);
  return base::opengles2::ReadBack(target);
}

}  // namespace brisel_mobile_tamm::filtering::filter
