#include "base/thread/worker_thread_pool.h"

#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <thread>

#include "base/port/system.h"
#include "base/thread/sleeping_workers_testing.h"

// How often this thread has let others have its core: the program's yields come here instead of to the C library.
static thread_local int yields = 0;
extern "C" int sched_yield() noexcept {
  ++yields;
  return syscall(SYS_sched_yield);
}

namespace brisel_mobile_tamm::base::thread {
namespace {

// Deletes itself when it has run, as jobs do that nobody wants back.
class FunctionJob : public Job {
 public:
  explicit FunctionJob(std::function<void()> function) : function_(std::move(function)) {}
  void Run(void*) override {
    std::unique_ptr<Job> self(this);
    function_();
  }

 private:
  std::function<void()> function_;
};

std::unique_ptr<Job> Do(std::function<void()> function) { return std::make_unique<FunctionJob>(std::move(function)); }

class Gate {
 public:
  void Open() {
    std::lock_guard<std::mutex> lock(mutex_);
    open_ = true;
    opened_.notify_all();
  }
  void Pass() {
    std::unique_lock<std::mutex> lock(mutex_);
    opened_.wait(lock, [this] { return open_; });
  }

 private:
  std::mutex mutex_;
  std::condition_variable opened_;
  bool open_ = false;
};

TEST(WorkerThread, OnlyTheNewestWaitingJobRuns) {
  std::vector<int> ran;
  Gate started, gate;
  WorkerThread worker(nullptr);
  worker.WaitIdle();
  worker.Post(Do([&] { started.Open(), gate.Pass(), ran.push_back(1); }), nullptr);
  started.Pass();
  std::unique_ptr<Job> second = Do([&] { ran.push_back(2); });
  const std::weak_ptr<const void> lifetime = second->Lifetime();
  worker.Post(std::move(second), nullptr);
  EXPECT_FALSE(lifetime.expired());
  worker.Post(Do([&] { ran.push_back(3); }), nullptr);
  EXPECT_TRUE(lifetime.expired());
  gate.Open();
  worker.WaitIdle();
  EXPECT_EQ(ran, (std::vector<int>{1, 3}));
}

TEST(WorkerThread, LetsItsRunningJobFinish) {
  bool finished = false;
  {
    Gate started;
    WorkerThread worker(nullptr);
    worker.Post(Do([&] { started.Open(), std::this_thread::yield(), finished = true; }), nullptr);
    started.Pass();
  }
  EXPECT_TRUE(finished);
}

TEST(WorkerThread, LetsOthersHaveItsCoreWhileItHasNoWork) {
  int worker_yields = 0;
  WorkerThread worker(nullptr);
  // On a busy machine it may be asleep before it has looked for work a second time.
  for (int i = 0; i < 10000 && worker_yields == 0; ++i) {
    worker.Post(Do([&] { worker_yields = yields; }), nullptr);
    worker.WaitIdle();
  }
  EXPECT_GT(worker_yields, 0);
}

struct Count : Job {
  explicit Count(std::atomic<int>* runs) : runs(runs) {}
  void Run(void*) override { ++*runs, ++own; }
  std::atomic<int>* runs;
  int own = 0;
};

TEST(WorkerThreadPool, PassesOfTheGlThreadAndTheMainWorkerDontDisturbEachOther) {
  std::atomic<int> runs{0};
  auto pass = [&runs] {
    for (int i = 0; i < 200; ++i) {
      std::vector<Count> jobs(1 + i % 8, Count(&runs));
      WorkerThreadPool::GetInstance(nullptr).RunParallel(jobs);
      for (const Count& job : jobs) EXPECT_EQ(job.own, 1);
    }
  };
  WorkerThreadPool::GetInstance(nullptr).PostJob(Do(pass), nullptr);
  pass();
  ShutDownWorkerThreadPool();  // while the main worker may still be at it
  EXPECT_EQ(runs, 2 * 25 * 36);
  ShutDownWorkerThreadPool();
}

TEST(WorkerThreadPool, APassWaitsForNoOther) {
  auto& pool = WorkerThreadPool::GetInstance(nullptr);
  Gate other_ran;
  const auto other_pass = [&] {
    std::atomic<int> runs{0};
    std::vector<Count> jobs(2, Count(&runs));
    pool.RunParallel(jobs);
    other_ran.Open();
  };
  pool.RunParallel({Do(other_pass).release(), Do([&] { other_ran.Pass(); }).release()});
  ShutDownWorkerThreadPool();
}

TEST(WorkerThreadPool, APassNeedsNobodyElseToWake) {
  SleepingWorkers workers;
  SetCpuCountForTesting(4);
  std::atomic<int> begun{0};
  std::vector<int> turns(4);
  workers.pool()->RunBands(4, [&](int first, int) {
    turns[first] = begun++;
    if (first == 3) workers.Wake();  // from here on they find nothing left to do
  });
  SetCpuCountForTesting(0);
  EXPECT_EQ(turns, (std::vector<int>{0, 1, 2, 3}));
}

TEST(WorkerThreadPool, WhoWaitsForTheRestOfAPassKeepsItsCore) {
  const int yields_before = yields;
  for (int i = 0; i < 100; ++i) {
    Gate begun;
    const auto rest = [&] { begun.Open(), std::this_thread::sleep_for(std::chrono::microseconds(10)); };
    WorkerThreadPool::GetInstance(nullptr).RunParallel({Do([&] { begun.Pass(); }).release(), Do(rest).release()});
  }
  ShutDownWorkerThreadPool();
  EXPECT_EQ(yields, yields_before);
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::thread
