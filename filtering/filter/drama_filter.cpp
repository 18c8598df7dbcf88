#include <algorithm>
#include <cmath>

#include "base/opengles2/texture.h"
#include "filtering/filter/background_job.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filters.h"
#include "filtering/filter/shared_state.h"
#include "filtering/rendering/ant_blur.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::Texture;
using rendering::DramaEnvelopes;

constexpr int kStyles = 6;

struct State {
  explicit State(ApplicationIF* application) : envelopes(application) {}

  BackgroundJob<bool, DramaEnvelopes> envelopes;
  Texture upper_fine{GL_ALPHA}, lower_fine{GL_ALPHA}, upper_coarse{GL_ALPHA}, lower_coarse{GL_ALPHA};
};

// Each mood comes in two grains: the fine envelopes model the light, the coarse ones add grit.
struct Mood {
  float darken, brighten, light, contrast, colour;
};
constexpr Mood kMoods[kStyles / 2] = {
    {2.0f, 2.6f, 1.05f, 0.62f, 1.05f},  // dramatic, natural light
    {1.4f, 2.6f, 1.70f, 0.45f, 1.15f},  // bright and clear
    {2.3f, 2.0f, 0.70f, 0.66f, 0.92f},  // dark and moody
};

std::unique_ptr<DramaEnvelopes> ComputeEnvelopes(ApplicationIF* application, const std::atomic<bool>& cancelled) {
  const auto preview = application->GetPreviewSrcImage(-1, -1, base::image::ImageDataType_RGBA8);
  if (!preview || cancelled) return nullptr;
  return rendering::AntBlurDrama(*preview, &base::thread::WorkerThreadPool::GetInstance(application));
}

class DramaQVXFilter : public EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  int32_t GetFilterType() const override { return 9; }

  bool Prepare(const FilterParameter& parameter, const RenderContext& context) override {
    state_ = GetSharedState<State>(application_if_, context);
    if (const auto maps = state_->envelopes.Update(true, ComputeEnvelopes)) {
      state_->upper_fine.Upload(maps->width, maps->height, maps->upper_fine.data());
      state_->lower_fine.Upload(maps->width, maps->height, maps->lower_fine.data());
      state_->upper_coarse.Upload(maps->width, maps->height, maps->upper_coarse.data());
      state_->lower_coarse.Upload(maps->width, maps->height, maps->lower_coarse.data());
    }
    const bool is_ready = static_cast<bool>(state_->upper_fine);
    EmptyFilter::Prepare(parameter, context);
    SetUniform("strength", is_ready ? std::sqrt(std::max(parameter.GetParameterFloat(12), 0.0f) * 0.01f) : 0);
    SetUniform("saturation", 0.2f + (parameter.GetParameterFloat(2) + 100) * 0.009f);
    const Mood& mood = kMoods[Style(parameter) / 2];
    SetUniform("darken", mood.darken);
    SetUniform("brighten", mood.brighten);
    SetUniform("light", mood.light);
    SetUniform("contrast", mood.contrast);
    SetUniform("colour", mood.colour);
    return is_ready;
  }

 protected:
  std::string GetFragmentShaderName() const override { return "drama.fsh"; }

  std::vector<TextureBinding> GetTextures(const FilterParameter& parameter) override {
    const bool coarse = Style(parameter) % 2 == 1;
    return {{(coarse ? state_->upper_coarse : state_->upper_fine).name(), Uniform("upperEnvelope")},
            {(coarse ? state_->lower_coarse : state_->lower_fine).name(), Uniform("lowerEnvelope")}};
  }

 private:
  static int Style(const FilterParameter& parameter) {
    return std::clamp(parameter.GetParameterInt(3), 0, kStyles - 1);
  }

  std::shared_ptr<State> state_;
};

void ActivatePreset(FilterParameter* parameter, int32_t, int32_t style) { parameter->SetParameterInt(3, style); }

}  // namespace

FilterInfo DramaFilterInfo() {
  FilterFlags flags;
  flags.needsPreviewImage = true;
  return {MakeCreateFunction<DramaQVXFilter>(), flags,
          FilterParameterDescriptor(9, {{12, 0, 90, 100},        // strength
                                        {3, 0, 0, kStyles - 1},  // style
                                        {2, -100, -40, 100}}),   // saturation
          ActivatePreset};
}

}  // namespace brisel_mobile_tamm::filtering::filter
