#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "filtering/gradedit/filter_base2.h"
#include "filtering/gradedit/grad_edit_image_set.h"
#include "filtering/rendering/job_provider_if.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend {

// What the jobs that make tone maps of one photo in one size hand on to each other: its images and its graph, so that a
// job computes only what its settings change. For one job at a time.
class GradEditJobState {
 public:
  using ToneMap = std::shared_ptr<const base::image::imgproc::PixelStorage>;  // bytes, one channel

  // For a photo of that size and tone maps with at most that many pixels a side. A kept solution takes memory, and
  // spares most of the work when only the black or the white point changes. False if the host has no photo.
  bool Build(filter::ApplicationIF* application, int32_t width, int32_t height, int32_t limit, bool keeps_solution);

  // Null when it is cancelled or fails.
  ToneMap Compute(const rendering::JobProviderIF& provider, const std::vector<filtergraph::GraphParameter>& parameters);

  const GradEditImageSet& images() const { return images_; }

 private:
  GradEditImageSet images_;
  filtergraph::ViewRegistry views_;
  std::shared_ptr<filtergraph::FilterBase2> graph_;
};

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend
