#include "base/thread/worker_thread_pool.h"

#include <utility>

#include "base/port/system.h"
#include "base/thread/bands.h"

namespace brisel_mobile_tamm::base::thread {
namespace {

std::mutex instance_mutex;
WorkerThreadPool* instance = nullptr;

// Runs a job that goes on belonging to someone else.
class BorrowedJob : public Job {
 public:
  explicit BorrowedJob(Job* job) : job_(job) {}

  void Run(void* argument) override {
    std::unique_ptr<Job> self(this);
    job_->Run(argument);
  }

 private:
  Job* const job_;
};

}  // namespace

WorkerThreadPool& WorkerThreadPool::GetInstance(filtering::filter::ApplicationIF* application) {
  std::lock_guard<std::mutex> lock(instance_mutex);
  if (!instance) instance = new WorkerThreadPool(application ? application->GetJavaVM() : nullptr);
  return *instance;
}

void ShutDownWorkerThreadPool() {
  std::unique_lock<std::mutex> lock(instance_mutex);
  if (!instance) return;
  // A running job may still ask for the pool.
  lock.unlock();
  instance->WaitForMainWorker();
  lock.lock();
  delete std::exchange(instance, nullptr);
}

void WorkerThreadPool::RunParallel(const std::vector<Job*>& jobs) {
  if (jobs.empty()) return;
  if (jobs.size() == 1) {
    jobs[0]->Run(nullptr);
    return;
  }
  std::lock_guard<std::mutex> lock(extra_workers_mutex_);
  const size_t others = jobs.size() - 1;
  while (extra_workers_.size() < others) extra_workers_.push_back(std::make_unique<WorkerThread>(vm_));
  for (size_t i = 0; i < others; ++i) extra_workers_[i]->Post(std::make_unique<BorrowedJob>(jobs[i]), nullptr);
  jobs[others]->Run(nullptr);
  for (size_t i = 0; i < others; ++i) extra_workers_[i]->WaitIdle();
}

void WorkerThreadPool::RunBands(int size, const std::function<void(int, int)>& band) {
  std::vector<BandJob> jobs = SplitIntoBands(size, GetCpuCount(), &band);
  RunParallel(jobs);
}

}  // namespace brisel_mobile_tamm::base::thread
