#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/image/imgproc/matrix_mn.h"
#include "base/image/imgproc/pixel_storage.h"
#include "base/thread/job_processor.h"

namespace brisel_mobile_tamm::base::image::imgproc {

// Which outputs of a region a pass computes, and which taps of its kernel it uses. The others stay as they are.
struct ConvolutionSpec {
  int32_t start_column = 0, start_row = 0, first_tap = 0;
  int32_t column_step = 1, row_step = 1, tap_step = 1;
};

bool KernelIsSymmetric(const float* kernel, int32_t length);

// A bell of weights that are 1 together.
std::vector<float> GaussianKernel(int32_t length);

// Each output is the sum of the pixels around it, weighted by a kernel whose middle lies on it. Pixels outside the
// region count, too; beyond the allocation, the nearest does. Source and destination have regions of one size, and
// share no memory. Bytes and shorts are cut off to what they hold. All answer false, and log why, when sizes don't fit.
bool ConvolveHorizontal(const PixelStorage& source, PixelStorage* destination, const float* kernel, int32_t length,
                        bool symmetric, const ConvolutionSpec& spec = {});
bool ConvolveVertical(const PixelStorage& source, PixelStorage* destination, const float* kernel, int32_t length,
                      bool symmetric, const ConvolutionSpec& spec = {});

// A destination of another size gets that of the source.
bool ConvolveHorizontalMatrix(const MatrixMN& source, MatrixMN* destination, const float* kernel, int32_t length,
                              const ConvolutionSpec& spec = {});
bool ConvolveVerticalMatrix(const MatrixMN& source, MatrixMN* destination, const float* kernel, int32_t length,
                            const ConvolutionSpec& spec = {});

enum class Direction { kHorizontal = 0, kVertical = 1 };

// One band of a pass. The kernel stays the caller's.
class Convolution1DJob : public thread::Job {
 public:
  Convolution1DJob(PixelStorage source, PixelStorage destination, Direction direction, const float* kernel,
                   int32_t length, bool symmetric, const ConvolutionSpec& spec)
      : source_(std::move(source)),
        destination_(std::move(destination)),
        direction_(direction),
        kernel_(kernel),
        length_(length),
        symmetric_(symmetric),
        spec_(spec) {}

  void Run(void* argument) override;
  const PixelStorage& destination() const { return destination_; }

 private:
  PixelStorage source_, destination_;
  Direction direction_;
  const float* kernel_;
  int32_t length_;
  bool symmetric_;
  ConvolutionSpec spec_;
};

// At most that many, of whole rows.
std::vector<std::unique_ptr<Convolution1DJob>> MakeConvolutionJobs(const PixelStorage& source,
                                                                   const PixelStorage& destination, Direction direction,
                                                                   const float* kernel, int32_t length, bool symmetric,
                                                                   const ConvolutionSpec& spec, int32_t job_count);

bool ConvolveHorizontalJobs(const PixelStorage& source, PixelStorage* destination, const float* kernel, int32_t length,
                            bool symmetric, const ConvolutionSpec& spec, int32_t job_count,
                            thread::JobProcessor* processor);
bool ConvolveVerticalJobs(const PixelStorage& source, PixelStorage* destination, const float* kernel, int32_t length,
                          bool symmetric, const ConvolutionSpec& spec, int32_t job_count,
                          thread::JobProcessor* processor);
bool ConvolveHorizontalJobs(const MatrixMN& source, MatrixMN* destination, const float* kernel, int32_t length,
                            const ConvolutionSpec& spec, int32_t job_count, thread::JobProcessor* processor);
bool ConvolveVerticalJobs(const MatrixMN& source, MatrixMN* destination, const float* kernel, int32_t length,
                          const ConvolutionSpec& spec, int32_t job_count, thread::JobProcessor* processor);

// Along rows, then along columns. Rows outside the region count unfiltered in the second step.
bool ConvolveSeparable(const PixelStorage& source, PixelStorage* destination, const float* kernel_x, int32_t length_x,
                       bool symmetric_x, const float* kernel_y, int32_t length_y, bool symmetric_y);
bool ConvolveSeparableJobs(const PixelStorage& source, PixelStorage* destination, const float* kernel_x,
                           int32_t length_x, const float* kernel_y, int32_t length_y, int32_t job_count,
                           thread::JobProcessor* processor);
bool ConvolveSeparableJobs(const MatrixMN& source, MatrixMN* destination, const float* kernel_x, int32_t length_x,
                           const float* kernel_y, int32_t length_y, int32_t job_count, thread::JobProcessor* processor);

// With an n-tap GaussianKernel() both ways.
bool SeparableBlurMatrix(const MatrixMN& source, MatrixMN* destination, int32_t n);

}  // namespace brisel_mobile_tamm::base::image::imgproc
