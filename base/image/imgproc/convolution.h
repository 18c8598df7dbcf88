#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "base/image/imgproc/kernel.h"
#include "base/image/imgproc/matrix_mn.h"
#include "base/image/imgproc/pixel_storage.h"
#include "base/thread/bands.h"

namespace brisel_mobile_tamm::base::image::imgproc {

// Which outputs of a region a pass computes, and which taps of its kernel it uses. The other outputs stay as they are.
struct ConvolutionSpec {
  int32_t start_column = 0, start_row = 0, first_tap = 0;
  int32_t column_step = 1, row_step = 1, tap_step = 1;
};

// Each output is the sum of the pixels around it, weighted by a kernel whose middle lies on it. Pixels outside the
// region count, too; beyond the allocation, the nearest does. Source and destination have regions of one size and share
// no memory. Bytes and shorts are cut off to what they hold. All answer false, and log why, when sizes don't fit.
bool ConvolveHorizontal(const PixelStorage& source, PixelStorage* destination, const Kernel& kernel,
                        const ConvolutionSpec& spec = {});
bool ConvolveVertical(const PixelStorage& source, PixelStorage* destination, const Kernel& kernel,
                      const ConvolutionSpec& spec = {});

// Along rows, then along columns. Rows around the region count unfiltered in the second step.
bool ConvolveSeparable(const PixelStorage& source, PixelStorage* destination, const Kernel& x, const Kernel& y);

enum class Direction { kHorizontal = 0, kVertical = 1 };

// A pass over one band of rows.
class Convolution1DJob : public thread::Job {
 public:
  Convolution1DJob(PixelStorage source, PixelStorage destination, Direction direction, const Kernel& kernel,
                   const ConvolutionSpec& spec)
      : source_(std::move(source)),
        destination_(std::move(destination)),
        direction_(direction),
        kernel_(kernel),
        spec_(spec) {}

  void Run(void* argument) override;

 private:
  PixelStorage source_, destination_;
  Direction direction_;
  Kernel kernel_;
  ConvolutionSpec spec_;
};

// At most that many.
std::vector<std::unique_ptr<Convolution1DJob>> MakeConvolutionJobs(const PixelStorage& source,
                                                                   const PixelStorage& destination, Direction direction,
                                                                   const Kernel& kernel, const ConvolutionSpec& spec,
                                                                   int32_t job_count);

// The same passes, split into jobs.
bool ConvolveHorizontalJobs(const PixelStorage& source, PixelStorage* destination, const Kernel& kernel,
                            const ConvolutionSpec& spec, const thread::Parallel& parallel);
bool ConvolveVerticalJobs(const PixelStorage& source, PixelStorage* destination, const Kernel& kernel,
                          const ConvolutionSpec& spec, const thread::Parallel& parallel);
bool ConvolveSeparableJobs(const PixelStorage& source, PixelStorage* destination, const Kernel& x, const Kernel& y,
                           const thread::Parallel& parallel);

// The same for matrices. A destination of another size gets that of the source.
bool ConvolveHorizontalMatrix(const MatrixMN& source, MatrixMN* destination, const Kernel& kernel,
                              const ConvolutionSpec& spec = {});
bool ConvolveVerticalMatrix(const MatrixMN& source, MatrixMN* destination, const Kernel& kernel,
                            const ConvolutionSpec& spec = {});
bool ConvolveHorizontalJobs(const MatrixMN& source, MatrixMN* destination, const Kernel& kernel,
                            const ConvolutionSpec& spec, const thread::Parallel& parallel);
bool ConvolveVerticalJobs(const MatrixMN& source, MatrixMN* destination, const Kernel& kernel,
                          const ConvolutionSpec& spec, const thread::Parallel& parallel);
bool ConvolveSeparableJobs(const MatrixMN& source, MatrixMN* destination, const Kernel& x, const Kernel& y,
                           const thread::Parallel& parallel);

// With a GaussianKernel( n ) both ways.
bool SeparableBlurMatrix(const MatrixMN& source, MatrixMN* destination, int32_t n);

}  // namespace brisel_mobile_tamm::base::image::imgproc
