#include <benchmark/benchmark.h>

#include <opencv2/imgproc.hpp>

#include "base/image/imgproc/convolution.h"
#include "base/image/imgproc/resample.h"
#include "base/thread/pool_processor_testing.h"

// 6 megapixels of floats, with 1 and 8 threads, beside OpenCV.
namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

constexpr int kWidth = 3000, kHeight = 2000;

PixelStorage& Picture() {
  static PixelStorage* picture = [] {
    auto* image = new PixelStorage(kWidth, kHeight, 1, ElementType::kFloat);
    for (int i = 0; i < kWidth * kHeight; ++i) image->Pixel<float>(0, 0)[i] = i % 4093 * 7919 % 4093 / 4093.0f;
    return image;
  }();
  return *picture;
}

template <class Work>
void Run(benchmark::State& state, const Work& work) {
  thread::PoolProcessor processor;
  const ScratchMemory scratch;
  for (auto _ : state) {
    PixelStorage result;
    if (!work(&result, {static_cast<int>(state.range(0)), &processor})) state.SkipWithError("failed");
    benchmark::DoNotOptimize(result.Pixel(0, 0));
  }
}

template <class Work>
void RunOpenCv(benchmark::State& state, const Work& work) {
  cv::setNumThreads(state.range(0));
  const cv::Mat picture(kHeight, kWidth, CV_32F, Picture().Pixel(0, 0));
  for (auto _ : state) {
    cv::Mat result;
    work(picture, result);
    benchmark::DoNotOptimize(result.data);
  }
}

const std::vector<float> kKernel{0.1f, 0.2f, 0.4f, 0.2f, 0.1f};

void ConvolveStorage(benchmark::State& state) {
  Run(state, [](PixelStorage* out, const thread::Parallel& parallel) {
    return out->Allocate(kWidth, kHeight, 1, ElementType::kFloat) &&
           ConvolveSeparableJobs(Picture(), out, kKernel, kKernel, parallel);
  });
}
void ConvolveStorage_OpenCV(benchmark::State& state) {
  RunOpenCv(state, [](const cv::Mat& in, cv::Mat& out) {
    cv::sepFilter2D(in, out, CV_32F, kKernel, kKernel, {-1, -1}, 0, cv::BORDER_REPLICATE);
  });
}

void BlurStorage(benchmark::State& state) {
  static const std::vector<float> kernel = GaussianKernel(15);
  Run(state, [](PixelStorage* out, const thread::Parallel& parallel) {
    return out->Allocate(kWidth, kHeight, 1, ElementType::kFloat) &&
           ConvolveSeparableJobs(Picture(), out, kernel, kernel, parallel);
  });
}
void BlurStorage_OpenCV(benchmark::State& state) {
  RunOpenCv(state, [](const cv::Mat& in, cv::Mat& out) {
    cv::GaussianBlur(in, out, {15, 15}, 0, 0, cv::BORDER_REPLICATE);
  });
}

void ResizeStorage(benchmark::State& state) {
  Run(state, [](PixelStorage* out, const thread::Parallel& parallel) {
    return ResizePixelStorage(Picture(), out, 2000, 1333, ResampleMode::kBilinear, AlphaMode::kResampled, parallel);
  });
}
void ResizeStorage_OpenCV(benchmark::State& state) {
  RunOpenCv(state, [](const cv::Mat& in, cv::Mat& out) { cv::resize(in, out, {2000, 1333}); });
}

void HalveStorage(benchmark::State& state) {
  Run(state, [](PixelStorage* out, const thread::Parallel& parallel) {
    return HalvePixelStorage(Picture(), 5, out, parallel);
  });
}
// Its five weights are built in; ours may be any number of them.
void HalveStorage_OpenCV(benchmark::State& state) {
  RunOpenCv(state, [](const cv::Mat& in, cv::Mat& out) { cv::pyrDown(in, out); });
}

#define OURS(work) BENCHMARK(work)->Arg(1)->Arg(8)->UseRealTime()->Unit(benchmark::kMillisecond)
#define BOTH(work) \
  OURS(work);      \
  OURS(work##_OpenCV)
BOTH(ConvolveStorage);
BOTH(BlurStorage);
BOTH(ResizeStorage);
BOTH(HalveStorage);

}  // namespace
}  // namespace brisel_mobile_tamm::base::image::imgproc
