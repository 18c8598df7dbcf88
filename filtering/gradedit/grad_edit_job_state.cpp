#include "filtering/gradedit/grad_edit_job_state.h"

#include "base/port/system.h"
#include "filtering/gradedit/grad_edit_graph.h"
#include "filtering/gradedit/graph_run.h"
#include "filtering/gradedit/parallel_job_processor.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend {

GradEditJobState::ToneMap GradEditJobState::Compute(const rendering::JobProviderIF& provider, int32_t limit,
                                                    const std::vector<filtergraph::GraphParameter>& parameters) {
  filter::ApplicationIF* const application = provider.GetApplicationIF();
  Graph& graph = limit == kFullSize ? full_ : preview_;
  if (graph.limit != limit && !Build(application, limit, &graph)) return nullptr;
  for (const auto& parameter : parameters) graph.root->PropagateParameter(parameter);
  parallel::ParallelSynchonizedQVXJobProcessor processor(application);
  return filtergraph::Evaluate(graph.root.get(), base::GetCpuCount(), &processor, &provider);
}

bool GradEditJobState::Build(filter::ApplicationIF* application, int32_t limit, Graph* graph) {
  const bool is_full = limit == kFullSize;
  const auto photo = is_full ? images.full() : GradEditImageSet::FitInto(application, images.full(), limit);
  if (!photo) return false;
  constexpr int32_t kTile = 512;
  // Only previews follow a finger: in full size the solution would take four times the photo's memory.
  graph->root = BuildGradEditGraph(application, base::GetCpuCount(), &graph->views, !is_full, kTile, kTile, photo,
                                   images.at_most_1200(), images.at_most_512());
  graph->limit = limit;
  return true;
}

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend
