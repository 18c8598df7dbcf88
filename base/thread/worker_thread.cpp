#include "base/thread/worker_thread.h"

#include <utility>

namespace brisel_mobile_tamm::base::thread {
namespace {

// Takes the environment of an attached thread. Android's jni.h wants a JNIEnv** for that, a desktop's a void**.
struct AttachedEnvironment {
  template <class T>
  operator T**() {
    return reinterpret_cast<T**>(&env);
  }
  void* env = nullptr;
};

}  // namespace

WorkerThread::WorkerThread(JavaVM* vm) : thread_([this, vm] { ThreadMain(vm); }) {}

WorkerThread::~WorkerThread() {
  std::unique_ptr<Job> dropped;
  {
    std::unique_lock<std::mutex> lock(mutex_);
    dropped = std::move(job_);
    running_ = false;
  }
  work_condition_.Notify();
  thread_.join();
}

std::unique_ptr<Job> WorkerThread::SetJob(std::unique_ptr<Job> job, void* argument) {
  {
    std::lock_guard<std::mutex> lock(mutex_);
    if (!running_) return job;
    std::swap(job_, job);
    argument_ = argument;
    busy_ = busy_ || job_;
  }
  work_condition_.Notify();
  return job;
}

void WorkerThread::WaitIdle() {
  idle_condition_.Wait([this] { return !busy_; });
}

void WorkerThread::ThreadMain(JavaVM* vm) {
  // A daemon, so that a host that ends without cleaning up is not kept alive by its workers.
  const bool attached = vm && vm->AttachCurrentThreadAsDaemon(AttachedEnvironment(), nullptr) == JNI_OK;
  RunLoop();
  if (attached) vm->DetachCurrentThread();
}

void WorkerThread::RunLoop() {
  void* argument = nullptr;
  // A running job belongs to itself: it hands itself back to whoever asked for it.
  while (std::unique_ptr<Job> job = TakeJob(&argument)) job.release()->Run(argument);
}

std::unique_ptr<Job> WorkerThread::TakeJob(void** argument) {
  while (true) {
    {
      std::lock_guard<std::mutex> lock(mutex_);
      if (job_) {
        *argument = argument_;
        return std::move(job_);
      }
      busy_ = false;
    }
    idle_condition_.Notify();
    if (!running_) return nullptr;
    work_condition_.WaitForWork([this] { return busy_ || !running_; });
  }
}

}  // namespace brisel_mobile_tamm::base::thread
