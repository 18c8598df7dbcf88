#include "filtering/rendering/ant_blur.h"

#include <benchmark/benchmark.h>

#include <opencv2/imgproc.hpp>

#include "base/port/system.h"
#include "filtering/filter/local_structure_curves.h"

// What filters prepare on the CPU, on a picture of 3 megapixels, with 1 and 8 threads.
namespace brisel_mobile_tamm::filtering::rendering {
namespace {

using base::image::ImageDataWrapper;

ImageDataWrapper& Picture() {
  static ImageDataWrapper* picture = [] {
    auto* image = new ImageDataWrapper(2048, 1536);
    for (unsigned i = 0; i < 2048 * 1536 * 4; ++i) image->data()[i] = i * 7919 % 4093 / 17;
    return image;
  }();
  return *picture;
}

cv::Mat PictureForOpenCv() { return cv::Mat(1536, 2048, CV_8UC4, Picture().data()); }

template <class Work>
void Run(benchmark::State& state, const Work& work) {
  base::SetCpuCountForTesting(state.range(0));
  base::thread::WorkerThreadPool pool(nullptr);
  for (auto _ : state) benchmark::DoNotOptimize(work(&pool));
  base::SetCpuCountForTesting(0);
}

void Blur(benchmark::State& state) {
  Run(state, [](auto* pool) { return AntBlurConstantAnt(Picture(), 0.1f, pool); });
}
// The four passes carry light as far as this Gaussian.
void Blur_OpenCV(benchmark::State& state) {
  cv::setNumThreads(state.range(0));
  for (auto _ : state) {
    cv::Mat result;
    cv::GaussianBlur(PictureForOpenCv(), result, {}, 13.4);
    benchmark::DoNotOptimize(result.data);
  }
}

void RadialBlur(benchmark::State& state) {
  Run(state, [](auto* pool) { return AntBlurFixedPoint(Picture(), {0.5f, 0.5f}, 0.3f, 1, pool); });
}
void DramaEnvelopes(benchmark::State& state) {
  Run(state, [](auto* pool) { return AntBlurDrama(Picture(), pool); });
}
void TuneImageBlur(benchmark::State& state) {
  Run(state, [](auto* pool) { return AntBlurTuneImageFilter(Picture(), pool); });
}

void LocalStructure(benchmark::State& state) {
  Run(state, [](auto* pool) {
    filter::LocalStructureCurves structure;
    structure.ComputeCurves(Picture(), pool);
    return structure.curves[0];
  });
}
void LocalStructure_OpenCV(benchmark::State& state) {
  cv::setNumThreads(state.range(0));
  const auto clahe = cv::createCLAHE(4, {25, 19});
  for (auto _ : state) {
    cv::Mat grey, result;
    cv::cvtColor(PictureForOpenCv(), grey, cv::COLOR_RGBA2GRAY);
    clahe->apply(grey, result);
    benchmark::DoNotOptimize(result.data);
  }
}

void OneThreadAndEight(benchmark::internal::Benchmark* benchmark) {
  benchmark->Arg(1)->Arg(8)->UseRealTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK(Blur)->Apply(OneThreadAndEight);
BENCHMARK(Blur_OpenCV)->Apply(OneThreadAndEight);
BENCHMARK(RadialBlur)->Apply(OneThreadAndEight);
BENCHMARK(DramaEnvelopes)->Apply(OneThreadAndEight);
BENCHMARK(TuneImageBlur)->Apply(OneThreadAndEight);
BENCHMARK(LocalStructure)->Apply(OneThreadAndEight);
BENCHMARK(LocalStructure_OpenCV)->Apply(OneThreadAndEight);

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::rendering
