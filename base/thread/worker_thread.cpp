#include "base/thread/worker_thread.h"

#include <chrono>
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

// The passes of a job follow each other so closely that it would take longer to wake a thread than to run many of them.
template <class Condition>
void WaitUntil(const Condition& condition, std::condition_variable* changed, std::unique_lock<std::mutex>* lock) {
  using Clock = std::chrono::steady_clock;
  for (const auto sleep = Clock::now() + std::chrono::microseconds(100); !condition() && Clock::now() < sleep;) {
    lock->unlock();
    std::this_thread::yield();
    lock->lock();
  }
  changed->wait(*lock, condition);
}

}  // namespace

WorkerThread::WorkerThread(JavaVM* vm) : thread_([this, vm] { ThreadMain(vm); }) {}

WorkerThread::~WorkerThread() {
  std::unique_ptr<Job> dropped;
  {
    std::unique_lock<std::mutex> lock(mutex_);
    dropped = std::move(job_);
    running_ = false;
  }
  work_condition_.notify_one();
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
  work_condition_.notify_one();
  return job;
}

void WorkerThread::WaitIdle() {
  std::unique_lock<std::mutex> lock(mutex_);
  WaitUntil([this] { return !busy_; }, &idle_condition_, &lock);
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
  std::unique_lock<std::mutex> lock(mutex_);
  if (!job_) {
    busy_ = false;
    idle_condition_.notify_all();
  }
  WaitUntil([this] { return job_ || !running_; }, &work_condition_, &lock);
  if (!running_) {
    busy_ = false;
    idle_condition_.notify_all();
    return nullptr;
  }
  *argument = argument_;
  return std::move(job_);
}

}  // namespace brisel_mobile_tamm::base::thread
