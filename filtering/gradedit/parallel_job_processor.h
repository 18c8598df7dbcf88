#pragma once

#include <vector>

#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend::parallel {

// Runs the jobs side by side on the process's extra workers.
class ParallelSynchonizedQVXJobProcessor : public base::thread::JobProcessor {
 public:
  explicit ParallelSynchonizedQVXJobProcessor(filter::ApplicationIF* application) : application_(application) {}

  void Process(const std::vector<base::thread::Job*>& jobs) override {
    base::thread::WorkerThreadPool::GetInstance(application_).RunParallel(jobs);
  }

 private:
  filter::ApplicationIF* const application_;
};

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::parallel
