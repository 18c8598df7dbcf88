/*
 * Times the round trip of an empty job through a WorkerThread, beside the same handover with a
 * bare mutex and condition variable as a yardstick. In both, the thread is started once, before
 * the loop.
 */
#include <benchmark/benchmark.h>

#include <condition_variable>
#include <mutex>
#include <thread>

#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::base::thread {
namespace {

struct EmptyJob : Job {
  // The worker gives up ownership before it calls Run(), so the job must delete itself.
  void Run(void*) override { delete this; }
};

void PostRunIdle(benchmark::State& state) {
  WorkerThread worker(nullptr);
  for (auto _ : state) {
    worker.Post(std::make_unique<EmptyJob>(), nullptr);
    worker.WaitIdle();
  }
}
// Wall time includes what the caller spends asleep; its CPU time would not.
BENCHMARK(PostRunIdle)->UseRealTime();

// The least that two threads can do to hand over a turn and get it back.
void PostRunIdle_ConditionVariable(benchmark::State& state) {
  std::mutex mutex;
  std::condition_variable turned;
  enum { kCaller, kWorker, kEnd } turn = kCaller;
  std::thread worker([&] {
    std::unique_lock<std::mutex> lock(mutex);
    while (true) {
      // The condition is tested before sleeping, so a turn set before this thread first waits
      // isn't lost.
      turned.wait(lock, [&] { return turn != kCaller; });
      if (turn == kEnd) return;
      turn = kCaller;
      turned.notify_one();
    }
  });
  for (auto _ : state) {
    std::unique_lock<std::mutex> lock(mutex);
    turn = kWorker;
    turned.notify_one();
    // Waiting releases the mutex, without which the worker could not take its turn.
    turned.wait(lock, [&] { return turn == kCaller; });
  }
  {
    std::lock_guard<std::mutex> lock(mutex);
    turn = kEnd;
  }
  turned.notify_one();
  worker.join();
}
BENCHMARK(PostRunIdle_ConditionVariable)->UseRealTime();

}  // namespace
}  // namespace brisel_mobile_tamm::base::thread
