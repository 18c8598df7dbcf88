#pragma once

#include <jni.h>

#include <atomic>
#include <memory>
#include <mutex>
#include <thread>

#include "base/thread/condition.h"
#include "base/thread/job.h"

namespace brisel_mobile_tamm::base::thread {

// A thread with one job slot, attached to the Java VM (if there is one) for its whole life. A job posted to a busy
// worker displaces the one that still waits there, so only the newest request is computed.
class WorkerThread {
 public:
  explicit WorkerThread(JavaVM* vm);
  // Lets a running job finish and drops a waiting one.
  ~WorkerThread();

  // Answers the job that was displaced, if any.
  std::unique_ptr<Job> SetJob(std::unique_ptr<Job> job, void* argument);
  void Post(std::unique_ptr<Job> job, void* argument) { SetJob(std::move(job), argument); }
  void WaitIdle();

 private:
  void ThreadMain(JavaVM* vm);
  void RunLoop();
  std::unique_ptr<Job> TakeJob(void** argument);

  std::mutex mutex_;
  std::unique_ptr<Job> job_;  // waits to be run
  void* argument_ = nullptr;
  std::atomic<bool> running_{true};
  std::atomic<bool> busy_{false};
  Condition work_condition_;
  Condition idle_condition_;
  std::thread thread_;
};

}  // namespace brisel_mobile_tamm::base::thread
