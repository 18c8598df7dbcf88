#include "pipelines/hsv_conversion.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"

namespace {

void HsvConversion(benchmark::State& state) {
  UseThreads(state);
  Picture<int16_t> hue(kWidth, kHeight);
  Picture<uint16_t> saturation(kWidth, kHeight), value(kWidth, kHeight);
  for (auto _ : state) hsv_conversion(&Photo(), &hue, &saturation, &value);
}
void HsvConversion_OpenCV(benchmark::State& state) {
  UseThreads(state);
  cv::Mat output;
  for (auto _ : state) cv::cvtColor(PhotoForOpenCv(), output, cv::COLOR_RGB2HSV_FULL);
}
BENCHMARK(HsvConversion)->Apply(OneThreadAndAll);
BENCHMARK(HsvConversion_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
