#include "pipelines/domain_transform_interactive.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"

namespace {

constexpr int kFaceWidth = 1600, kFaceHeight = 1200;

void SmoothBetweenEdges(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> output(kFaceWidth, kFaceHeight, 3);
  buffer_t face = Photo();
  face.extent[0] = kFaceWidth, face.extent[1] = kFaceHeight;
  for (auto _ : state) domain_transform_interactive(&face, 0.3f, 20, &output);
}
// What OpenCV has for the purpose, with as small a window as would do.
void SmoothBetweenEdges_OpenCV(benchmark::State& state) {
  UseThreads(state);
  const cv::Mat face = PhotoForOpenCv()(cv::Rect(0, 0, kFaceWidth, kFaceHeight));
  cv::Mat output;
  for (auto _ : state) cv::bilateralFilter(face, output, 9, 25, 20);
}
BENCHMARK(SmoothBetweenEdges)->Apply(OneThreadAndAll);
BENCHMARK(SmoothBetweenEdges_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
