#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace brisel_editing_auto_enhance_halide {

// Runs from when it is made until it is stopped. A clock that was set back counts as no time.
class Stopwatch {
 public:
  Stopwatch();

  // Nanoseconds since it was made; 0 once it is stopped.
  int64_t Elapsed() const;
  void Stop();

  // How long it ran.
  double Seconds() const { return accumulated_ns_ * 1e-9; }

 private:
  int64_t start_ns_;  // 0 when stopped
  int64_t accumulated_ns_ = 0;
};

// Measures one run over an image and its stages.
class TotalTimer {
 public:
  TotalTimer(std::string name, int pixel_count);

  void AddStage(const std::string& group, const std::string& stage, double seconds);

  // Ends the run and tells the log how long it and each stage took. Runs that fail say nothing.
  void Log();

 private:
  struct Stage {
    std::string group, name;
    double seconds;
  };

  std::string name_;
  int pixel_count_;
  std::vector<Stage> stages_;
  Stopwatch stopwatch_;
};

// Measures a stage as long as it lives; without an owner nothing is measured.
class ScopedStageTimer {
 public:
  ScopedStageTimer(TotalTimer* owner, std::string group, std::string stage);
  ~ScopedStageTimer();
  ScopedStageTimer(const ScopedStageTimer&) = delete;
  ScopedStageTimer& operator=(const ScopedStageTimer&) = delete;

 private:
  TotalTimer* owner_;
  std::string group_, stage_;
  Stopwatch stopwatch_;
};

}  // namespace brisel_editing_auto_enhance_halide
