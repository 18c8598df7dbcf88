#include "editing/face_detection/face_detection.h"

#include <benchmark/benchmark.h>

#include "editing/auto_enhance/halide/drawn_portrait_testing.h"
#include "editing/face_detection/host_models_testing.h"

namespace brisel_editing_face_detection {
namespace {

// All that a photo of 12 megapixels without known faces costs, the reading of the models included.
void FindFaces(benchmark::State& state) {
  brisel_editing_auto_enhance_halide::DrawnPortrait portrait(4000, 3000, 2000, 1500, 600);
  const FaceModuleData modules = HostModels();
  brisel_editing_filters::EditListFaceData face_data;
  for (auto _ : state) {
    if (!FillInFaceData(modules, portrait.buffer(), 800, {}, &face_data)) state.SkipWithError("no detection");
  }
  state.counters["faces"] = face_data.compact_face_params_size();
}
BENCHMARK(FindFaces)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace brisel_editing_face_detection
