#pragma once

#include <HalideRuntime.h>
#include <benchmark/benchmark.h>

#include <opencv2/core.hpp>
#include <thread>

#include "pipelines/picture_testing.h"

// What the benchmarks of pipelines share: a photo of 12 megapixels for us and for OpenCV, each in its own layout, and
// the same number of threads for both, one and then one a core.
constexpr int kWidth = 4000, kHeight = 3000;

inline uint8_t PhotoElement(int x, int y, int c) { return (x * (c + 1) + y) / 28 + ((x * 37 + y * 101) & 15); }

inline Picture<uint8_t>& Photo() {
  static auto* photo = [] {
    auto* picture = new Picture<uint8_t>(kWidth, kHeight, 3);
    for (int c = 0; c < 3; ++c) {
      for (int y = 0; y < kHeight; ++y) {
        for (int x = 0; x < kWidth; ++x) (*picture)(x, y, c) = PhotoElement(x, y, c);
      }
    }
    return picture;
  }();
  return *photo;
}

inline const cv::Mat& PhotoForOpenCv() {
  static auto* photo = [] {
    auto* mat = new cv::Mat(kHeight, kWidth, CV_8UC3);
    for (int y = 0; y < kHeight; ++y) {
      for (int x = 0; x < kWidth; ++x) {
        for (int c = 0; c < 3; ++c) mat->ptr(y, x)[c] = PhotoElement(x, y, c);
      }
    }
    return mat;
  }();
  return *photo;
}

// At the beginning of each benchmark.
inline void UseThreads(const benchmark::State& state) {
  halide_shutdown_thread_pool();  // it never shrinks
  halide_set_num_threads(state.range(0));
  cv::setNumThreads(state.range(0));
  Photo(), PhotoForOpenCv();  // drawn now, not while the clock runs
}

// BENCHMARK(X)->Apply(OneThreadAndAll);
inline void OneThreadAndAll(benchmark::internal::Benchmark* benchmark) {
  benchmark->Arg(1)->Arg(std::thread::hardware_concurrency())->UseRealTime()->Unit(benchmark::kMillisecond);
}
