/*
 * Times the resize of one photo to 1600 x 1200 beside OpenCV's linear cv::resize. Both keep their
 * output through the loop, so its memory is not taken anew for each iteration.
 */
#include "pipelines/resize_image_bilinear.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"

namespace {

void Resize(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> output(1600, 1200, 3);
  for (auto _ : state) resize_image_bilinear(&Photo(), kWidth, kHeight, 3, 1600, 1200, 3, &output);
}
void Resize_OpenCV(benchmark::State& state) {
  UseThreads(state);
  cv::Mat output;
  for (auto _ : state) cv::resize(PhotoForOpenCv(), output, {1600, 1200}, 0, 0, cv::INTER_LINEAR);
}
BENCHMARK(Resize)->Apply(OneThreadAndAll);
BENCHMARK(Resize_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
