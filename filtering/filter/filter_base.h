#pragma once

#include <cstdint>

#include "base/image/imagedata_wrapper.h"
#include "base/math/matrix3x3.h"
#include "filtering/filter/render_context.h"
#include "filtering/filterchain/filter_parameter.h"

namespace brisel_mobile_tamm::base::opengles2 {
class OffscreenRenderer;
}

namespace brisel_mobile_tamm::filtering::filter {

using filterchain::FilterParameter;

class FilterBase {
 public:
  virtual ~FilterBase() = default;

  virtual void SetupShaderProgram() {}
  virtual int32_t GetFilterType() const = 0;

  // Forgets what was computed of the picture, which is now another.
  virtual void InvalidateCache() {}

  // Non-zero when the parameter set was changed. 0, 2, 4 and 5 shuffle the retro filter, 6 applies the preset held in
  // key 3, 8 follows each on-screen tile and each chain node.
  virtual int32_t ContextAction(FilterParameter*, int32_t /*action*/) { return 0; }
};

// Draws tiles into the framebuffer that is bound.
class OnscreenFilter : public virtual FilterBase {
 public:
  // False while a result that the filter needs is still being computed.
  virtual bool PrepareOnscreen(const FilterParameter& parameter, const RenderContext& context) = 0;
  virtual void RenderTile(const FilterParameter& parameter, const RenderContext& context, const TileInfo& tile,
                          int target_width, int target_height, int x, int y, int width, int height) = 0;
};

class OffscreenFilter : public virtual FilterBase {
 public:
  virtual void PrepareOffscreen(const FilterParameter& parameter, const RenderContext& context) = 0;
  virtual void RenderImage(const FilterParameter& parameter, const RenderContext& context, const TileInfo& tile,
                           base::opengles2::OffscreenRenderer* target) = 0;
  virtual void RenderTexture(const FilterParameter& parameter, uint32_t texture, int width, int height,
                             base::opengles2::OffscreenRenderer* target, const base::Matrix3x3* matrix) = 0;

  // For filters that take the whole image at once instead of being drawn. False leaves the image as it was.
  virtual bool ApplyToImage(base::image::ImageDataWrapper*) { return false; }
};

}  // namespace brisel_mobile_tamm::filtering::filter
