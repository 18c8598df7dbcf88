/*
 * The histograms and the noise profile are timed on one synthetic photo, a diagonal gradient with
 * grain. An OpenCV version of the histograms runs with the same thread settings for comparison.
 */
#include <opencv2/imgproc.hpp>

#include "editing/autofix/portable/util/draw_image_testing.h"
#include "editing/autofix/portable/util/histogram_util.h"
#include "editing/autofix/portable/util/linear_noise_profile.h"
#include "pipelines/bench_photo.h"

// What the autofix measures of a photo of 12 megapixels.
namespace brisel_editing_autofix {
namespace {

const buffer_t& Photo() {
  // Drawn on the first call and kept. The grain is the top four bits of a running generator, 0 to
  // 15, so it depends on the order in which pixels are drawn.
  static const auto image = DrawImage(kWidth, kHeight, [](int x, int y) {
    static uint32_t noise = 1;
    noise = noise * 1664525 + 1013904223;
    const int grain = noise >> 28, light = (x + y) / 32;
    return Color{light + grain, light / 2 + 40 + grain, 200 - light / 2 + grain};
  });
  return image;
}

void Histograms(benchmark::State& state) {
  UseThreads(state);
  for (auto _ : state) benchmark::DoNotOptimize(HistogramSet::OfImage(Photo()));
}

// Of the channels, the luminance and the saturation, from OpenCV's own layout.
void Histograms_OpenCV(benchmark::State& state) {
  UseThreads(state);
  std::vector<cv::Mat> planes;
  for (int c = 0; c < 3; ++c) {
    // These headers copy nothing and assume three planes one behind the other without padding
    // between rows.
    planes.emplace_back(kHeight, kWidth, CV_8UC1, Photo().host + c * kWidth * kHeight);
  }
  cv::Mat photo;
  // OpenCV gets its interleaved layout before the loop, so the conversion is not timed.
  cv::merge(planes, photo);
  const int size = 256;
  // The upper end is exclusive, so 256 keeps the value 255 in the last bin.
  const float range[] = {0, 256};
  const float* ranges = range;
  cv::Mat histogram, grey, hsv;
  for (auto _ : state) {
    for (int channel = 0; channel < 3; ++channel) {
      cv::calcHist(&photo, 1, &channel, {}, histogram, 1, &size, &ranges);
    }
    cv::cvtColor(photo, grey, cv::COLOR_RGB2GRAY);
    const int first = 0, saturation = 1;
    cv::calcHist(&grey, 1, &first, {}, histogram, 1, &size, &ranges);
    cv::cvtColor(photo, hsv, cv::COLOR_RGB2HSV);
    cv::calcHist(&hsv, 1, &saturation, {}, histogram, 1, &size, &ranges);
  }
}

void NoiseProfile(benchmark::State& state) {
  brisel_editing_signals::LinearNoiseProfile profile;
  for (auto _ : state) ComputeLinearNoiseProfileWithDefaults(Photo(), &profile);
}

BENCHMARK(Histograms)->Apply(OneThreadAndAll);
BENCHMARK(Histograms_OpenCV)->Apply(OneThreadAndAll);
BENCHMARK(NoiseProfile)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace brisel_editing_autofix
