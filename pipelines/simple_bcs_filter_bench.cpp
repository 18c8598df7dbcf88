#include "pipelines/simple_bcs_filter.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"

namespace {

void BrightnessContrastSaturation(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> output(kWidth, kHeight, 3);
  for (auto _ : state) simple_bcs_filter(&Photo(), 0.2f, 0.3f, 1, 0.4f, &output);
}
// Without our precision: saturation by a matrix, rounded to bytes, then one small table that is filled beforehand.
void BrightnessContrastSaturation_OpenCV(benchmark::State& state) {
  UseThreads(state);
  const cv::Matx33f saturation(1.3f, -0.2f, -0.1f, -0.1f, 1.2f, -0.1f, -0.1f, -0.2f, 1.3f);
  const cv::Mat table(1, 256, CV_8U, cv::Scalar(7));
  cv::Mat saturated, output;
  for (auto _ : state) {
    cv::transform(PhotoForOpenCv(), saturated, saturation);
    cv::LUT(saturated, table, output);
  }
}
BENCHMARK(BrightnessContrastSaturation)->Apply(OneThreadAndAll);
BENCHMARK(BrightnessContrastSaturation_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
