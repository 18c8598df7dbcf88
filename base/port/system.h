#pragma once

#include <cstdint>

namespace brisel_mobile_tamm::base {

// Nanoseconds of the real-time clock.
int64_t GetCurrentTimeNanos();

// The device's cores, asked once.
int GetCpuCount();

// Work is split by the number of cores; tests run both the one-core and the many-core way. 0 asks the device again.
void SetCpuCountForTesting(int count);

// Gives the system what malloc() has kept of the memory that was freed. Takes a few milliseconds.
void ReleaseFreeMemory();

}  // namespace brisel_mobile_tamm::base
