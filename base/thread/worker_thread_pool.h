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
class WorkerThreadPool {
 public:
  // Made on first use, with workers attached to the Java VM of that application interface.
  static WorkerThreadPool& GetInstance(filtering::filter::ApplicationIF* application);

  explicit WorkerThreadPool(JavaVM* vm) : vm_(vm), main_worker_(vm) {}
  ~WorkerThreadPool() { WaitForMainWorker(); }

  void PostJob(std::unique_ptr<Job> job, void* argument) { main_worker_.Post(std::move(job), argument); }
  // The caller decides about the displaced job.
  std::unique_ptr<Job> ReplaceMainJob(std::unique_ptr<Job> job, void* argument) {
    return main_worker_.SetJob(std::move(job), argument);
  }
  void WaitForMainWorker() { main_worker_.WaitIdle(); }

  // Runs the jobs side by side, one of them on the calling thread, and returns when all are done. The jobs stay the
  // caller's. Any thread may call it, the main worker included; passes of several callers follow each other. A job that
  // shares its pass with others can't start a pass of its own; one that is alone can.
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

 private:
  JavaVM* const vm_;
  std::mutex extra_workers_mutex_;  // held for a whole pass
  std::vector<std::unique_ptr<WorkerThread>> extra_workers_;
  WorkerThread main_worker_;
};

// Ends the process-wide pool; the next GetInstance makes a new one.
void ShutDownWorkerThreadPool();

}  // namespace brisel_mobile_tamm::base::thread
