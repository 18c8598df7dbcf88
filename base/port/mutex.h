#pragma once

#include <pthread.h>

namespace brisel_mobile_tamm::base {

// Usable from the first static initialiser to the last thread at exit: it needs neither construction nor destruction.
class Mutex {
 public:
  constexpr Mutex() = default;
  Mutex(const Mutex&) = delete;
  Mutex& operator=(const Mutex&) = delete;

  void Lock();
  void Unlock();
  void ReaderLock() { Lock(); }
  void ReaderUnlock() { Unlock(); }

 private:
  pthread_mutex_t pthread_mutex_ = PTHREAD_MUTEX_INITIALIZER;
};

class MutexLock {
 public:
  explicit MutexLock(Mutex& mutex) : mutex_(mutex) { mutex_.Lock(); }
  ~MutexLock() { mutex_.Unlock(); }
  MutexLock(const MutexLock&) = delete;
  MutexLock& operator=(const MutexLock&) = delete;

 private:
  Mutex& mutex_;
};

}  // namespace brisel_mobile_tamm::base
