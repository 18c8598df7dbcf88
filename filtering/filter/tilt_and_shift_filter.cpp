#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "base/opengles2/texture.h"
#include "filtering/filter/curves.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filters.h"
#include "filtering/filter/preview_blur.h"
#include "filtering/filter/shared_state.h"
#include "filtering/transforms/parameter_transforms.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::Texture;

enum Key {
  kBrightness = 0,
  kContrast = 1,
  kSaturation = 2,
  kShape = 3,
  kTransition = 17,
  kAngle = 18,
  kBlur = 19,
  kX = 24,
  kY = 25,
  kInnerX = 201,
  kInnerY = 202,
};

struct State {
  explicit State(ApplicationIF* application)
      : brightness(application, "grunge_curves_256x9x10_pix.png"),
        contrast(application, "curves_3x_contrast.png"),
        blur(application) {}

  const CurvePicture brightness, contrast;
  std::pair<int, int> curve_values;  // that the curve texture was made for
  Texture curve;
  PreviewBlur blur;
};

class TiltAndShiftQVXFilter : public EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  int32_t GetFilterType() const override { return 14; }

  bool Prepare(const FilterParameter& parameter, const RenderContext& context) override {
    state_ = GetSharedState<State>(application_if_, context);
    const auto placed = transforms::TransformParameterToCropSpace(parameter);
    const rendering::UnitCentre center = {placed->GetParameterFloat(kX) / 65535, placed->GetParameterFloat(kY) / 65535};
    const float angle = placed->GetParameterFloat(kAngle) * 1e-6f;
    const bool is_ellipse = placed->GetParameterInt(kShape) > 0;
    const float x = std::max(placed->GetParameterFloat(kInnerX), 1.0f) * 0.005f;
    const float y = std::max(placed->GetParameterFloat(kInnerY), 1.0f) * 0.005f;
    const float blur = std::clamp(placed->GetParameterFloat(kBlur), 0.0f, 100.0f);
    const rendering::Ellipse sharp = {center, is_ellipse ? 4 * x : 10, 4 * y, angle, 4 - blur * 0.04f};
    state_->blur.Update(
        {center.x, center.y, sharp.radius_x, sharp.radius_y, angle, sharp.reach},
        [sharp](const auto& preview, auto* pool) { return rendering::AntBlurElliptical(preview, sharp, pool); });
    UpdateCurve(std::clamp(parameter.GetParameterInt(kBrightness), -100, 100),
                std::clamp(parameter.GetParameterInt(kContrast), -100, 100));

    const float transition = std::max(placed->GetParameterFloat(kTransition), 5.0f) * 0.0025f;
    const float length = std::hypot(x, y), along = 2 * std::max(x, y) / length * transition / length;
    preview_texture_ = context.previewSrcTexture;
    EmptyFilter::Prepare(parameter, context);
    SetUniform("center", center.x, center.y);
    SetUniform("direction", std::cos(angle), std::sin(angle));
    SetUniform("innerRadius", x, y);
    SetUniform("outerRadius", x + x * along, y + y * along);
    SetUniform("transition", transition);
    SetUniform("ellipse", is_ellipse ? 1 : 0);
    SetUniform("saturation", 1 + parameter.GetParameterFloat(kSaturation) * 0.01f);
    return true;
  }

 protected:
  std::string GetFragmentShaderName() const override { return "tilt_and_shift.fsh"; }

  std::vector<TextureBinding> GetTextures(const FilterParameter&) override {
    return {{state_->blur.TextureOr(preview_texture_), Uniform("blurredTexture")},
            {state_->curve.name(), Uniform("curveTexture")}};
  }

 private:
  void UpdateCurve(int brightness, int contrast) {
    if (state_->curve && state_->curve_values == std::pair(brightness, contrast)) return;
    state_->curve_values = {brightness, contrast};
    const int brightness_row = brightness < 0 ? 25 : 15;
    const float lit = std::abs(brightness) * 0.01f, steep = std::abs(contrast) * 0.01f;
    uint8_t steepened[256][4];
    for (int level = 0; level < 256; ++level) steepened[level][0] = state_->contrast.Level(15, level);
    UploadGreyCurve(
        [&](int level) {
          const float value = state_->brightness.Level(brightness_row, level) * lit + level * (1 - lit);
          return SampleByteTableLinear(*steepened, value, 256) * steep + value * (1 - steep);
        },
        &state_->curve);
  }

  std::shared_ptr<State> state_;
  GLuint preview_texture_ = 0;
};

}  // namespace

FilterInfo TiltAndShiftFilterInfo() {
  constexpr float kMost = 2147483648;
  FilterFlags flags;
  flags.needsPreviewImage = flags.needsPreviewTexture = true;
  return {MakeCreateFunction<TiltAndShiftQVXFilter>(), flags,
          FilterParameterDescriptor(14, {{kBlur, 0, 50, 100},
                                         {5, 0, 32767, kMost},  // carried
                                         {kX, 0, 32767, kMost},
                                         {kY, 0, 32767, kMost},
                                         {kTransition, 0, 50, 100},
                                         {kSaturation, -100, 0, 100},
                                         {kContrast, 0, 25, 100},
                                         {kBrightness, -100, 0, 100},
                                         {kShape, 0, 0, 1},
                                         {kAngle, -kMost, 0, kMost},
                                         {kInnerX, 2, 10, 100},
                                         {kInnerY, 2, 10, 100}})};
}

}  // namespace brisel_mobile_tamm::filtering::filter
