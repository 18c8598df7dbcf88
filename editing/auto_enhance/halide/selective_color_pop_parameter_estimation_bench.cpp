/*
 * Times the hue statistics together with the estimate made from them. Both benchmarks convert the
 * photo before their loops, so the conversion isn't measured.
 */
#include "editing/auto_enhance/halide/selective_color_pop_parameter_estimation.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"

// Beside a histogram of hues and saturations.
namespace brisel_editing_auto_enhance_halide {
namespace {

void EstimateColorPop(benchmark::State& state) {
  UseThreads(state);
  PerceptualHSV planes;
  planes.Init(&Photo());
  AutoEnhancePipelineParams params;
  for (auto _ : state) {
    // Starts afresh in each round because Add accumulates; counts and height would otherwise grow
    // with the iterations.
    HueStatistics hues;
    hues.Add(planes);
    EstimateSelectiveColorPopParams(hues, 1, &params);
  }
}
void EstimateColorPop_OpenCV(benchmark::State& state) {
  UseThreads(state);
  cv::Mat hsv, histogram;
  cv::cvtColor(PhotoForOpenCv(), hsv, cv::COLOR_RGB2HSV);
  // OpenCV stores 8-bit hues in steps of two degrees, so 12 bins over 180 are 30 degrees each, as
  // wide as the sky and foliage ranges.
  const int channels[] = {0, 1}, sizes[] = {12, 256};
  const float hues[] = {0, 180}, saturations[] = {0, 256};
  const float* ranges[] = {hues, saturations};
  for (auto _ : state) cv::calcHist(&hsv, 1, channels, cv::noArray(), histogram, 2, sizes, ranges);
}
BENCHMARK(EstimateColorPop)->Apply(OneThreadAndAll);
BENCHMARK(EstimateColorPop_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
