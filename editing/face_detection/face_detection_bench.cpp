#include "editing/face_detection/face_detection.h"

#include <benchmark/benchmark.h>

#include <fstream>
#include <iterator>

#include "editing/auto_enhance/halide/drawn_portrait.h"

namespace brisel_editing_face_detection {
namespace {

std::vector<uint8_t> HostModel(const std::string& name) {
  std::ifstream file(FACE_MODELS "/" + name + ".bin", std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// All that a photo of 12 megapixels without known faces costs, the reading of the models included.
void FindFaces(benchmark::State& state) {
  brisel_editing_auto_enhance_halide::DrawnPortrait portrait(4000, 3000, 2000, 1500, 600);
  FaceModuleData modules;
  modules[kFaceFinder] = HostModel("face_finder");
  modules[kLandmarks] = HostModel("face_landmarks");
  brisel_editing_filters::EditListFaceData face_data;
  for (auto _ : state) {
    if (!FillInFaceData(modules, portrait.buffer(), 800, {}, &face_data)) state.SkipWithError("no detection");
  }
  state.counters["faces"] = face_data.compact_face_params_size();
}
BENCHMARK(FindFaces)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace brisel_editing_face_detection
