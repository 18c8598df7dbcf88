#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "filtering/gradedit/filter_base2.h"
#include "filtering/gradedit/grad_edit_image_set.h"
#include "filtering/rendering/job_provider_if.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend {

// What the jobs that make tone maps of one photo hand on to each other: its images, and the graphs of the newest
// preview and of the full size, so that a job computes only what its settings change. On the main worker alone.
class GradEditJobState {
 public:
  using ToneMap = std::shared_ptr<const base::image::imgproc::PixelStorage>;  // bytes, one channel

  GradEditImageSet images;

  // In the size of the photo, or with at most that many pixels a side. Null when it is cancelled or fails.
  ToneMap Compute(const rendering::JobProviderIF& provider, int32_t limit,
                  const std::vector<filtergraph::GraphParameter>& parameters);

  static constexpr int32_t kFullSize = 0;  // as a limit

 private:
  struct Graph {
    int32_t limit = -1;
    filtergraph::ViewRegistry views;
    std::shared_ptr<filtergraph::FilterBase2> root;
  };
  bool Build(filter::ApplicationIF* application, int32_t limit, Graph* graph);

  Graph full_, preview_;
};

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend
