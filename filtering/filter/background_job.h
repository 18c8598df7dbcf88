#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>

#include "base/application_if.h"
#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::filtering::filter {

// What a filter computes on the main worker from its inputs, to be taken on the GL thread. The host is asked for
// another frame when it is there. It stands in the filter's shared state, beside the textures that take the result:
//
//   if (const auto result = state_->job.Update(inputs, Compute)) state_->texture.Upload(...);
//
// The main worker keeps only the newest waiting job of all filters. One that is displaced asks for another frame too,
// which starts it again, so every filter gets its result in the end.
template <class Inputs, class Result>
class BackgroundJob {
 public:
  // Runs on the worker. It may answer none, and is then not asked again for the same inputs. Once "cancelled" is true
  // nobody waits for the result, but the GL thread waits for the end: whatever takes longer than a few milliseconds
  // looks at it between its steps and answers none.
  using Compute = std::function<std::unique_ptr<Result>(ApplicationIF*, const std::atomic<bool>& cancelled)>;

  explicit BackgroundJob(ApplicationIF* application) : application_(application) {}
  // Afterwards no job of it asks the host for anything: one that runs has ended, one that waits won't begin.
  ~BackgroundJob() {
    std::unique_lock<std::mutex> lock(shared_->mutex);
    shared_->cancelled = true;
    shared_->ended.wait(lock, [this] { return !shared_->is_running; });
  }
  BackgroundJob(const BackgroundJob&) = delete;
  BackgroundJob& operator=(const BackgroundJob&) = delete;

  // Sees to it that the result for the inputs is computed, and answers the newest one that has come since the last
  // call: it may still be that of earlier inputs.
  std::unique_ptr<Result> Update(const Inputs& inputs, Compute compute) {
    const bool is_under_way = !lifetime_.expired();  // asked first: a job that ends from here on has left its result
    std::unique_ptr<Result> result = Take();
    if (requested_ != inputs || (finished_ != inputs && !is_under_way)) {
      requested_ = inputs;
      auto job = std::make_unique<Job>(application_, shared_, inputs, std::move(compute));
      lifetime_ = job->Lifetime();
      base::thread::WorkerThreadPool::GetInstance(application_).PostJob(std::move(job), nullptr);
    }
    return result;
  }

  // The newest result that has come since the last call, without asking for more.
  std::unique_ptr<Result> Take() {
    std::lock_guard<std::mutex> lock(shared_->mutex);
    if (shared_->inputs) finished_ = std::exchange(shared_->inputs, std::nullopt);
    return std::move(shared_->result);
  }

 private:
  // With its jobs: one that waits may outlive it.
  struct Shared {
    std::mutex mutex;
    std::condition_variable ended;
    std::atomic<bool> cancelled{false};
    bool is_running = false;
    std::optional<Inputs> inputs;  // of the result
    std::unique_ptr<Result> result;
  };

  class Job : public base::thread::Job {
   public:
    Job(ApplicationIF* application, std::shared_ptr<Shared> shared, const Inputs& inputs, Compute compute)
        : application_(application), shared_(std::move(shared)), inputs_(inputs), compute_(std::move(compute)) {}
    ~Job() override {
      if (!has_run_ && !shared_->cancelled) application_->RequestRerender();
    }

    void Run(void*) override {
      const std::unique_ptr<Job> self(this);
      has_run_ = true;
      {
        std::lock_guard<std::mutex> lock(shared_->mutex);
        if (shared_->cancelled) return;
        shared_->is_running = true;
      }
      std::unique_ptr<Result> result = compute_(application_, shared_->cancelled);
      {
        std::lock_guard<std::mutex> lock(shared_->mutex);
        shared_->inputs = inputs_;
        shared_->result = std::move(result);
      }
      if (!shared_->cancelled) application_->RequestRerender();
      std::lock_guard<std::mutex> lock(shared_->mutex);
      shared_->is_running = false;
      shared_->ended.notify_all();
    }

   private:
    ApplicationIF* const application_;
    const std::shared_ptr<Shared> shared_;
    const Inputs inputs_;
    const Compute compute_;
    bool has_run_ = false;
  };

  ApplicationIF* const application_;
  const std::shared_ptr<Shared> shared_ = std::make_shared<Shared>();
  std::weak_ptr<const void> lifetime_;  // of the last job
  std::optional<Inputs> requested_;
  std::optional<Inputs> finished_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
