#include "filtering/filter/background_job.h"

#include <gtest/gtest.h>

#include <future>
#include <thread>

#include "filtering/filter/fake_application_if.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::thread::WorkerThreadPool;
using Job = BackgroundJob<int, int>;

// Of the newest job, which another filter's displaces, nobody can tell that an older one still runs.
TEST(BackgroundJob, EndsAfterWhatRunsAndBeforeWhatWaits) {
  std::promise<void> started;
  std::atomic<bool> has_ended{false}, other_ran{false};
  auto application = std::make_unique<FakeApplicationIF>();
  auto job = std::make_unique<Job>(application.get());
  job->Update(1, [&](ApplicationIF* host, const std::atomic<bool>& cancelled) {
    started.set_value();
    while (!cancelled) std::this_thread::yield();
    host->GetCompare();
    has_ended = true;
    return nullptr;
  });
  started.get_future().wait();
  const auto never = [&](ApplicationIF*, const std::atomic<bool>&) {
    other_ran = true;
    return nullptr;
  };
  job->Update(2, never);
  auto other = std::make_unique<Job>(application.get());
  other->Update(3, never);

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
  const auto answer = [=](int value) {
    return [=](ApplicationIF*, const std::atomic<bool>&) {
      opened.wait();
      return std::make_unique<int>(value);
    };
  };
  Job* const jobs[] = {&first, &second, &third};
  int results[3] = {};
  for (int i = 0; i < 3; ++i) jobs[i]->Update(1, answer(i + 1));
  gate.set_value();
  for (int round = 0; round < 3; ++round) {
    for (int i = 0; i < 3; ++i) {
      if (const auto result = jobs[i]->Update(1, answer(i + 1))) results[i] = *result;
      WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
    }
  }
  for (int i = 0; i < 3; ++i) EXPECT_EQ(results[i], i + 1);
  EXPECT_GE(application.rerenders(), 3);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
