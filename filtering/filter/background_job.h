#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>

#include "base/application_if.h"
#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::filtering::filter {

// What a filter has computed on the main worker from its inputs, to be taken on the GL thread. The host is asked for
// another frame when it is there.
//
// The main worker keeps only the newest waiting job of all filters. One that was displaced is started again, so every
// filter gets its result in the end.
template <class Inputs, class Result>
class BackgroundJob {
 public:
  // Runs on the worker. It may answer none, and is then not asked again for the same inputs.
  using Compute = std::function<std::unique_ptr<Result>(ApplicationIF*)>;

  explicit BackgroundJob(ApplicationIF* application) : application_(application) {}
  ~BackgroundJob() {
    if (IsUnderWay()) Pool().WaitForMainWorker();
  }
  BackgroundJob(const BackgroundJob&) = delete;
  BackgroundJob& operator=(const BackgroundJob&) = delete;

  // Sees to it that the result for the inputs is computed, and answers the newest one that has come since the last
  // call: it may still be that of earlier inputs.
  std::unique_ptr<Result> Update(const Inputs& inputs, Compute compute) {
    const bool is_under_way = IsUnderWay();  // asked first: a job that ends from here on has left its result before
    std::unique_ptr<Result> result = Take();
    if (requested_ != inputs || (finished_ != inputs && !is_under_way)) {
      requested_ = inputs;
      auto job = std::make_unique<Job>(application_, outcome_, inputs, std::move(compute));
      lifetime_ = job->Lifetime();
      Pool().PostJob(std::move(job), nullptr);
    }
    return result;
  }

  // The newest result that has come since the last call, without asking for more.
  std::unique_ptr<Result> Take() {
    std::lock_guard<std::mutex> lock(outcome_->mutex);
    if (outcome_->inputs) finished_ = std::exchange(outcome_->inputs, std::nullopt);
    return std::move(outcome_->result);
  }

  // Computes again, even for the same inputs: the picture is another. What still runs for the old one is dropped.
  void Invalidate() {
    outcome_ = std::make_shared<Outcome>();
    requested_.reset();
    finished_.reset();
  }

 private:
  struct Outcome {
    std::mutex mutex;
    std::optional<Inputs> inputs;
    std::unique_ptr<Result> result;
  };

  class Job : public base::thread::Job {
   public:
    Job(ApplicationIF* application, std::shared_ptr<Outcome> outcome, const Inputs& inputs, Compute compute)
        : application_(application), outcome_(std::move(outcome)), inputs_(inputs), compute_(std::move(compute)) {}

    void Run(void*) override {
      const std::unique_ptr<Job> self(this);
      std::unique_ptr<Result> result = compute_(application_);
      {
        std::lock_guard<std::mutex> lock(outcome_->mutex);
        outcome_->inputs = inputs_;
        outcome_->result = std::move(result);
      }
      application_->RequestRerender();
    }

   private:
    ApplicationIF* const application_;
    const std::shared_ptr<Outcome> outcome_;
    const Inputs inputs_;
    const Compute compute_;
  };

  bool IsUnderWay() const { return !lifetime_.expired(); }
  base::thread::WorkerThreadPool& Pool() const { return base::thread::WorkerThreadPool::GetInstance(application_); }

  ApplicationIF* const application_;
  std::shared_ptr<Outcome> outcome_ = std::make_shared<Outcome>();
  std::weak_ptr<const void> lifetime_;  // of the last job
  std::optional<Inputs> requested_;
  std::optional<Inputs> finished_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
