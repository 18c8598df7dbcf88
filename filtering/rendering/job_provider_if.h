#pragma once

#include <memory>

#include "base/application_if.h"
#include "base/thread/job.h"

namespace brisel_mobile_tamm::filtering::rendering {

// Who posts CPU jobs and gets them back. Filters inherit it virtually: pass a job static_cast<JobProviderIF*>(this) as
// its argument, never the bare this.
class JobProviderIF {
 public:
  virtual ~JobProviderIF() = default;

  virtual filter::ApplicationIF* GetApplicationIF() = 0;

  // Takes a finished job back, on its worker thread. It must be the last thing that the job's Run does: the GL thread
  // may delete the job at once.
  virtual void OnJobDone(std::unique_ptr<base::thread::Job> job) = 0;

  // Long jobs ask between their steps.
  virtual bool ShouldCancel() { return false; }
};

}  // namespace brisel_mobile_tamm::filtering::rendering
