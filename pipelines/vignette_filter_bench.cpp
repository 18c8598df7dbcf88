#include "pipelines/vignette_filter.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"

namespace {

void Vignette(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> output(kWidth, kHeight, 3);
  for (auto _ : state) vignette_filter(&Photo(), 0.5f, 0.5f, 0.5f, 0.3f, -0.5f, &output);
}
// The same way without the circle, and in bytes all along: a table, luma and chroma, a table, and back.
void Vignette_OpenCV(benchmark::State& state) {
  UseThreads(state);
  const cv::Mat table(1, 256, CV_8U, cv::Scalar(7));
  cv::Mat adjusted, luma_and_chroma, output;
  for (auto _ : state) {
    cv::LUT(PhotoForOpenCv(), table, adjusted);
    cv::cvtColor(adjusted, luma_and_chroma, cv::COLOR_RGB2YCrCb);
    cv::LUT(luma_and_chroma, table, adjusted);
    cv::cvtColor(adjusted, output, cv::COLOR_YCrCb2RGB);
  }
}
BENCHMARK(Vignette)->Apply(OneThreadAndAll);
BENCHMARK(Vignette_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
