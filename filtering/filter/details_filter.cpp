#include <algorithm>
#include <cmath>
#include <utility>

#include "base/opengles2/texture.h"
#include "filtering/filter/background_job.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filters.h"
#include "filtering/filter/local_structure.h"
#include "filtering/filter/shared_state.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::Texture;
using Size = std::pair<int, int>;

enum Key { kSharpening = 15, kStructure = 16 };

struct Details {
  ApplicationIF::Image reduced;  // the luminance of the whole picture, made smaller
  LocalStructure structure;
};

struct DetailsSharedState {
  explicit DetailsSharedState(ApplicationIF* application) : details(application) {}

  BackgroundJob<bool, Details> details;
  Texture reduced{GL_ALPHA};
  Texture structure{GL_ALPHA, GL_CLAMP_TO_EDGE, GL_NEAREST};
  LocalStructure structure_size;
};

Size ReducedSize(int width, int height) {
  constexpr float kLongest = 2048;
  const int longer = std::max(width, height);
  const float scale = longer <= 2000 ? 0.5f : longer <= 3000 ? 0.4f : 0.33f;
  const float limit = kLongest / longer;
  if (scale > limit) return {std::lround(width * limit), std::max(1L, std::lround(height * limit))};
  return {std::max(1, static_cast<int>(width * scale)), std::max(1, static_cast<int>(height * scale))};
}

std::unique_ptr<Details> ComputeDetails(ApplicationIF* application, Size full, const std::atomic<bool>& cancelled) {
  const Size size = ReducedSize(full.first, full.second);
  auto reduced = application->GetScaledSrcImage(size.first, size.second, base::image::ImageDataType_Luma8);
  const auto preview = application->GetPreviewSrcImage(-1, -1, base::image::ImageDataType_RGBA8);
  if (!reduced || !preview || cancelled) return nullptr;
  return std::make_unique<Details>(
      Details{std::move(reduced), ComputeLocalStructure(application, *preview, full.first, full.second, cancelled)});
}

class DetailsQVXFilter : public EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  int32_t GetFilterType() const override { return FilterType::kDetails; }

  bool PrepareOnscreen(const FilterParameter& parameter, const RenderContext& context) override {
    state_ = GetSharedState<DetailsSharedState>(application_if_, context);
    const Size full = {context.hundredPercentWidth, context.hundredPercentHeight};
    const std::unique_ptr<Details> result =
        state_->details.Update(true, [full](ApplicationIF* application, const std::atomic<bool>& cancelled) {
          return ComputeDetails(application, full, cancelled);
        });
    if (result) {
      state_->reduced.Upload(*result->reduced);
      const LocalStructure& structure = state_->structure_size = std::move(result->structure);
      state_->structure.Upload(structure.columns * LocalStructure::kBins, structure.rows, structure.curves.data());
    }
    const bool is_ready = static_cast<bool>(state_->reduced);
    EmptyFilter::PrepareOnscreen(parameter, context);
    SetUniform("sharpenStrength", is_ready ? parameter.GetParameterFloat(kSharpening) * 0.015f : 0);
    SetUniform("structureStrength", is_ready ? parameter.GetParameterFloat(kStructure) * 0.01f : 0);
    SetUniform("structureCountTiles", state_->structure_size.columns, state_->structure_size.rows);
    SetUniform("structureExtent", state_->structure_size.extent_x, state_->structure_size.extent_y);
    return is_ready;
  }

 protected:
  std::string GetFragmentShaderName() const override { return "details.fsh"; }

  std::vector<TextureBinding> GetTextures(const FilterParameter&) override {
    return {{state_->reduced.name(), Uniform("sharpenBlurTexture")},
            {state_->structure.name(), Uniform("structureHistogramTexture")}};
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
