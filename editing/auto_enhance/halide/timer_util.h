#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace brisel_editing_auto_enhance_halide {

// Nanoseconds since it was made. A clock that was set back counts as no time.
class Stopwatch {
 public:
  Stopwatch();
  int64_t Elapsed() const;

 private:
  int64_t start_ns_;
};

// Measures one run over an image and its stages.
class TotalTimer {
 public:
  TotalTimer(std::string name, int pixel_count);

  void AddStage(const std::string& group, const std::string& stage, double seconds);

  // Tells the log how long each stage and the whole run took. Runs that fail say nothing.
  void Log() const;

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
