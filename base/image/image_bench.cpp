#include <benchmark/benchmark.h>
#include <libyuv.h>

#include <cstdint>
#include <opencv2/imgproc.hpp>

#include "base/image/convert.h"
#include "base/image/crop.h"
#include "base/image/histogram.h"
#include "base/image/reorient.h"
#include "base/image/scale.h"
#include "base/port/system.h"
#include "base/thread/worker_thread_pool.h"

// A photo of 12 megapixels, beside what people would pick for the same work.
namespace brisel_mobile_tamm::base::image {
namespace {

constexpr int kWidth = 4000, kHeight = 3000;

const ImageDataWrapper& Photo() {
  static const ImageDataWrapper* photo = [] {
    auto* image = new ImageDataWrapper(kWidth, kHeight);
    uint32_t noise = 1;
    for (int y = 0; y < kHeight; ++y) {
      for (int x = 0; x < kWidth; ++x) {
        noise = noise * 1664525 + 1013904223;
        uint8_t* pixel = image->PixelPointer(x, y);
        for (int c = 0; c < 4; ++c) pixel[c] = (x * (c + 1) + y) / 28 + (noise >> (24 + c) & 15);
      }
    }
    return image;
  }();
  return *photo;
}

// Results go to images of ours as well, so that both sides pay the same for memory.
cv::Mat MatOver(const ImageDataWrapper& image) {
  return cv::Mat(image.height(), image.width(), image.type() == ImageDataType_RGBA8 ? CV_8UC4 : CV_8UC1,
                 const_cast<uint8_t*>(image.data()));
}

void Straighten(benchmark::State& state) {
  SetCpuCountForTesting(state.range(0));
  thread::WorkerThreadPool pool(nullptr);
  for (auto _ : state) StraightenImage(Photo(), 3, {100, 100, kWidth - 200, kHeight - 200}, &pool);
  SetCpuCountForTesting(0);
}
void Straighten_OpenCV(benchmark::State& state) {
  cv::setNumThreads(state.range(0));
  const cv::Mat turn = cv::getRotationMatrix2D({kWidth / 2.0f, kHeight / 2.0f}, 3, 1);
  for (auto _ : state) {
    ImageDataWrapper straight(kWidth - 200, kHeight - 200);
    cv::warpAffine(MatOver(Photo()), MatOver(straight), turn, {straight.width(), straight.height()}, cv::INTER_LINEAR,
                   cv::BORDER_REPLICATE);
  }
}
BENCHMARK(Straighten)->Arg(1)->Arg(4)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Straighten_OpenCV)->Arg(1)->Arg(4)->UseRealTime()->Unit(benchmark::kMillisecond);

void ScaleDown(benchmark::State& state) {
  for (auto _ : state) ScaleImageDown(Photo(), 512, 384);
}
// Which looks at every pixel, too; libyuv's box filter for these pixels skips most of them.
void ScaleDown_OpenCV(benchmark::State& state) {
  cv::setNumThreads(1);
  for (auto _ : state) {
    ImageDataWrapper small(512, 384);
    cv::resize(MatOver(Photo()), MatOver(small), {512, 384}, 0, 0, cv::INTER_AREA);
  }
}
BENCHMARK(ScaleDown)->Unit(benchmark::kMillisecond);
BENCHMARK(ScaleDown_OpenCV)->Unit(benchmark::kMillisecond);

void Reorient(benchmark::State& state) {
  for (auto _ : state) ReorientImage(Photo(), Orientation(state.range(0)));
}
void Reorient_libyuv(benchmark::State& state) {
  const int degrees = state.range(0) * 90;
  const int width = degrees == 180 ? kWidth : kHeight;
  for (auto _ : state) {
    ImageDataWrapper turned(width, kWidth + kHeight - width);
    libyuv::ARGBRotate(Photo().data(), kWidth * 4, turned.data(), turned.stride(), kWidth, kHeight,
                       static_cast<libyuv::RotationMode>(degrees));
  }
}
BENCHMARK(Reorient)->DenseRange(1, 7)->Unit(benchmark::kMillisecond);
BENCHMARK(Reorient_libyuv)->DenseRange(1, 3)->Unit(benchmark::kMillisecond);

void Histogram(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(ComputeImageHistogram(Photo()));
}
void Histogram_OpenCV(benchmark::State& state) {
  cv::setNumThreads(1);
  const cv::Mat photo = MatOver(Photo());
  const int bins = 256;
  const float range[] = {0, 256};
  const float* ranges[] = {range};
  cv::Mat grey, counts;
  for (auto _ : state) {
    cv::cvtColor(photo, grey, cv::COLOR_RGBA2GRAY);
    cv::calcHist(&grey, 1, nullptr, {}, counts, 1, &bins, ranges);
    for (const int channel : {0, 1, 2}) cv::calcHist(&photo, 1, &channel, {}, counts, 1, &bins, ranges);
  }
}
BENCHMARK(Histogram)->Unit(benchmark::kMillisecond);
BENCHMARK(Histogram_OpenCV)->Unit(benchmark::kMillisecond);

void Luma(benchmark::State& state) {
  for (auto _ : state) ConvertPixels(Photo().data(), kWidth, kHeight, kWidth * 4, ImageDataType_Luma8);
}
void Luma_OpenCV(benchmark::State& state) {
  cv::setNumThreads(1);
  for (auto _ : state) {
    ImageDataWrapper grey(kWidth, kHeight, ImageDataType_Luma8);
    cv::cvtColor(MatOver(Photo()), MatOver(grey), cv::COLOR_RGBA2GRAY);
  }
}
BENCHMARK(Luma)->Unit(benchmark::kMillisecond);
BENCHMARK(Luma_OpenCV)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace brisel_mobile_tamm::base::image
