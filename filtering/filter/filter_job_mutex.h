#pragma once

#include <mutex>

namespace brisel_mobile_tamm::filtering::filter {

// Guards what filters share with their jobs and with filters that draw on other threads. Held for a moment only, never
// while something computes, draws or calls the host: a live frame would wait for it. Never destroyed.
inline std::mutex& FilterJobMutex = *new std::mutex;

}  // namespace brisel_mobile_tamm::filtering::filter
