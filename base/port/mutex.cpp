#include "base/port/mutex.h"

#include "base/port/logging.h"

namespace brisel_mobile_tamm::base {

// Both calls run inside CHECK, so a pthread error ends the process.
void Mutex::Lock() { CHECK(0 == pthread_mutex_lock(&pthread_mutex_)); }

void Mutex::Unlock() { CHECK(0 == pthread_mutex_unlock(&pthread_mutex_)); }

}  // namespace brisel_mobile_tamm::base
