#include "editing/auto_enhance/halide/selective_color_pop_parameter_estimation.h"

#include <benchmark/benchmark.h>

#include <opencv2/imgproc.hpp>

// A photo of 12 megapixels, beside a conversion and a histogram of hues and saturations by OpenCV.
namespace brisel_editing_auto_enhance_halide {
namespace {

constexpr int kWidth = 4000, kHeight = 3000;

uint8_t Shade(int x, int y, int channel) { return (x * (channel + 1) + y * (3 - channel)) / 40; }

const buffer_t* Photo() {
  static const AlignedImageBuffer* photo = [] {
    auto* image = new AlignedImageBuffer;
    image->InitFromDimensions(kWidth, kHeight, 3, 1, 32);
    const buffer_t& pixels = *image->buffer();
    for (int c = 0; c < 3; ++c) {
      for (int y = 0; y < kHeight; ++y) {
        for (int x = 0; x < kWidth; ++x) pixels.host[x + y * pixels.stride[1] + c * pixels.stride[2]] = Shade(x, y, c);
      }
    }
    return image;
  }();
  return photo->buffer();
}

void ConvertToHsv(benchmark::State& state) {
  PerceptualHSV planes;
  planes.Init(Photo());
  for (auto _ : state) planes.Init(Photo());
}
void EstimateColorPop(benchmark::State& state) {
  PerceptualHSV planes;
  planes.Init(Photo());
  AutoEnhancePipelineParams params;
  for (auto _ : state) EstimateSelectiveColorPopParams(planes, 1, &params);
}
BENCHMARK(ConvertToHsv)->Unit(benchmark::kMillisecond);
BENCHMARK(EstimateColorPop)->Unit(benchmark::kMillisecond);

cv::Mat PhotoForOpenCv() {
  cv::Mat photo(kHeight, kWidth, CV_8UC3);
  for (int y = 0; y < kHeight; ++y) {
    for (int x = 0; x < kWidth; ++x) photo.at<cv::Vec3b>(y, x) = {Shade(x, y, 0), Shade(x, y, 1), Shade(x, y, 2)};
  }
  return photo;
}

void ConvertToHsv_OpenCV(benchmark::State& state) {
  cv::setNumThreads(1);
  const cv::Mat photo = PhotoForOpenCv();
  cv::Mat hsv;
  for (auto _ : state) cv::cvtColor(photo, hsv, cv::COLOR_RGB2HSV);
}
void HueHistogram_OpenCV(benchmark::State& state) {
  cv::setNumThreads(1);
  cv::Mat hsv, histogram;
  cv::cvtColor(PhotoForOpenCv(), hsv, cv::COLOR_RGB2HSV);
  const int channels[] = {0, 1}, sizes[] = {12, 256};
  const float hues[] = {0, 180}, saturations[] = {0, 256};
  const float* ranges[] = {hues, saturations};
  for (auto _ : state) cv::calcHist(&hsv, 1, channels, cv::noArray(), histogram, 2, sizes, ranges);
}
BENCHMARK(ConvertToHsv_OpenCV)->Unit(benchmark::kMillisecond);
BENCHMARK(HueHistogram_OpenCV)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
