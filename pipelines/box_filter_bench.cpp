#include "pipelines/box_filter.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"

namespace {

// The second argument is the diameter.
void Box(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> output(kWidth, kHeight, 3);
  for (auto _ : state) box_filter(&Photo(), state.range(1), &output);
}
void Box_OpenCV(benchmark::State& state) {
  UseThreads(state);
  const int diameter = state.range(1);
  cv::Mat output;
  for (auto _ : state) cv::blur(PhotoForOpenCv(), output, {diameter, diameter}, {-1, -1}, cv::BORDER_REPLICATE);
}
void ThreadsAndDiameters(benchmark::internal::Benchmark* benchmark) {
  benchmark->ArgsProduct({{1, std::thread::hardware_concurrency()}, {5, 31}});
  benchmark->UseRealTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK(Box)->Apply(ThreadsAndDiameters);
BENCHMARK(Box_OpenCV)->Apply(ThreadsAndDiameters);

}  // namespace
