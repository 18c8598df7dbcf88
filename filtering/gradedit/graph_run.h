#pragma once

#include <cstdint>
#include <memory>

#include "filtering/gradedit/filter_base2.h"
#include "filtering/rendering/job_provider_if.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph {

// The output of a graph's last node. Only what has changed since the last time runs, and what that needs. At most
// thread_count tiles are handed to the processor at a time. Null, with a log line, if memory is lacking; null also when
// the canceller, which is asked between two steps, wants to stop: the next call goes on from there.
std::shared_ptr<const PixelStorage> Evaluate(FilterBase2* root, int32_t thread_count,
                                             base::thread::JobProcessor* processor,
                                             const rendering::JobProviderIF* canceller = nullptr);

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph
