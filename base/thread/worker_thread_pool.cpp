#include "base/thread/worker_thread_pool.h"

#include <atomic>
#include <iterator>
#include <utility>

#include "base/port/system.h"
#include "base/thread/bands.h"

namespace brisel_mobile_tamm::base::thread {
namespace {

auto& instance_mutex = *new std::mutex;  // never destroyed: jobs may still ask for the pool when the process ends
WorkerThreadPool* instance = nullptr;

// The jobs of one pass, which go on belonging to someone else. Each thread has one of its own. Those of threads that a
// busy machine keeps from running are taken by the others.
class Pass {
 public:
  explicit Pass(const std::vector<Job*>& jobs) : jobs_(jobs), taken_(jobs.size()), left_(jobs.size()) {}

  void Run(size_t own) {
    Take(own);
    for (size_t i = 0; i < jobs_.size(); ++i) Take(i);
  }

  void Wait() {
    done_.Wait([this] { return left_ == 0; });
  }

 private:
  void Take(size_t i) {
    if (taken_[i].exchange(true)) return;
    jobs_[i]->Run(nullptr);
    if (--left_ == 0) done_.Notify();
  }

  const std::vector<Job*> jobs_;
  std::vector<std::atomic<bool>> taken_;
  std::atomic<size_t> left_;
  Condition done_;
};

// May begin long after the pass has ended, and then finds nothing left to do.
class HelpingJob : public Job {
 public:
  HelpingJob(std::shared_ptr<Pass> pass, size_t own) : pass_(std::move(pass)), own_(own) {}

  void Run(void*) override {
    std::unique_ptr<Job> self(this);
    pass_->Run(own_);
  }

 private:
  const std::shared_ptr<Pass> pass_;
  const size_t own_;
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
  const auto pass = std::make_shared<Pass>(jobs);
  for (size_t i = 0; i < helpers.size(); ++i) {
    if (!helpers[i]) helpers[i] = std::make_unique<WorkerThread>(vm_);
    helpers[i]->Post(std::make_unique<HelpingJob>(pass, i + 1), nullptr);
  }
  pass->Run(0);
  pass->Wait();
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
