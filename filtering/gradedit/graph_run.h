#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

#include "filtering/gradedit/filter_base2.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph {

// The output of a graph's last node. Only what has changed since the last time runs, and what that needs. At most
// thread_count tiles are handed to the processor at a time. Null, with a log line, if memory is lacking; null also when
// it is cancelled, which is asked between two steps: the next call goes on from there.
std::shared_ptr<const PixelStorage> Evaluate(FilterBase2* root, int32_t thread_count,
                                             base::thread::JobProcessor* processor,
                                             const std::atomic<bool>* cancelled = nullptr);

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph
