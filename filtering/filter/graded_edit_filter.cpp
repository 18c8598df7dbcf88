#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <utility>

#include "base/opengles2/device.h"
#include "base/opengles2/texture.h"
#include "filtering/filter/background_job.h"
#include "filtering/filter/curves.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filters.h"
#include "filtering/filter/shared_state.h"
#include "filtering/gradedit/tone_map.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::Texture;
using gradedit::FloatImage;
using gradedit::ToneMap;
using gradedit::ToneMapSettings;

constexpr int kPresets = 4;

enum Key {
  kBrightness = 0,
  kSaturation = 2,
  kPreset = 3,
  kStrength = 12,
  kAlpha = 650,
  kBeta = 651,
  kBlackpoint = 652,
  kWhitepoint = 653,
  kSmoothing = 654,
};

using Sliders = std::array<int, 5>;  // of alpha, beta, black point, white point, smoothing

using Inputs = std::pair<Sliders, int>;  // and the longer side of the tone map

struct State {
  explicit State(ApplicationIF* application)
      : brightness(application, "brightnesscurves8bit_256_201.png"), tone_map(application) {}

  const CurvePicture brightness;
  int curve_value = 0;
  Texture curve;
  // The photo's, fetched once for the jobs that follow each other on the main worker.
  const std::shared_ptr<FloatImage> luma = std::make_shared<FloatImage>();
  BackgroundJob<Inputs, ToneMap> tone_map;
  Texture map{GL_ALPHA};
};

// A slider's value at its start, middle and end, with straight lines between them.
float Between(float t, const float (&values)[3]) {
  t = std::clamp(t, 0.0f, 1.0f) * 2;
  return t < 1 ? values[0] + (values[1] - values[0]) * t : values[1] + (values[2] - values[1]) * (t - 1);
}

ToneMapSettings SettingsOf(const Sliders& sliders) {
  const auto [alpha, beta, blackpoint, whitepoint, smoothing] = sliders;
  ToneMapSettings settings;
  settings.blackpoint = Between(blackpoint * 0.01f, {0.025f, 0.001f, 0});
  settings.whitepoint = Between(whitepoint * 0.01f, {1, 0.999f, 0.975f});
  settings.alpha = Between(alpha * 0.01f, {4, 0.65f, 0.01f});
  settings.beta = Between(beta * 0.01f, {0.9f, 0.875f, 0.55f});
  settings.smoothen_clamp = Between(smoothing * 0.01f, {0, 0.0075f, 0.01f});
  settings.smoothen_weight = Between(smoothing * 0.01f, {0, 0.525f, 0.65f});
  settings.blur_taps = static_cast<int>(Between(smoothing * 0.01f, {1, 9, 15}));
  return settings;
}

FloatImage FetchLuma(ApplicationIF* application, int width, int height, int limit) {
  constexpr double kMostPixels = 8'000'000;
  const double scale = std::min({1.0, std::sqrt(kMostPixels / (double{1} * width * height)),
                                 static_cast<double>(limit) / std::max(width, height)});
  const auto image =
      application->GetScaledSrcImage(std::max(1L, std::lround(width * scale)),
                                     std::max(1L, std::lround(height * scale)), base::image::ImageDataType_Luma8);
  if (!image) return FloatImage();
  return gradedit::FromLuma(*image, &base::thread::WorkerThreadPool::GetInstance(application));
}

void ApplyPreset(FilterParameter* parameter, int32_t, int32_t preset) {
  constexpr int kKeys[] = {kAlpha, kBeta, kWhitepoint, kBlackpoint, kSmoothing};
  constexpr int kValues[kPresets][5] = {
      {50, 60, 50, 50, 50}, {45, 45, 50, 50, 100}, {50, 60, 0, 100, 45}, {50, 75, 50, 50, 80}};
  parameter->SetParameterInt(kPreset, preset);
  for (int i = 0; i < 5; ++i) {
    parameter->SetParameterInt(kKeys[i], preset >= 0 && preset < kPresets ? kValues[preset][i] : 0);
  }
}

class GradEditQVXFilter : public EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  int32_t GetFilterType() const override { return 100; }

  bool Prepare(const FilterParameter& parameter, const RenderContext& context) override {
    state_ = GetSharedState<State>(application_if_, context);
    // Presets differ in more than the five keys that they set.
    constexpr int kOffsets[kPresets][3] = {{0, 0, 0}, {0, -10, -10}, {-15, -15, 0}, {-10, -30, 0}};
    const auto [brightness, saturation, strength] =
        kOffsets[std::clamp(parameter.GetParameterInt(kPreset), 0, kPresets - 1)];
    const auto slider = [&](int32_t key, int offset, int least) {
      return std::clamp(std::clamp(parameter.GetParameterInt(key), -100, 100) + offset, least, 100);
    };
    UpdateMap(parameter, context);
    UpdateCurve(slider(kBrightness, brightness, -100));

    const bool is_ready = static_cast<bool>(state_->map);
    EmptyFilter::Prepare(parameter, context);
    SetUniform("bypass", is_ready ? 0 : 1);
    SetUniform("strength", slider(kStrength, strength, 0) * 0.01f);
    SetUniform("saturation", Between((slider(kSaturation, saturation, -100) + 100) * 0.005f, {0, 1.35f, 3.5f}));
    return is_ready;
  }

  int32_t ContextAction(FilterParameter* parameter, int32_t action) override {
    if (action != 6) return 0;
    ApplyPreset(parameter, kPreset, parameter->GetParameterInt(kPreset));
    return 1;
  }

 protected:
  std::string GetFragmentShaderName() const override { return "graded_edit.fsh"; }

  std::vector<TextureBinding> GetTextures(const FilterParameter&) override {
    return {{state_->map.name(), Uniform("toneMap")}, {state_->curve.name(), Uniform("curveTexture")}};
  }

 private:
  void UpdateMap(const FilterParameter& parameter, const RenderContext& context) {
    const int mode = GetRenderScaleMode(), width = context.hundredPercentWidth, height = context.hundredPercentHeight;
    const int full = std::min(base::opengles2::GetMaxTextureSize(), std::max(width, height));
    const int preview = std::max({context.scaledWidth, context.scaledHeight, 1200});
    const int side = mode == kRenderScaleSmall ? 256 : mode == kRenderScalePreview ? std::min(preview, full) : full;
    const Sliders sliders = {parameter.GetParameterInt(kAlpha), parameter.GetParameterInt(kBeta),
                             parameter.GetParameterInt(kBlackpoint), parameter.GetParameterInt(kWhitepoint),
                             parameter.GetParameterInt(kSmoothing)};
    const auto map = state_->tone_map.Update(
        {sliders, side},
        [=, luma = state_->luma](ApplicationIF* application,
                                 const std::atomic<bool>& cancelled) -> std::unique_ptr<ToneMap> {
          auto& pool = base::thread::WorkerThreadPool::GetInstance(application);
          if (luma->values.empty()) *luma = FetchLuma(application, width, height, full);
          if (luma->values.empty() || cancelled) return nullptr;
          application->OnPreviewProgressChanged(0, 1);
          const auto compute = [&](const FloatImage& image) {
            return gradedit::ComputeToneMap(image, SettingsOf(sliders), cancelled, &pool);
          };
          const bool fits = std::max(luma->width, luma->height) <= side;
          auto computed =
              std::make_unique<ToneMap>(fits ? compute(*luma) : compute(gradedit::FitInto(*luma, side, &pool)));
          application->OnPreviewProgressChanged(1, 1);
          return computed;
        });
    if (map && !map->levels.empty()) state_->map.Upload(map->width, map->height, map->levels.data());
  }

  void UpdateCurve(int brightness) {
    if (state_->curve && state_->curve_value == brightness) return;
    state_->curve_value = brightness;
    const int row = state_->brightness.NearestRowOfSlider(brightness);
    UploadGreyCurve([&](int level) { return state_->brightness.Level(row, level); }, &state_->curve);
  }

  std::shared_ptr<State> state_;
};

}  // namespace

FilterInfo GradEditFilterInfo() {
  FilterFlags flags;
  flags.needsImageData = true;
  return {MakeCreateFunction<GradEditQVXFilter>(), flags,
          FilterParameterDescriptor(100, {{kBrightness, -100, 0, 100},
                                          {kStrength, 0, 75, 100},
                                          {kSaturation, -100, 0, 100},
                                          {kSmoothing, 0, 50, 100},
                                          {kAlpha, 0, 50, 100},
                                          {kBeta, 0, 60, 100},
                                          {kBlackpoint, 0, 50, 100},
                                          {kWhitepoint, 0, 50, 100},
                                          {kPreset, 0, 0, kPresets - 1}}),
          ApplyPreset};
}

}  // namespace brisel_mobile_tamm::filtering::filter
