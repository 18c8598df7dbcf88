/*
 * Times HistogramSet::OfImage on a photo beside the OpenCV calls that count comparable things,
 * both with the same choice of threads.
 */
#include "editing/autofix/portable/util/histogram_util.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"

namespace brisel_editing_autofix {
namespace {

void Histograms(benchmark::State& state) {
  UseThreads(state);
  // DoNotOptimize keeps the compiler from dropping a result that nobody reads.
  for (auto _ : state) benchmark::DoNotOptimize(HistogramSet::OfImage(Photo()));
}
// Of the channels, the luminance and the saturation.
void Histograms_OpenCV(benchmark::State& state) {
  UseThreads(state);
  const int size = 256;
  // The upper limit is exclusive, so 256 is needed for 255 to be counted.
  const float range[] = {0, 256};
  const float* ranges = range;
  cv::Mat histogram, grey, hsv;
  for (auto _ : state) {
    for (int channel = 0; channel < 3; ++channel) {
      cv::calcHist(&PhotoForOpenCv(), 1, &channel, {}, histogram, 1, &size, &ranges);
    }
    cv::cvtColor(PhotoForOpenCv(), grey, cv::COLOR_RGB2GRAY);
    const int first = 0, saturation = 1;
    cv::calcHist(&grey, 1, &first, {}, histogram, 1, &size, &ranges);
    cv::cvtColor(PhotoForOpenCv(), hsv, cv::COLOR_RGB2HSV);
    // Here each pixel counts once, whereas OfImage weighs saturation by brightness.
    cv::calcHist(&hsv, 1, &saturation, {}, histogram, 1, &size, &ranges);
  }
}
BENCHMARK(Histograms)->Apply(OneThreadAndAll);
BENCHMARK(Histograms_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
}  // namespace brisel_editing_autofix
