#include "filtering/filter/background_job.h"

#include <gtest/gtest.h>

#include <functional>
#include <future>
#include <thread>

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

// Of the newest job, which another filter's displaces, nobody can tell that an older one still runs.
TEST(BackgroundJob, EndsAfterWhatRunsAndBeforeWhatWaits) {
  std::promise<void> started;
  std::atomic<bool> has_ended{false}, other_ran{false};
  auto application = std::make_unique<FakeApplicationIF>();
  auto job = std::make_unique<Job>(application.get());
  const auto until_cancelled = [&](const JobProviderIF& provider) {
    started.set_value();
    while (!provider.ShouldCancel()) std::this_thread::yield();
    provider.GetApplicationIF()->GetCompare();
    return has_ended = true;
  };
  job->Update({until_cancelled}, 1);
  started.get_future().wait();
  const auto never = [&](const JobProviderIF&) { return other_ran = true; };
  job->Update({never}, 2);
  auto other = std::make_unique<Job>(application.get());
  other->Update({never}, 3);

  EXPECT_EQ(application->rerenders(), 1);  // to start the displaced one again

  other.reset();
  EXPECT_FALSE(has_ended);  // it waits for no job of others
  job.reset();
  EXPECT_TRUE(has_ended);
  EXPECT_EQ(application->rerenders(), 1);
  application.reset();
  WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_FALSE(other_ran);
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
