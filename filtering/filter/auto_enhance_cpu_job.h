#pragma once

#include <atomic>
#include <memory>
#include <optional>

#include "base/application_if.h"
#include "brisel/editing/filters/protos/edit_list.pb.h"

namespace brisel_mobile_tamm::filtering::filter {

// The raw resources with which the host has faces found, in the order in which they are asked for.
constexpr const char* kFaceModelNames[] = {"face_finder", "face_landmarks", "face_age", "face_beard", "face_female"};

struct AutoEnhanceResult {
  ApplicationIF::Image image;                                 // none after a failure
  std::optional<brisel_editing_filters::EditList> edit_list;  // when the run found out what it didn't hold before
};

// Enhances the host's picture in the given size, on a worker thread: with the parameters that the edit list stores, or
// else with new ones. Looks for faces if the list doesn't tell about them. Ends soon and without a picture once it is
// cancelled.
//
// Under the flag "mock_cpu_job" it only tints the picture, blue at level 1 and red at level 2, and takes its time.
std::unique_ptr<AutoEnhanceResult> RunAutoEnhanceCpuJob(ApplicationIF* application,
                                                        const brisel_editing_filters::EditList& edit_list, int width,
                                                        int height, const std::atomic<bool>& cancelled);

}  // namespace brisel_mobile_tamm::filtering::filter
