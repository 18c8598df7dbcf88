#pragma once

#include <array>
#include <memory>
#include <vector>

#include "base/opengles2/context.h"
#include "filtering/filter/control_points_program.h"
#include "filtering/filter/empty_filter.h"

namespace brisel_mobile_tamm::filtering::filter {

// A point as the shader knows it, but for a photo in its full size.
struct ControlPoint {
  std::array<float, 2> center;  // in hundreds of pixels, as the diameter
  float diameter;
  std::array<float, 3> refColorLABDst;  // the colour under the point
  base::Matrix3x3 AbfactPlus1;          // a colour becomes power( AbfactPlus1 * colour + bfactorMod, bfactorRev )
  float bfactorMod, bfactorRev;
  bool is_selected, shows_mask;

  bool operator==(const ControlPoint& other) const;
};
using ControlPoints = std::vector<ControlPoint>;

class TolvarOffscreenFilter : public EmptyFilter {
 public:
  explicit TolvarOffscreenFilter(const FilterParams& params) : EmptyFilter(params, 0.01f) {}

  int32_t GetFilterType() const override { return FilterType::kControlPoints; }
  bool PrepareOnscreen(const FilterParameter& parameter, const RenderContext& context) override;

 protected:
  std::string GetFragmentShaderSource() const override { return program_.source(); }

  // Those that lie inside the picture; the shader has no room for more than eight.
  ControlPoints ReadPoints(const FilterParameter& parameter, const RenderContext& context);

  // Puts the program in use that draws them.
  void UsePoints(const ControlPoints& points, const FilterParameter& parameter, const RenderContext& context,
                 TolvarProgram::Form form);

  class Photo;
  std::shared_ptr<Photo> photo_;  // points take the colour under them from it

 private:
  TolvarProgram program_;
};

// Can draw points into an image of the preview's size, which then stands for them in every frame.
class TolvarOnScreenFilter : public TolvarOffscreenFilter {
 public:
  explicit TolvarOnScreenFilter(const FilterParams& params);
  ~TolvarOnScreenFilter() override;

  bool PrepareOnscreen(const FilterParameter& parameter, const RenderContext& context) override;

 protected:
  // None is: 8 bits hold neither the weight of two points that lie near each other nor colours above white, and a 100 %
  // view would be as soft as the preview.
  virtual bool IsPrecalculated(const ControlPoint&) const { return false; }

  std::vector<TextureBinding> GetTextures(const FilterParameter& parameter) override;

 private:
  class PrecalculatedImage;

  // For the image alone: the host's context has a framebuffer bound, and settings that we don't know.
  std::unique_ptr<base::opengles2::Context> context_;
  std::unique_ptr<PrecalculatedImage> precalculated_image_;  // none before a point goes into it
};

}  // namespace brisel_mobile_tamm::filtering::filter
