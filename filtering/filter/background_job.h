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
#include "filtering/rendering/job_provider_if.h"

namespace brisel_mobile_tamm::filtering::filter {

using rendering::JobProviderIF;

// Has a filter's job run on the main worker, and hands it back on the GL thread with what it has computed. The host is
// asked for another frame when it is there. It stands in the filter's shared state, beside the textures that take the
// result:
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
  // Afterwards no job of it asks the host for anything: one that runs has ended, one that waits won't begin.
  ~BackgroundJob() { provider_->Cancel(); }
  BackgroundJob(const BackgroundJob&) = delete;
  BackgroundJob& operator=(const BackgroundJob&) = delete;

  // Sees to it that the job for the inputs runs, and answers the newest one that has ended since the last call: it may
  // still be that for earlier inputs.
  std::unique_ptr<CPUJob> Update(CPUJob job, const Inputs& inputs = {}) {
    const bool is_under_way = !lifetime_.expired();  // asked first: a job that ends from here on has left its result
    std::unique_ptr<CPUJob> done = Take();
    if (requested_ != inputs || (finished_ != inputs && !is_under_way)) {
      requested_ = inputs;
      auto posted = std::make_unique<Job>(provider_, std::move(job), inputs);
      lifetime_ = posted->Lifetime();
      base::thread::WorkerThreadPool::GetInstance(provider_->GetApplicationIF()).PostJob(std::move(posted), nullptr);
    }
    return done;
  }

  // The newest one that has ended since the last call, without asking for more.
  std::unique_ptr<CPUJob> Take() { return provider_->Take(&finished_); }

 private:
  // With its jobs: one that waits may outlive the rest.
  class Provider : public JobProviderIF {
   public:
    explicit Provider(ApplicationIF* application) : application_(application) {}

    ApplicationIF* GetApplicationIF() const override { return application_; }
    bool ShouldCancel() const override { return is_cancelled_; }

    void Cancel() {
      std::unique_lock<std::mutex> lock(mutex_);
      is_cancelled_ = true;
      ended_.wait(lock, [this] { return !is_running_; });
    }

    bool Start() {
      std::lock_guard<std::mutex> lock(mutex_);
      return is_running_ = !is_cancelled_;
    }

    void OnJobDone(std::unique_ptr<CPUJob> job, const Inputs& inputs) {
      {
        std::lock_guard<std::mutex> lock(mutex_);
        done_ = std::move(job);
        inputs_ = inputs;
      }
      RequestRerender();
      std::lock_guard<std::mutex> lock(mutex_);
      is_running_ = false;
      ended_.notify_all();
    }

    void RequestRerender() {
      if (!is_cancelled_) application_->RequestRerender();
    }

    std::unique_ptr<CPUJob> Take(std::optional<Inputs>* finished) {
      std::lock_guard<std::mutex> lock(mutex_);
      if (inputs_) *finished = std::exchange(inputs_, std::nullopt);
      return std::move(done_);
    }

   private:
    ApplicationIF* const application_;
    std::mutex mutex_;
    std::condition_variable ended_;
    std::atomic<bool> is_cancelled_{false};
    bool is_running_ = false;
    std::unique_ptr<CPUJob> done_;
    std::optional<Inputs> inputs_;  // of the last that has ended
  };

  class Job : public base::thread::Job {
   public:
    Job(std::shared_ptr<Provider> provider, CPUJob job, const Inputs& inputs)
        : provider_(std::move(provider)), job_(std::make_unique<CPUJob>(std::move(job))), inputs_(inputs) {}
    ~Job() override {
      if (!has_run_) provider_->RequestRerender();
    }

    void Run(void*) override {
      const std::unique_ptr<Job> self(this);
      has_run_ = true;
      if (!provider_->Start()) return;
      if (!job_->Run(*provider_)) job_.reset();
      provider_->OnJobDone(std::move(job_), inputs_);
    }

   private:
    const std::shared_ptr<Provider> provider_;
    std::unique_ptr<CPUJob> job_;
    const Inputs inputs_;
    bool has_run_ = false;
  };

  const std::shared_ptr<Provider> provider_;
  std::weak_ptr<const void> lifetime_;  // of the last job
  std::optional<Inputs> requested_;
  std::optional<Inputs> finished_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
