#include <algorithm>
#include <cmath>
#include <utility>

#include "base/opengles2/texture.h"
#include "filtering/filter/background_job.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filters.h"
#include "filtering/filter/local_structure_curves.h"
#include "filtering/filter/shared_state.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::Texture;

enum Key { kSharpening = 15, kStructure = 16 };

std::pair<int, int> ReducedSize(int width, int height) {
  constexpr float kLongest = 2048;
  const int longer = std::max(width, height);
  const float scale = longer <= 2000 ? 0.5f : longer <= 3000 ? 0.4f : 0.33f;
  const float limit = kLongest / longer;
  if (scale > limit) return {std::lround(width * limit), std::max(1L, std::lround(height * limit))};
  return {std::max(1, static_cast<int>(width * scale)), std::max(1, static_cast<int>(height * scale))};
}

struct DetailsPreprocessCPUJob {
  bool Run(const JobProviderIF& provider) {
    ApplicationIF* const application = provider.GetApplicationIF();
    const auto [width, height] = ReducedSize(photo_width, photo_height);
    reduced = application->GetScaledSrcImage(width, height, base::image::ImageDataType_Luma8);
    const auto preview = application->GetSmallPreview();
    if (!reduced || !preview || provider.ShouldCancel()) return false;
    structure.ComputeCurves(provider, *preview, photo_width, photo_height);
    return true;
  }

  int photo_width, photo_height;
  ApplicationIF::Image reduced = nullptr;  // the luminance of the whole picture, made smaller
  LocalStructureCurves structure = {};
};

struct DetailsSharedState {
  explicit DetailsSharedState(ApplicationIF* application) : preprocess(application) {}

  BackgroundJob<DetailsPreprocessCPUJob> preprocess;
  Texture reduced{GL_ALPHA};
  LocalStructureCurves structure;
  Texture structure_texture{GL_ALPHA, GL_CLAMP_TO_EDGE, GL_NEAREST};
};

class DetailsQVXFilter : public EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  int32_t GetFilterType() const override { return FilterType::kDetails; }

  bool PrepareOnscreen(const FilterParameter& parameter, const RenderContext& context) override {
    state_ = GetSharedState<DetailsSharedState>(application_if_, context);
    if (auto done = state_->preprocess.Update({context.hundredPercentWidth, context.hundredPercentHeight})) {
      state_->reduced.Upload(*done->reduced);
      state_->structure = std::move(done->structure);
      state_->structure.CreateTexture(&state_->structure_texture);
    }
    const bool is_ready = static_cast<bool>(state_->reduced);
    EmptyFilter::PrepareOnscreen(parameter, context);
    SetUniform("sharpenStrength", is_ready ? parameter.GetParameterFloat(kSharpening) * 0.015f : 0);
    SetUniform("structureStrength", is_ready ? parameter.GetParameterFloat(kStructure) * 0.01f : 0);
    SetUniform("structureCountTiles", state_->structure.columns, state_->structure.rows);
    SetUniform("structureExtent", state_->structure.extent_x, state_->structure.extent_y);
    return is_ready;
  }

 protected:
  std::string GetFragmentShaderName() const override { return "details.fsh"; }

  std::vector<TextureBinding> GetTextures(const FilterParameter&) override {
    return {{state_->reduced.name(), Uniform("sharpenBlurTexture")},
            {state_->structure_texture.name(), Uniform("structureHistogramTexture")}};
  }

 private:
  std::shared_ptr<DetailsSharedState> state_;
};

}  // namespace

FilterInfo DetailsFilterInfo() {
  FilterFlags flags;
  flags.needsImageData = flags.needsPreviewImage = true;
  return {MakeCreateFunction<DetailsQVXFilter>(), flags,
          FilterParameterDescriptor(FilterType::kDetails, {{kStructure, 0, 0, 100}, {kSharpening, 0, 0, 100}})};
}

}  // namespace brisel_mobile_tamm::filtering::filter
