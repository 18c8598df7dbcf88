/*
 * Times the structure filter on a photo: with all three strengths, with each alone, and with
 * structure in full quality. Fill light and structure are skipped at strength 0, but the warmth
 * stage writes the output and so runs in each case.
 */
#include "pipelines/structure_filter.h"

#include "pipelines/bench_photo.h"

// OpenCV has nothing like it.
namespace {

struct Strengths {
  float fill_light, structure, warmth;
};

void StructureFilter(benchmark::State& state, const Strengths& strengths, bool preview) {
  UseThreads(state);
  Picture<uint8_t> structure_mask(kWidth, kHeight), output(kWidth, kHeight, 3);
  std::fill(structure_mask.elements.begin(), structure_mask.elements.end(), 200);
  for (auto _ : state) {
    structure_filter(&Photo(), &structure_mask, strengths.fill_light, preview, true, strengths.structure,
                     strengths.warmth, &output);
  }
}
BENCHMARK_CAPTURE(StructureFilter, All, Strengths{0.5, 0.5, 0.5}, true)->Apply(OneThreadAndAll);
BENCHMARK_CAPTURE(StructureFilter, Structure, Strengths{0, 0.5, 0}, true)->Apply(OneThreadAndAll);
BENCHMARK_CAPTURE(StructureFilter, FillLight, Strengths{0.5, 0, 0}, true)->Apply(OneThreadAndAll);
// Without fill light and structure, warmth works on the input's own values.
BENCHMARK_CAPTURE(StructureFilter, Warmth, Strengths{0, 0, 0.5}, true)->Apply(OneThreadAndAll);
// Without preview quality the detail comes from the gradient fix, which solves along rows and then
// columns, twice.
BENCHMARK_CAPTURE(StructureFilter, FullQuality, Strengths{0, 0.5, 0}, false)->Apply(OneThreadAndAll);

}  // namespace
