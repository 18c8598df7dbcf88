#include "filtering/filter/background_job.h"

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <future>
#include <vector>

#include "filtering/filter/fake_application_if.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::thread::WorkerThreadPool;

struct TestJob {
  bool Run(const JobProviderIF& provider) { return run(provider); }

  std::function<bool(const JobProviderIF&)> run;
  int value = 0;
};
using Job = BackgroundJob<TestJob, int>;

TEST(BackgroundJob, GoesWithoutWaitingForItsJobs) {
  std::promise<void> started, gate;
  std::atomic<bool> was_cancelled{false}, other_ran{false};
  auto memory = std::make_shared<int>();
  FakeApplicationIF application;
  auto job = std::make_unique<Job>(&application);
  auto run = [&, memory](const JobProviderIF& provider) {
    started.set_value();
    gate.get_future().wait();
    provider.GetApplicationIF()->GetCompare();
    return was_cancelled = provider.ShouldCancel();
  };
  job->Update({std::move(run)}, 1);
  started.get_future().wait();
  const auto never = [&](const JobProviderIF&) { return other_ran = true; };
  job->Update({never}, 2);
  auto other = std::make_unique<Job>(&application);
  other->Update({never}, 3);
  EXPECT_EQ(application.rerenders(), 1);  // to start the displaced one again

  job.reset();
  other.reset();
  gate.set_value();
  WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_TRUE(was_cancelled);
  EXPECT_FALSE(other_ran);
  EXPECT_EQ(memory.use_count(), 1);
  EXPECT_EQ(application.rerenders(), 1);
}

TEST(BackgroundJob, RunsAtOnceForASingleDraw) {
  std::promise<void> started, gate;
  FakeApplicationIF application;
  Job preview(&application), job(&application);
  std::vector<int> ran;  // by the jobs of the second, which follow each other
  const auto note = [&](int value) {
    return [&ran, value](const JobProviderIF&) {
      ran.push_back(value);
      return value > 0;
    };
  };
  const auto wait = [&](const JobProviderIF&) {
    started.set_value();
    gate.get_future().wait();
    return true;
  };
  preview.Update({wait}, 1);
  started.get_future().wait();
  job.Update({note(1), 1}, 1);  // waits for the main worker
  {
    ScopedSingleDraw draw;
    const auto done = job.Update({note(2), 2}, 1);
    ASSERT_TRUE(done);
    EXPECT_EQ(done->value, 2);
    EXPECT_FALSE(job.Update({note(3), 3}, 1));  // nothing has changed
    EXPECT_FALSE(draw.has_failed_job);
    EXPECT_FALSE(job.Update({note(-4)}, 4));
    EXPECT_TRUE(draw.has_failed_job);
  }
  gate.set_value();
  WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_EQ(ran, (std::vector<int>{2, -4}));
}

TEST(BackgroundJob, RunsAloneForASingleDraw) {
  std::promise<void> started, other_started;
  std::atomic<bool> was_alone{false};
  FakeApplicationIF application;
  Job job(&application);
  const auto run = [&](const JobProviderIF&) {
    started.set_value();
    const auto end = other_started.get_future().wait_for(std::chrono::milliseconds(50));
    return was_alone = end == std::future_status::timeout;
  };
  const auto run_other = [&](const JobProviderIF&) {
    other_started.set_value();
    return true;
  };
  job.Update({run}, 1);
  started.get_future().wait();
  const ScopedSingleDraw draw;
  EXPECT_TRUE(job.Update({run_other}, 2));
  EXPECT_TRUE(was_alone);  // what the jobs of a filter hand on to each other is for one at a time
}

TEST(BackgroundJob, StartsAgainWhatAnotherFilterDisplaced) {
  FakeApplicationIF application;
  std::promise<void> gate;
  std::shared_future<void> opened(gate.get_future());
  Job first(&application), second(&application), third(&application);
  const auto wait = [=](const JobProviderIF&) {
    opened.wait();
    return true;
  };
  Job* const jobs[] = {&first, &second, &third};
  int results[3] = {};
  for (int i = 0; i < 3; ++i) jobs[i]->Update({wait, i + 1}, 1);
  gate.set_value();
  for (int round = 0; round < 3; ++round) {
    for (int i = 0; i < 3; ++i) {
      if (const auto done = jobs[i]->Update({wait, i + 1}, 1)) results[i] = done->value;
      WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
    }
  }
  for (int i = 0; i < 3; ++i) EXPECT_EQ(results[i], i + 1);
  EXPECT_GE(application.rerenders(), 3);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
