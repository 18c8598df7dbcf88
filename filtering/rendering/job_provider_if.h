#pragma once

#include "base/application_if.h"

namespace brisel_mobile_tamm::filtering::rendering {

// Whoever has a job run on a worker, as the job knows them.
class JobProviderIF {
 public:
  virtual ~JobProviderIF() = default;
  virtual filter::ApplicationIF* GetApplicationIF() const = 0;

  // Once true nobody waits for the result, but the next filter's job waits for the end: whatever takes longer than a
  // few milliseconds asks between its steps, and ends.
  virtual bool ShouldCancel() const = 0;
};

}  // namespace brisel_mobile_tamm::filtering::rendering
