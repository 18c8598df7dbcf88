#include "editing/auto_enhance/halide/timer_util.h"

#include <gmock/gmock.h>

namespace brisel_editing_auto_enhance_halide {
namespace {

TEST(TotalTimer, TellsEachStageAndTheWhole) {
  TotalTimer timer("Auto Enhance", 3 << 20);
  timer.AddStage("filter", "bcs", 0.25);
  { const ScopedStageTimer stage(&timer, "estimate", "vignette"); }
  { const ScopedStageTimer unmeasured(nullptr, "filter", "lut"); }
  testing::internal::CaptureStderr();
  timer.Log();
  EXPECT_THAT(testing::internal::GetCapturedStderr(),
              testing::MatchesRegex(".* Auto Enhance filter bcs took 0.25s, 12 MPix/s\n"
                                    ".* Auto Enhance estimate vignette took .*s, .* MPix/s\n"
                                    ".* Total time for Auto Enhance is .* s, .* MPix/s\n"));
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
