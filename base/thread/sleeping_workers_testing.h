#pragma once

#include <jni.h>

#include <atomic>
#include <future>
#include <type_traits>

#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::base::thread {

// For tests: a pool on a machine that is too busy to run any of its workers, until Wake(). They are held up where they
// enter the Java VM.
class SleepingWorkers : private JavaVM {
 public:
  SleepingWorkers() {
    functions = &functions_;
    functions_.AttachCurrentThreadAsDaemon = [](JavaVM* vm, auto, void*) -> jint {
      static_cast<SleepingWorkers*>(vm)->awake_.wait();
      return JNI_ERR;
    };
  }
  ~SleepingWorkers() { Wake(); }

  WorkerThreadPool* pool() { return &pool_; }
  void Wake() {
    if (!is_awake_.exchange(true)) wake_.set_value();
  }

 private:
  std::remove_const_t<std::remove_pointer_t<decltype(JavaVM::functions)>> functions_{};
  std::atomic<bool> is_awake_{false};
  std::promise<void> wake_;
  const std::shared_future<void> awake_{wake_.get_future()};
  WorkerThreadPool pool_{this};
};

}  // namespace brisel_mobile_tamm::base::thread
