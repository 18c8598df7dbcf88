#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace brisel_mobile_tamm::base::thread {

// Where threads wait for each other.
class Condition {
 public:
  // Until is_met(), which reads atomics.
  template <class IsMet>
  void Wait(const IsMet& is_met) {
    if (!WaitBriefly(is_met)) Sleep(is_met);
  }

  // For a thread that has nothing to do until then, so that others may have its core.
  template <class IsMet>
  void WaitForWork(const IsMet& is_met) {
    if (!StayAwake(is_met, std::this_thread::yield)) Sleep(is_met);
  }

  // Does not yield: on a busy machine others would then have the core for milliseconds.
  template <class IsMet>
  static bool WaitBriefly(const IsMet& is_met) {
    return StayAwake(is_met, [] {});
  }

  // After what may have met it.
  void Notify() {
    { const std::lock_guard<std::mutex> lock(mutex_); }
    changed_.notify_all();
  }

 private:
  // The passes of a job follow each other so closely that it would take longer to wake a thread than to run many of
  // them.
  template <class IsMet, class BetweenLooks>
  static bool StayAwake(const IsMet& is_met, const BetweenLooks& between_looks) {
    using Clock = std::chrono::steady_clock;
    if (is_met()) return true;
    for (const auto end = Clock::now() + std::chrono::microseconds(100); Clock::now() < end; between_looks()) {
      if (is_met()) return true;
    }
    return false;
  }

  template <class IsMet>
  void Sleep(const IsMet& is_met) {
    std::unique_lock<std::mutex> lock(mutex_);
    changed_.wait(lock, is_met);
  }

  std::mutex mutex_;
  std::condition_variable changed_;
};

}  // namespace brisel_mobile_tamm::base::thread
