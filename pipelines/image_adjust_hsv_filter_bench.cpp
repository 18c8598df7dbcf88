#include "pipelines/image_adjust_hsv_filter.h"

#include <algorithm>

#include "pipelines/bench_photo.h"

namespace {

constexpr float kMatrix[] = {0.9f, 0.1f, 0, 0, 0, 0.9f, 0.1f, 0, 0.1f, 0, 0.9f, 0};

void AdjustHueSector(benchmark::State& state) {
  UseThreads(state);
  Picture<int16_t> hue(kWidth, kHeight);
  Picture<uint16_t> saturation(kWidth, kHeight);
  for (size_t i = 0; i < hue.elements.size(); ++i) hue.elements[i] = i * 7, saturation.elements[i] = i * 5;
  Picture<float> matrix(4, 3);
  std::copy(std::begin(kMatrix), std::end(kMatrix), matrix.elements.begin());
  Picture<uint8_t> output(kWidth, kHeight, 3);
  for (auto _ : state) image_adjust_hsv_filter(&hue, &Photo(), &matrix, &saturation, 30, 0.2f, 0.5f, 1, &output);
}
// With a hard edge: the matrix on every pixel, kept where the hue is in the sector.
void AdjustHueSector_OpenCV(benchmark::State& state) {
  UseThreads(state);
  const cv::Mat matrix(3, 4, CV_32F, const_cast<float*>(kMatrix));
  cv::Mat hue(kHeight, kWidth, CV_16S), recolored, sector, output = PhotoForOpenCv().clone();
  for (int i = 0; i < kWidth * kHeight; ++i) hue.ptr<int16_t>()[i] = i * 7;
  for (auto _ : state) {
    cv::transform(PhotoForOpenCv(), recolored, matrix);
    cv::inRange(hue, -5000, 15000, sector);
    recolored.copyTo(output, sector);
  }
}
BENCHMARK(AdjustHueSector)->Apply(OneThreadAndAll);
BENCHMARK(AdjustHueSector_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
