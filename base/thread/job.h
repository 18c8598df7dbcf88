#pragma once

#include <memory>

namespace brisel_mobile_tamm::base::thread {

// A unit of CPU work for one worker thread.
class Job {
 public:
  Job() = default;
  Job(const Job&) {}
  Job& operator=(const Job&) { return *this; }
  virtual ~Job() = default;
  virtual void Run(void* argument) = 0;

  // Expires when the job is deleted. A worker's next job displaces one that still waits: whoever posted it keeps this
  // to learn, without a lock, that no result will come.
  std::weak_ptr<const void> Lifetime() const { return lifetime_; }

 private:
  std::shared_ptr<const void> lifetime_ = std::make_shared<char>();
};

}  // namespace brisel_mobile_tamm::base::thread
