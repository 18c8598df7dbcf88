#include "filtering/gradedit/grad_edit_graph.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/image/imgproc/conv_pyramid.h"
#include "filtering/gradedit/graph_filters.h"
#include "filtering/gradedit/parallel_job_processor.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph {
namespace {

using Node = std::shared_ptr<FilterBase2>;

template <class Filter, class... Arguments>
Node MakeNode(const std::vector<Node>& inputs, Arguments&&... arguments) {
  auto node = std::make_shared<Filter>(std::forward<Arguments>(arguments)...);
  for (size_t i = 0; i < inputs.size(); ++i) node->SetInput(i, inputs[i]);
  return node;
}

}  // namespace

Node BuildGradEditGraph(filter::ApplicationIF* application, int32_t thread_count, ViewRegistry* views,
                        bool keeps_solution, int32_t tile_width, int32_t tile_height,
                        std::shared_ptr<PixelStorage> photo, std::shared_ptr<PixelStorage> photo_1200,
                        std::shared_ptr<PixelStorage> photo_512, GradEditMode mode) {
  using namespace filters;
  using namespace filters::gradedit;
  const auto prepare = [&](const Node& source, bool as_float) {
    return MakeNode<PrepareGrayscaleSourceFilter>({source}, views, false, tile_width, tile_height, 1, as_float);
  };
  const auto blur = [&](const Node& source, BlurFilter::Direction direction) {
    return MakeNode<BlurFilter>({source}, views, false, tile_width, tile_height, direction);
  };
  const bool is_large = std::max(photo->columns(), photo->rows()) > std::max(photo_1200->columns(), photo_1200->rows());
  const Node source = MakeNode<ImageSourceFilter>({}, views, std::move(photo));
  const Node source_1200 = MakeNode<ImageSourceFilter>({}, views, std::move(photo_1200));
  const Node source_512 = MakeNode<ImageSourceFilter>({}, views, std::move(photo_512));

  const Node attenuation = MakeNode<GradAttenuationFilter>({prepare(source_1200, false)}, views, false);
  const Node blurred = blur(blur(prepare(source_512, true), BlurFilter::kHorizontal), BlurFilter::kVertical);

  const base::image::imgproc::ConvPyrParamsGradInt params;
  const int32_t kernel = static_cast<int32_t>(std::max(params.h1.size(), params.g.size()));
  const int32_t margin = kernel + kernel / 2;
  const auto set_up = [&](const Node& image) {
    return MakeNode<SetupPoissonFilter>({prepare(image, false), attenuation, blurred}, views, false, tile_width,
                                        tile_height, margin);
  };
  const auto solve = [&](const std::vector<Node>& inputs) {
    // With the margin that the photo has got.
    return MakeNode<SolvePoissonFilter>(inputs, views, keeps_solution, params, margin + 1, inputs.size());
  };
  const Node shown = solve({set_up(is_large ? source_1200 : source)});
  const Node solution = is_large ? solve({set_up(source), shown}) : shown;
  const Node tone_map = MakeNode<AdjustBlackWhiteFilter>({solution, source, shown}, views, false);
  if (application) {
    for (const Node& node : {attenuation, shown, solution, tone_map}) {
      node->SetJobProcessor(std::make_unique<parallel::ParallelSynchonizedQVXJobProcessor>(application), thread_count);
    }
  }
  return mode == GradEditMode::kToneMap ? tone_map : mode == GradEditMode::kSolution ? solution : nullptr;
}

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph
