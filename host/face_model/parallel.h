#pragma once

#include <algorithm>
#include <atomic>
#include <functional>
#include <future>
#include <thread>
#include <vector>

namespace face_model {

// Works on all processors. What the work throws comes out here.
inline void ForEach(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::vector<std::future<void>> workers;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
    workers.push_back(std::async(std::launch::async, [&] {
      for (size_t at; (at = next++) < count;) work(at);
    }));
  }
  for (std::future<void>& worker : workers) worker.get();
}

}  // namespace face_model
