#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>

namespace brisel_mobile_tamm::base::thread {

// Where threads wait for each other.
class Condition {
 public:
  // Until is_met(), which reads atomics.
  template <class IsMet>
  void Wait(const IsMet& is_met) {
    if (WaitBriefly(is_met)) return;
    std::unique_lock<std::mutex> lock(mutex_);
    changed_.wait(lock, is_met);
  }

  // The passes of a job follow each other so closely that it would take longer to wake a thread than to run many of
  // them, so it stays awake for a while. It does not yield: on a busy machine others would then have its core for
  // milliseconds.
  template <class IsMet>
  static bool WaitBriefly(const IsMet& is_met) {
    using Clock = std::chrono::steady_clock;
    if (is_met()) return true;
    for (const auto end = Clock::now() + std::chrono::microseconds(100); Clock::now() < end;) {
      if (is_met()) return true;
    }
    return false;
  }

  // After what may have met it.
  void Notify() {
    { const std::lock_guard<std::mutex> lock(mutex_); }
    changed_.notify_all();
  }

 private:
  std::mutex mutex_;
  std::condition_variable changed_;
};

}  // namespace brisel_mobile_tamm::base::thread
