#include "pipelines/simple_bcs_filter.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"

namespace {

void BrightnessContrastSaturation(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> output(kWidth, kHeight, 3);
  for (auto _ : state) simple_bcs_filter(&Photo(), 0.2f, 0.3f, 1, 0.4f, &output);
}
// The least that it could be: luminance, and one table for all pixels.
void BrightnessContrastSaturation_OpenCV(benchmark::State& state) {
  UseThreads(state);
  const cv::Mat table(1, 256, CV_8U, cv::Scalar(7));
  cv::Mat luminance, output;
  for (auto _ : state) {
    cv::cvtColor(PhotoForOpenCv(), luminance, cv::COLOR_RGB2GRAY);
    cv::LUT(PhotoForOpenCv(), table, output);
  }
}
BENCHMARK(BrightnessContrastSaturation)->Apply(OneThreadAndAll);
BENCHMARK(BrightnessContrastSaturation_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
