#include "editing/auto_enhance/halide/teeth_whitening_parameter_estimation.h"

#include <benchmark/benchmark.h>

#include "editing/auto_enhance/halide/bench_portrait.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

// A smile in a photo of 12 megapixels; the time should grow with the face alone.
struct Smile {
  explicit Smile(int face_width) : portrait(Portrait(face_width)) {
    *faces.Add() = portrait.FaceParams();
    whitened.InitFromBuffer(portrait.buffer());
  }

  DrawnPortrait& portrait;
  AlignedImageBuffer whitened;
  Faces faces;
  brisel_editing_signals_teeth_whitening::TeethWhiteningModelData models;
};

void TeethModels(benchmark::State& state) {
  Smile smile(state.range(0));
  for (auto _ : state) ComputeTeethModelsAllFaces(smile.portrait.buffer(), smile.faces, &smile.models);
}
BENCHMARK(TeethModels)->Arg(250)->Arg(1000)->Unit(benchmark::kMillisecond);

void TeethWhitening(benchmark::State& state) {
  Smile smile(state.range(0));
  ComputeTeethModelsAllFaces(smile.portrait.buffer(), smile.faces, &smile.models);
  for (auto _ : state) {
    ApplyTeethWhiteningAllFaces(smile.portrait.buffer(), smile.faces, smile.models, 0.5f, smile.whitened.buffer());
  }
}
BENCHMARK(TeethWhitening)->Arg(250)->Arg(1000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
