#include "filtering/rendering/surfaces.h"

#include <benchmark/benchmark.h>

#include <opencv2/ximgproc.hpp>

#include "base/port/system.h"

// On a preview of 800 x 600 pixels, with 1 and 8 threads.
namespace brisel_mobile_tamm::filtering::rendering {
namespace {

constexpr int kWidth = 800, kHeight = 600;

base::image::ImageDataWrapper& Picture() {
  static base::image::ImageDataWrapper* picture = [] {
    auto* image = new base::image::ImageDataWrapper(kWidth, kHeight);
    for (int i = 0; i < kWidth * kHeight * 4; ++i) image->data()[i] = i % 1601 / 9 + i % 7;
    return image;
  }();
  return *picture;
}

void FindSurfaces(benchmark::State& state) {
  base::SetCpuCountForTesting(state.range(0));
  base::thread::WorkerThreadPool pool(nullptr);
  for (auto _ : state) benchmark::DoNotOptimize(Surfaces(Picture(), &pool).plainness().data());
  base::SetCpuCountForTesting(0);
}

void EvenSurfaces(benchmark::State& state) {
  base::SetCpuCountForTesting(state.range(0));
  base::thread::WorkerThreadPool pool(nullptr);
  const Surfaces surfaces(Picture(), &pool);
  std::vector<base::image::PixelVector> values = surfaces.colours();
  for (auto _ : state) surfaces.Even(&values);
  base::SetCpuCountForTesting(0);
}
void EvenSurfaces_OpenCV(benchmark::State& state) {
  cv::setNumThreads(state.range(0));
  const cv::Mat picture(kHeight, kWidth, CV_8UC4, Picture().data());
  const auto filter = cv::ximgproc::createDTFilter(picture, kWidth, 120, cv::ximgproc::DTF_RF, 5);
  cv::Mat values, even;
  picture.convertTo(values, CV_32FC4);
  for (auto _ : state) filter->filter(values, even);
}

void OneThreadAndEight(benchmark::internal::Benchmark* benchmark) {
  benchmark->Arg(1)->Arg(8)->UseRealTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK(FindSurfaces)->Apply(OneThreadAndEight);
BENCHMARK(EvenSurfaces)->Apply(OneThreadAndEight);
BENCHMARK(EvenSurfaces_OpenCV)->Apply(OneThreadAndEight);

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::rendering
