#include <algorithm>
#include <array>
#include <cmath>

#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filters.h"
#include "filtering/filter/shared_state.h"
#include "filtering/transforms/parameter_transforms.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::Matrix3x3;

constexpr size_t kMostPoints = 8;  // as many as the shader has room for

enum Key {
  kBrightness = 0,
  kContrast = 1,
  kSaturation = 2,
  kSize = 4,
  kWarmth = 11,
  kShowsMask = 202,
  kIsSelected = 203,
  kX = 501,
  kY = 502,
};

struct State {
  explicit State(ApplicationIF*) {}

  ApplicationIF::Image source;  // points take the colour under them from it
};

// How much red, green and blue a colour turned to that hue has, as 1024ths.
std::array<double, 3> HueWeights(const std::array<double, 3>& degrees) {
  std::array<double, 3> weights;
  for (int i = 0; i < 3; ++i) {
    const double turns = degrees[i] / 360;
    weights[i] = std::max((std::abs(2 * (turns - std::floor(turns)) - 1) - 0.33333334) * 1536, 0.0);
  }
  return weights;
}

// Column by column, as shaders take it.
Matrix3x3 ColourMatrix(float saturation, float warmth, float contrast) {
  float more = saturation;
  if (more > 75) {
    more = 4 * more - 200;
  } else if (more > 50) {
    more = 2 * more - 50;
  }
  constexpr float kWarm[3] = {0.0025f, 0.0005f, -0.0025f};
  const std::array<double, 3> angles[3] = {{360, 480, 240}, {240, 360, 480}, {480, 240, 360}};
  Matrix3x3 matrix;
  for (int row = 0; row < 3; ++row) {
    const std::array<double, 3> hues = HueWeights(angles[row]);
    for (int column = 0; column < 3; ++column) {
      matrix[3 * column + row] = static_cast<float>(((hues[column] - 350) * (1 + more * 0.01f) + 350) *
                                                    (1 + kWarm[column] * warmth) / 1024 * (1 + 0.01f * contrast));
    }
  }
  return matrix;
}

class TolvarFilter : public EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  int32_t GetFilterType() const override { return 3; }

  bool Prepare(const FilterParameter& parameter, const RenderContext& context) override {
    state_ = GetSharedState<State>(application_if_, context);
    EmptyFilter::Prepare(parameter, context);
    const auto placed = transforms::TransformParameterToCropSpace(parameter);
    size_t count = 0;
    for (const auto& point : placed->GetSubParameters()) {
      const float x = point->GetParameterFloat(kX), y = point->GetParameterFloat(kY);
      const bool is_inside = x >= 0 && x < 1 && y >= 0 && y < 1;
      if (is_inside && count < kMostPoints && HasSource()) SetPoint(*point, context, count++);
    }
    SetUniform("pointCount", count);
    return true;
  }

 protected:
  std::string GetFragmentShaderName() const override { return "control_points.fsh"; }

 private:
  bool HasSource() {
    if (!state_->source) {
      state_->source = application_if_->GetScaledSrcImage(-1, -1, base::image::ImageDataType_RGBA8);
    }
    return state_->source && state_->source->width() > 0;
  }

  std::array<float, 3> ColourAt(float x, float y) const {
    const base::image::ImageDataWrapper& image = *state_->source;
    const uint8_t* pixel = image.PixelPointer(std::min<int>(std::lround(x * image.width()), image.width() - 1),
                                              std::min<int>(std::lround(y * image.height()), image.height() - 1));
    return {pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f};
  }

  int PointUniform(const char* name, size_t index) const {
    return Uniform((std::string(name) + "[" + std::to_string(index) + "]").c_str());
  }

  void SetPoint(const FilterParameter& point, const RenderContext& context, size_t index) const {
    const float x = point.GetParameterFloat(kX), y = point.GetParameterFloat(kY);
    const float width = context.hundredPercentWidth, height = context.hundredPercentHeight;
    const float longer = std::max(width, height);
    const float brightness = std::clamp(point.GetParameterFloat(kBrightness) * 0.5f, -100.0f, 100.0f) * 0.01f;
    const float contrast = std::clamp(point.GetParameterFloat(kContrast), -100.0f, 100.0f);
    const std::array<float, 3> c = ColourAt(x, y);

    Matrix3x3 colour = ColourMatrix(std::clamp(point.GetParameterFloat(kSaturation), -100.0f, 100.0f),
                                    std::clamp(point.GetParameterFloat(kWarmth), -100.0f, 100.0f), contrast);
    for (float& element : colour) element *= 1 + brightness;
    const float offset = -(0.3f * c[0] + 0.59f * c[1] + 0.11f * c[2]) * 0.01f * contrast * (1 + brightness);
    const bool shows_mask = point.GetParameterInt(kShowsMask) != 0 && point.GetParameterInt(kIsSelected) != 0;

    glUniform2f(PointUniform("center", index), x * width / longer, y * height / longer);
    glUniform1f(PointUniform("diameter", index), std::max(point.GetParameterFloat(kSize), 0.01f) * 2e-4f);
    // The same turn as difference() in the shader.
    glUniform3f(PointUniform("reference", index), 84.84f * (0.299f * c[0] + 0.587f * c[1] + 0.144f * c[2]),
                339.36f * (-0.169f * c[0] - 0.331f * c[1] + 0.5f * c[2]),
                169.68f * (0.5f * c[0] - 0.419f * c[1] - 0.081f * c[2]));
    glUniformMatrix3fv(PointUniform("colour", index), 1, GL_FALSE, colour.data());
    glUniform1f(PointUniform("offset", index), offset);
    glUniform1f(PointUniform("exponent", index), 1 - 0.5f * brightness);
    glUniform1f(PointUniform("mask", index), shows_mask);
  }

  std::shared_ptr<State> state_;
};

}  // namespace

FilterInfo TolvarFilterInfo() {
  FilterFlags flags;
  flags.needsImageData = true;
  FilterInfo info = {MakeCreateFunction<TolvarFilter>(), flags, FilterParameterDescriptor(3, {})};
  info.subDescriptors = {FilterParameterDescriptor(300, {{kBrightness, -100, 0, 100},
                                                         {kContrast, -100, 0, 100},
                                                         {kSaturation, -100, 0, 100},
                                                         {kWarmth, -100, 0, 100},
                                                         {kX, 0, 0, 1},
                                                         {kY, 0, 0, 1},
                                                         {kSize, 1, 50, 100},
                                                         {kShowsMask, 0, 0, 1},
                                                         {kIsSelected, 0, 0, 1}})};
  return info;
}

}  // namespace brisel_mobile_tamm::filtering::filter
