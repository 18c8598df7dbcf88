#pragma once

#include <vector>

#include "base/thread/job.h"

namespace brisel_mobile_tamm::base::thread {

// Runs a list of jobs that stay the caller's.
class JobProcessor {
 public:
  virtual ~JobProcessor() = default;
  virtual void Process(const std::vector<Job*>& jobs) = 0;
};

// One after another, on the calling thread.
class SequentialJobProcessor : public JobProcessor {
 public:
  void Process(const std::vector<Job*>& jobs) override {
    for (Job* job : jobs) job->Run(nullptr);
  }
};

}  // namespace brisel_mobile_tamm::base::thread
