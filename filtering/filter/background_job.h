#pragma once

#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>
#include <variant>

#include "base/application_if.h"
#include "base/thread/worker_thread_pool.h"
#include "filtering/filter/filter_job_mutex.h"
#include "filtering/rendering/job_provider_if.h"

namespace brisel_mobile_tamm::filtering::filter {

using rendering::JobProviderIF;

// While one lives, its thread prepares a filter for a single draw, which no other frame follows: jobs run to their end
// there and then. An export so neither loses a job to a preview nor makes one wait.
class ScopedSingleDraw {
 public:
  ScopedSingleDraw() { current_ = this; }
  ~ScopedSingleDraw() { current_ = nullptr; }
  ScopedSingleDraw(const ScopedSingleDraw&) = delete;
  ScopedSingleDraw& operator=(const ScopedSingleDraw&) = delete;

  static ScopedSingleDraw* Current() { return current_; }

  bool has_failed_job = false;

 private:
  static inline thread_local ScopedSingleDraw* current_ = nullptr;
};

// Has a filter's job run on the main worker, and hands it back on the filter's thread with what it has computed. The
// host is asked for another frame when it is there. It stands in the filter's shared state, beside the textures that
// take the result:
//
//   if (const auto done = state_->job.Update(FilmCPUJob())) state_->texture.Upload(...);
//
// The job's function Run( const JobProviderIF& ) leaves the results in the job. It may answer false, and is then not
// asked again for the same inputs.
//
// The main worker keeps only the newest waiting job of all filters. One that is displaced asks for another frame too,
// which starts it again, so every filter gets its result in the end.
template <class CPUJob, class Inputs = std::monostate>
class BackgroundJob {
 public:
  explicit BackgroundJob(ApplicationIF* application) : provider_(std::make_shared<Provider>(application)) {}
  // Nobody waits for a job that runs. It is told to end, and may call the host until then; one that waits won't begin.
  ~BackgroundJob() { provider_->Cancel(); }
  BackgroundJob(const BackgroundJob&) = delete;
  BackgroundJob& operator=(const BackgroundJob&) = delete;

  // Sees to it that the job for the inputs runs, and answers the newest one that has ended since the last call: it may
  // still be that for earlier inputs, but not for a single draw.
  std::unique_ptr<CPUJob> Update(CPUJob job, const Inputs& inputs = {}) {
    ScopedSingleDraw* const single_draw = ScopedSingleDraw::Current();
    if (single_draw) provider_->EndJobs();
    // Asked first: a job that ends from here on has left its result.
    const bool is_under_way = !single_draw && !lifetime_.expired();
    std::unique_ptr<CPUJob> done = Take();
    if (requested_ == inputs && (finished_ == inputs || is_under_way)) return done;

    requested_ = inputs;
    auto next = std::make_unique<Job>(provider_, std::move(job), inputs);
    if (single_draw) {
      next.release()->Run(nullptr);
      done = Take();
      single_draw->has_failed_job |= !done;
    } else {
      lifetime_ = next->Lifetime();
      base::thread::WorkerThreadPool::GetInstance(provider_->GetApplicationIF()).PostJob(std::move(next), nullptr);
    }
    return done;
  }

  // The newest one that has ended since the last call, without asking for more.
  std::unique_ptr<CPUJob> Take() { return provider_->Take(&finished_); }

 private:
  // With its jobs: they may outlive the rest.
  class Provider : public JobProviderIF {
   public:
    explicit Provider(ApplicationIF* application) : application_(application) {}

    ApplicationIF* GetApplicationIF() const override { return application_; }
    bool ShouldCancel() const override { return is_cancelled_; }

    void Cancel() { is_cancelled_ = true; }

    // Waits for the job that runs. One that waits won't begin.
    void EndJobs() {
      std::unique_lock<std::mutex> lock(FilterJobMutex);
      ++newest_job_;
      ended_.wait(lock, [this] { return !is_running_; });
    }

    int AddJob() {
      const std::lock_guard<std::mutex> lock(FilterJobMutex);
      return ++newest_job_;
    }

    bool Start(int job) {
      const std::lock_guard<std::mutex> lock(FilterJobMutex);
      return is_running_ = job == newest_job_ && !is_cancelled_;
    }

    void OnJobDone(std::unique_ptr<CPUJob> job, const Inputs& inputs) {
      {
        const std::lock_guard<std::mutex> lock(FilterJobMutex);
        done_.swap(job);  // the former one is freed later, without the lock
        inputs_ = inputs;
        is_running_ = false;
      }
      ended_.notify_all();
      RequestRerender();
    }

    void RequestRerender() {
      if (!is_cancelled_) application_->RequestRerender();
    }

    std::unique_ptr<CPUJob> Take(std::optional<Inputs>* finished) {
      const std::lock_guard<std::mutex> lock(FilterJobMutex);
      if (inputs_) *finished = std::exchange(inputs_, std::nullopt);
      return std::move(done_);
    }

   private:
    ApplicationIF* const application_;
    std::atomic<bool> is_cancelled_{false};

    // Under the mutex.
    std::condition_variable ended_;
    int newest_job_ = 0;
    bool is_running_ = false;
    std::unique_ptr<CPUJob> done_;
    std::optional<Inputs> inputs_;  // of the last that has ended
  };

  class Job : public base::thread::Job {
   public:
    Job(std::shared_ptr<Provider> provider, CPUJob job, const Inputs& inputs)
        : provider_(std::move(provider)),
          number_(provider_->AddJob()),
          job_(std::make_unique<CPUJob>(std::move(job))),
          inputs_(inputs) {}
    ~Job() override {
      if (!has_run_) provider_->RequestRerender();
    }

    void Run(void*) override {
      const std::unique_ptr<Job> self(this);
      has_run_ = true;
      if (!provider_->Start(number_)) return;
      if (!job_->Run(*provider_)) job_.reset();
      provider_->OnJobDone(std::move(job_), inputs_);
    }

   private:
    const std::shared_ptr<Provider> provider_;
    const int number_;
    std::unique_ptr<CPUJob> job_;
    const Inputs inputs_;
    bool has_run_ = false;
  };

  const std::shared_ptr<Provider> provider_;
  std::weak_ptr<const void> lifetime_;  // of the last job that was posted
  std::optional<Inputs> requested_;
  std::optional<Inputs> finished_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
