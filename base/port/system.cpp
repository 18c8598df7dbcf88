/*
 * Wraps the platform's clock, processor count and allocator; the count is cached in an atomic that
 * tests can overwrite.
 */
#include "base/port/system.h"

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <ctime>

#include "base/port/logging.h"

// Not every system's malloc() keeps much, or has this.
extern "C" __attribute__((weak, visibility("default"))) int malloc_trim(size_t kept);

namespace brisel_mobile_tamm::base {
namespace {
// 0 means not asked yet. Threads that meet here at first use may each ask.
std::atomic<int> cpu_count{0};
}

int64_t GetCurrentTimeNanos() {
  timespec ts;
  if (clock_gettime(CLOCK_REALTIME, &ts) != 0) {
    RawLog(FATAL, "base/port/get_current_time_posix", 15, "Check %s failed: %s",
           "clock_gettime(CLOCK_REALTIME, &ts) == 0", "Failed to read real-time clock.");
  }
  return int64_t{ts.tv_sec} * 1'000'000'000 + ts.tv_nsec;
}

int GetCpuCount() {
  int count = cpu_count;
  // sysconf() answers -1 on failure, which becomes one core.
  if (count == 0) cpu_count = count = std::max<long>(1, sysconf(_SC_NPROCESSORS_CONF));
  return count;
}

void SetCpuCountForTesting(int count) { cpu_count = count; }

void ReleaseFreeMemory() {
  // The address of a weak function is null where no library defines it.
  if (malloc_trim) malloc_trim(0);
}

}  // namespace brisel_mobile_tamm::base
