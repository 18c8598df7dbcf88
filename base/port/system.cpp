#include "base/port/system.h"

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <ctime>

#include "base/port/logging.h"

namespace brisel_mobile_tamm::base {
namespace {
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
  if (count == 0) cpu_count = count = std::max<long>(1, sysconf(_SC_NPROCESSORS_CONF));
  return count;
}

void SetCpuCountForTesting(int count) { cpu_count = count; }

}  // namespace brisel_mobile_tamm::base
