#include "filtering/gradedit/grad_edit_job_state.h"

#include "base/port/system.h"
#include "filtering/gradedit/grad_edit_graph.h"
#include "filtering/gradedit/graph_run.h"
#include "filtering/gradedit/parallel_job_processor.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend {

bool GradEditJobState::Build(filter::ApplicationIF* application, int32_t width, int32_t height, int32_t limit,
                             bool keeps_solution) {
  if (!images_.Build(application, width, height, limit)) return false;
  constexpr int32_t kTile = 512;
  graph_ = BuildGradEditGraph(application, base::GetCpuCount(), &views_, keeps_solution, kTile, kTile, images_.photo(),
                              images_.at_most_1200(), images_.at_most_512());
  return true;
}

GradEditJobState::ToneMap GradEditJobState::Compute(const rendering::JobProviderIF& provider,
                                                    const std::vector<filtergraph::GraphParameter>& parameters) {
  for (const auto& parameter : parameters) graph_->PropagateParameter(parameter);
  parallel::ParallelSynchonizedQVXJobProcessor processor(provider.GetApplicationIF());
  return filtergraph::Evaluate(graph_.get(), base::GetCpuCount(), &processor, &provider);
}

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend
