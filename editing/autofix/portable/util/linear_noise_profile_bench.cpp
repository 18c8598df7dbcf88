#include "editing/autofix/portable/util/linear_noise_profile.h"

#include "pipelines/bench_photo.h"

namespace brisel_editing_autofix {
namespace {

void NoiseProfile(benchmark::State& state) {
  brisel_editing_signals::LinearNoiseProfile profile;
  for (auto _ : state) ComputeLinearNoiseProfileWithDefaults(Photo(), &profile);
}
BENCHMARK(NoiseProfile)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace brisel_editing_autofix
