#pragma once

#include <vector>

#include "base/image/imagedata_wrapper.h"
#include "base/thread/worker_thread_pool.h"
#include "pipelines/runtime/scratch_memory.h"

namespace brisel_mobile_tamm::filtering::gradedit {

// One channel of floats, not cleared.
struct FloatImage {
  FloatImage() = default;
  FloatImage(int width, int height) : width(width), height(height), values(size_t{1} * width * height) {}

  float* row(int y) { return values.data() + size_t{1} * width * y; }
  const float* row(int y) const { return values.data() + size_t{1} * width * y; }

  int width = 0, height = 0;
  ScratchVector<float> values;
};

// Calls row( y ) for each row, shared among the cores.
template <class Row>
void ForRows(int height, base::thread::WorkerThreadPool* pool, const Row& row) {
  pool->RunBands(height, [&](int first, int end) {
    for (int y = first; y < end; ++y) row(y);
  });
}

FloatImage FromLuma(const base::image::ImageDataWrapper& luma, base::thread::WorkerThreadPool* pool);  // 0 to 1

// To any size. Halves as often as possible first, so that nothing is skipped.
FloatImage Resized(const FloatImage& image, int width, int height, base::thread::WorkerThreadPool* pool);

// So that neither side exceeds the limit; a smaller image is only copied.
FloatImage FitInto(const FloatImage& image, int limit, base::thread::WorkerThreadPool* pool);

constexpr int kMostTaps = 15;  // of kernels

FloatImage GaussianBlurred(const FloatImage& image, int taps, base::thread::WorkerThreadPool* pool);

// With an odd, symmetric kernel along rows and columns. Beyond the edges the image is 0.
FloatImage Convolved(const FloatImage& image, const std::vector<float>& kernel, base::thread::WorkerThreadPool* pool);

// The same, but only every second row and column of it, beginning with the first.
FloatImage ConvolvedHalf(const FloatImage& image, const std::vector<float>& kernel,
                         base::thread::WorkerThreadPool* pool);

// With that many zeros on every side, or without them again.
FloatImage Padded(const FloatImage& image, int border, base::thread::WorkerThreadPool* pool);
FloatImage Unpadded(const FloatImage& image, int border, base::thread::WorkerThreadPool* pool);

}  // namespace brisel_mobile_tamm::filtering::gradedit
