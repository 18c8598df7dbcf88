#include "base/thread/worker_thread_pool.h"

#include <iterator>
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
  WorkerThreadPool* const pool = instance;
  lock.unlock();  // a running job may still ask for the pool
  if (pool) pool->EndWorkers();
}

std::unique_ptr<Job> WorkerThreadPool::ReplaceMainJob(std::unique_ptr<Job> job, void* argument) {
  std::unique_lock<std::mutex> lock(mutex_);
  if (!main_worker_) main_worker_ = std::make_shared<WorkerThread>(vm_);
  const std::shared_ptr<WorkerThread> worker = main_worker_;
  lock.unlock();
  return worker->SetJob(std::move(job), argument);
}

void WorkerThreadPool::WaitForMainWorker() {
  std::unique_lock<std::mutex> lock(mutex_);
  const std::shared_ptr<WorkerThread> worker = main_worker_;
  lock.unlock();
  if (worker) worker->WaitIdle();
}

void WorkerThreadPool::RunParallel(const std::vector<Job*>& jobs) {
  if (jobs.empty()) return;
  std::vector<std::unique_ptr<WorkerThread>> helpers(jobs.size() - 1);
  std::unique_lock<std::mutex> lock(mutex_);
  for (auto& helper : helpers) {
    if (idle_workers_.empty()) break;
    helper = std::move(idle_workers_.back());
    idle_workers_.pop_back();
  }
  lock.unlock();
  for (size_t i = 0; i < helpers.size(); ++i) {
    if (!helpers[i]) helpers[i] = std::make_unique<WorkerThread>(vm_);
    helpers[i]->Post(std::make_unique<BorrowedJob>(jobs[i]), nullptr);
  }
  jobs.back()->Run(nullptr);
  for (auto& helper : helpers) helper->WaitIdle();
  lock.lock();
  // Backwards, so that each gets the same part of the next pass: it still has that in its cache.
  std::move(helpers.rbegin(), helpers.rend(), std::back_inserter(idle_workers_));
}

void WorkerThreadPool::EndWorkers() {
  WaitForMainWorker();
  // They end without the lock, so it comes last.
  std::vector<std::unique_ptr<WorkerThread>> extra_workers;
  std::shared_ptr<WorkerThread> main_worker;
  const std::lock_guard<std::mutex> lock(mutex_);
  extra_workers.swap(idle_workers_);
  main_worker.swap(main_worker_);
}

void WorkerThreadPool::RunBands(int size, const std::function<void(int, int)>& band) {
  std::vector<BandJob> jobs = SplitIntoBands(size, GetCpuCount(), &band);
  RunParallel(jobs);
}

}  // namespace brisel_mobile_tamm::base::thread
