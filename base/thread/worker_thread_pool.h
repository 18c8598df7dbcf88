#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <type_traits>
#include <vector>

#include "base/application_if.h"
#include "base/thread/worker_thread.h"

namespace brisel_mobile_tamm::base::thread {

// The process's workers: a main worker for the jobs of filters, and extra workers that share the passes of one job.
// They are made when they are first needed.
class WorkerThreadPool {
 public:
  // Its workers are attached to the Java VM of the first application interface. It lives as long as the process.
  static WorkerThreadPool& GetInstance(filtering::filter::ApplicationIF* application);

  explicit WorkerThreadPool(JavaVM* vm) : vm_(vm) {}
  ~WorkerThreadPool() { EndWorkers(); }

  void PostJob(std::unique_ptr<Job> job, void* argument) { ReplaceMainJob(std::move(job), argument); }
  // The caller decides about the displaced job.
  std::unique_ptr<Job> ReplaceMainJob(std::unique_ptr<Job> job, void* argument);
  void WaitForMainWorker();

  // Runs the jobs side by side, on the calling thread and on others, and returns when all are done. It waits for no
  // thread that a busy machine keeps from running, so a job can't count on another's having begun. They stay the
  // caller's. Any thread may call it, also from within a job; no caller waits for the passes of others.
  void RunParallel(const std::vector<Job*>& jobs);

  // For jobs that stand in a vector by value.
  template <class AnyJob, class = std::enable_if_t<std::is_base_of_v<Job, AnyJob>>>
  void RunParallel(std::vector<AnyJob>& jobs) {
    std::vector<Job*> pointers;
    for (AnyJob& job : jobs) pointers.push_back(&job);
    RunParallel(pointers);
  }

  // Splits 0 to size among the device's cores and runs band( first, end ) for each part side by side.
  void RunBands(int size, const std::function<void(int, int)>& band);

  // Waits for the main worker and ends all that are idle then. Passes that run keep theirs.
  void EndWorkers();

 private:
  JavaVM* const vm_;
  std::mutex mutex_;
  std::vector<std::unique_ptr<WorkerThread>> idle_workers_;  // extra ones
  std::shared_ptr<WorkerThread> main_worker_;
};

// Ends the workers of the process-wide pool.
void ShutDownWorkerThreadPool();

}  // namespace brisel_mobile_tamm::base::thread
