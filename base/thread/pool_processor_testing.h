#pragma once

#include <vector>

#include "base/thread/job_processor.h"
#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::base::thread {

// For tests and benchmarks: a processor with workers of its own.
class PoolProcessor : public JobProcessor {
 public:
  void Process(const std::vector<Job*>& jobs) override { pool_.RunParallel(jobs); }

 private:
  WorkerThreadPool pool_{nullptr};
};

}  // namespace brisel_mobile_tamm::base::thread
