#pragma once

namespace brisel_mobile_tamm::base::thread {

// A unit of CPU work for one worker thread.
class Job {
 public:
  virtual ~Job() = default;
  virtual void Run(void* argument) = 0;
};

}  // namespace brisel_mobile_tamm::base::thread
