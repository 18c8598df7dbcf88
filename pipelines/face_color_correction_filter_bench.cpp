#include "pipelines/face_color_correction_filter.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"

namespace {

void CorrectFaceColor(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> output(kWidth, kHeight, 3);
  for (auto _ : state) face_color_correction_filter(&Photo(), 1.2f, 0.9f, &output);
}
// To XYZ and back, without the sRGB curve.
void CorrectFaceColor_OpenCV(benchmark::State& state) {
  UseThreads(state);
  cv::Mat xyz, output;
  for (auto _ : state) {
    cv::cvtColor(PhotoForOpenCv(), xyz, cv::COLOR_RGB2XYZ);
    cv::cvtColor(xyz, output, cv::COLOR_XYZ2RGB);
  }
}
BENCHMARK(CorrectFaceColor)->Apply(OneThreadAndAll);
BENCHMARK(CorrectFaceColor_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
