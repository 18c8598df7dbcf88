#include "editing/auto_enhance/redeye/red_eye_filter.h"

#include <benchmark/benchmark.h>

#include "editing/auto_enhance/halide/bench_portrait.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

// The time should not grow with the photo, only with the boxes.
void RedEyes(benchmark::State& state) {
  DrawnPortrait& portrait = Portrait(state.range(0));
  const buffer_t& original = *portrait.buffer();
  const auto parameters = portrait.RedEyes();
  AlignedImageBuffer photo;
  photo.InitFromBuffer(&original);
  const int left = portrait.Column(-1), top = portrait.Row(-1);
  const buffer_t red_eyes = Window(original, left, top, portrait.Column(1) - left, portrait.Row(0) - top);
  for (auto _ : state) {
    CopyBufferContents(&red_eyes, photo.buffer());  // takes next to no time
    AutoEnhanceRedEyeFilter(photo.buffer(), parameters, photo.buffer());
  }
}
BENCHMARK(RedEyes)->Arg(250)->Arg(1000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
