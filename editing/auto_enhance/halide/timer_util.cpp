#include "editing/auto_enhance/halide/timer_util.h"

#include <algorithm>
#include <utility>

#include "base/port/logging.h"
#include "base/port/system.h"

namespace brisel_editing_auto_enhance_halide {

using brisel_mobile_tamm::base::GetCurrentTimeNanos;

Stopwatch::Stopwatch() : start_ns_(GetCurrentTimeNanos()) {}

int64_t Stopwatch::Elapsed() const {
  return start_ns_ < 1 ? 0 : std::max<int64_t>(0, GetCurrentTimeNanos() - start_ns_);
}

void Stopwatch::Stop() {
  accumulated_ns_ += Elapsed();
  start_ns_ = 0;
}

TotalTimer::TotalTimer(std::string name, int pixel_count) : name_(std::move(name)), pixel_count_(pixel_count) {}

void TotalTimer::AddStage(const std::string& group, const std::string& stage, double seconds) {
  stages_.push_back({group, stage, seconds});
}

void TotalTimer::Log() {
  stopwatch_.Stop();
  const double total = stopwatch_.Seconds();
  const float megapixels = pixel_count_ * 9.536743e-7f;  // 2^20 pixels
  for (const Stage& stage : stages_) {
    LOG(INFO) << name_ << " " << stage.group << " " << stage.name << " took " << stage.seconds << "s, "
              << megapixels / stage.seconds << " MPix/s";
  }
  LOG(INFO) << "Total time for " << name_ << " is " << total << " s, " << megapixels / total << " MPix/s";
}

ScopedStageTimer::ScopedStageTimer(TotalTimer* owner, std::string group, std::string stage)
    : owner_(owner), group_(std::move(group)), stage_(std::move(stage)) {}

ScopedStageTimer::~ScopedStageTimer() {
  if (owner_ == nullptr) return;
  stopwatch_.Stop();
  owner_->AddStage(group_, stage_, stopwatch_.Seconds());
}

}  // namespace brisel_editing_auto_enhance_halide
