/*
 * Times convolution, blur and resizing against their OpenCV counterparts, and the Poisson solver
 * and the whole tone map alone. Run() and RunOpenCv() feed the same picture to either side, with
 * the benchmark's argument as the number of threads. The macros at the end register the functions,
 * BOTH() finding the counterpart by its _OpenCV suffix.
 */
#include "filtering/gradedit/float_image.h"

#include <benchmark/benchmark.h>

#include <opencv2/imgproc.hpp>

#include "base/port/system.h"
#include "filtering/gradedit/poisson.h"
#include "filtering/gradedit/tone_map.h"

// 6 megapixels of floats, with 1 and 8 threads, beside OpenCV. Larger results would mostly time the fresh pages that
// OpenCV then gets from the system.
namespace brisel_mobile_tamm::filtering::gradedit {
namespace {

// Built at the first call and never freed, so that all benchmarks share it.
FloatImage& Picture() {
  static FloatImage* picture = [] {
    auto* image = new FloatImage(3000, 2000);
    // A scattered pattern from 0 to below 1 that is the same in each run.
    for (size_t i = 0; i < image->values.size(); ++i) image->values[i] = i * 7919 % 4093 / 4093.0f;
    return image;
  }();
  return *picture;
}

template <class Work>
void Run(benchmark::State& state, const Work& work) {
  // Has to come before the pool, which is not told a count itself.
  base::SetCpuCountForTesting(state.range(0));
  base::thread::WorkerThreadPool pool(nullptr);
  const ScratchMemory scratch;
  for (auto _ : state) benchmark::DoNotOptimize(work(Picture(), &pool).values.data());
  base::SetCpuCountForTesting(0);
}

template <class Work>
void RunOpenCv(benchmark::State& state, const Work& work) {
  cv::setNumThreads(state.range(0));
  // Wraps the pixels without copying them.
  const cv::Mat picture(Picture().height, Picture().width, CV_32F, Picture().values.data());
  for (auto _ : state) {
    // New in each round, so that allocation is timed as it is for the functions that return an
    // image.
    cv::Mat result;
    work(picture, result);
    benchmark::DoNotOptimize(result.data);
  }
}

const std::vector<float> kKernel{0.1f, 0.2f, 0.4f, 0.2f, 0.1f};

void Convolve(benchmark::State& state) {
  Run(state, [](const FloatImage& in, auto* pool) { return Convolved(in, kKernel, pool); });
}
void Convolve_OpenCV(benchmark::State& state) {
  RunOpenCv(state, [](const cv::Mat& in, cv::Mat& out) {
    // Zeros beyond the edges, as in Convolved().
    cv::sepFilter2D(in, out, CV_32F, kKernel, kKernel, {-1, -1}, 0, cv::BORDER_CONSTANT);
  });
}

void Blur(benchmark::State& state) {
  Run(state, [](const FloatImage& in, auto* pool) { return GaussianBlurred(in, 15, pool); });
}
void Blur_OpenCV(benchmark::State& state) {
  RunOpenCv(state, [](const cv::Mat& in, cv::Mat& out) {
    // A sigma of 0 lets OpenCV derive it from the 15 taps; the edges repeat as in
    // GaussianBlurred().
    cv::GaussianBlur(in, out, {15, 15}, 0, 0, cv::BORDER_REPLICATE);
  });
}

void Resize(benchmark::State& state) {
  // 2000 is more than half of 3000, so this times the interpolation without any halving.
  Run(state, [](const FloatImage& in, auto* pool) { return Resized(in, 2000, 1333, pool); });
}
void Resize_OpenCV(benchmark::State& state) {
  RunOpenCv(state, [](const cv::Mat& in, cv::Mat& out) { cv::resize(in, out, {2000, 1333}); });
}

void Poisson(benchmark::State& state) {
  Run(state, [](const FloatImage& in, auto* pool) { return SolvePoisson(in, pool); });
}

void WholeToneMap(benchmark::State& state) {
  constexpr ToneMapSettings kDefaults = {0.001f, 0.999f, 0.65f, 0.865f, 0.0075f, 0.525f, 9};
  // Stays false, so that no round is cut short.
  const std::atomic<bool> cancelled{false};
  base::SetCpuCountForTesting(state.range(0));
  base::thread::WorkerThreadPool pool(nullptr);
  for (auto _ : state) benchmark::DoNotOptimize(ComputeToneMap(Picture(), kDefaults, cancelled, &pool).levels.data());
  base::SetCpuCountForTesting(0);
}

// Wall time, because the processor time of the calling thread would miss the work of the others.
#define OURS(work) BENCHMARK(work)->Arg(1)->Arg(8)->UseRealTime()->Unit(benchmark::kMillisecond)
#define BOTH(work) \
  OURS(work);      \
  OURS(work##_OpenCV)
BOTH(Convolve);
BOTH(Blur);
BOTH(Resize);
OURS(Poisson);
OURS(WholeToneMap);

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::gradedit
