/*
 * Convolves the rows of an image's region with a kernel along rows, along columns or both ways.
 * The entry points check sizes, build the taps and hand a row source to FillRows, which walks the
 * due rows and stores them. Single passes split their work by cutting both images into views of
 * bands, one job each, while the separable pass keeps the whole region and shares out row numbers.
 * Matrices are wrapped as images and take the same way.
 */
#include "base/image/imgproc/convolution.h"

#include <algorithm>

#include "base/image/imgproc/convolved_rows.h"
#include "base/port/logging.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

bool Fits(const PixelStorage& source, const PixelStorage& destination) {
  const bool fits = source.rows() == destination.rows() && source.columns() == destination.columns() &&
                    source.channels() == destination.channels();
  if (!fits) {
    LOG(ERROR) << "Convolution: " << source.columns() << " x " << source.rows() << " and " << destination.columns()
               << " x " << destination.rows() << " pixels don't fit.";
  }
  return fits;
}

// Computes rows of the destination up to `end`, those that are due.
template <class Rows>
void FillRows(Rows rows, const ConvolutionSpec& spec, int32_t end, PixelStorage* destination) {
  // Rows go straight into the destination if it holds floats without gaps and every column is due.
  // Otherwise a whole row is computed into the buffer, since Compute knows neither types nor
  // column steps, and storing picks the columns out.
  const bool is_direct = destination->type() == ElementType::kFloat && destination->IsDense() &&
                         spec.start_column == 0 && spec.column_step == 1;
  std::vector<float> buffer(is_direct ? 0 : int64_t{destination->columns()} * destination->channels());
  for (int32_t r = spec.start_row; r < end; r += spec.row_step) {
    if (is_direct) {
      rows.Compute(r, destination->Pixel<float>(r, 0));
    } else {
      rows.Compute(r, buffer.data());
      StoreFloatRow(buffer.data(), r, spec.start_column, spec.column_step, destination->channels(), *destination);
    }
  }
}

bool ConvolveJobs(const PixelStorage& source, PixelStorage* destination, Direction direction, const Kernel& kernel,
                  const ConvolutionSpec& spec, const thread::Parallel& parallel) {
  if (!Fits(source, *destination)) return false;
  const auto jobs = MakeConvolutionJobs(source, *destination, direction, kernel, spec, parallel.job_count);
  std::vector<thread::Job*> list;
  // The list holds bare pointers. The jobs stay owned here and die on return, so Process has to be
  // done with them by then.
  for (const auto& job : jobs) list.push_back(job.get());
  thread::SequentialJobProcessor in_turn;
  (parallel.processor ? parallel.processor : &in_turn)->Process(list);
  return true;
}

// Calls convolve( from, &to ) for matrices, as images.
template <class Convolve>
bool ConvolveMatrix(const MatrixMN& source, MatrixMN* destination, const Convolve& convolve) {
  const bool fits = destination->rows() == source.rows() && destination->columns() == source.columns();
  // Comes before the wrapping below, which has to see the new size. `to` must share the matrix's
  // memory, since nothing copies results back.
  if (!fits && !destination->Init(source.rows(), source.columns())) return false;
  PixelStorage to = PixelStorage::FromMatrixMN(*destination);
  return convolve(PixelStorage::FromMatrixMN(source), &to);
}

}  // namespace

bool ConvolveHorizontal(const PixelStorage& source, PixelStorage* destination, const Kernel& kernel,
                        const ConvolutionSpec& spec) {
  if (!Fits(source, *destination)) return false;
  // The row source keeps a reference to the taps, so they have to live until FillRows is done.
  const Taps taps(kernel, spec.first_tap, spec.tap_step);
  FillRows(HorizontalRows(source, taps), spec, source.rows(), destination);
  return true;
}

bool ConvolveVertical(const PixelStorage& source, PixelStorage* destination, const Kernel& kernel,
                      const ConvolutionSpec& spec) {
  if (!Fits(source, *destination)) return false;
  const Taps taps(kernel, spec.first_tap, spec.tap_step);
  FillRows(VerticalRows(source, taps), spec, source.rows(), destination);
  return true;
}

bool ConvolveSeparable(const PixelStorage& source, PixelStorage* destination, const Kernel& x, const Kernel& y) {
  return ConvolveSeparableJobs(source, destination, x, y, {});
}

// The answer of the pass is dropped, so sizes have to be checked before jobs are made, as
// ConvolveJobs does.
void Convolution1DJob::Run(void*) {
  const auto convolve = direction_ == Direction::kHorizontal ? ConvolveHorizontal : ConvolveVertical;
  convolve(source_, &destination_, kernel_, spec_);
}

std::vector<std::unique_ptr<Convolution1DJob>> MakeConvolutionJobs(const PixelStorage& source,
                                                                   const PixelStorage& destination, Direction direction,
                                                                   const Kernel& kernel, const ConvolutionSpec& spec,
                                                                   int32_t job_count) {
  std::vector<std::unique_ptr<Convolution1DJob>> jobs;
  // At least one band even without rows, which keeps the bounds of clamp in order and the division
  // below defined. The loop then makes no jobs.
  const int32_t rows = source.rows(), count = std::clamp(job_count, 1, std::max(rows, 1));
  // Whole steps, so that bands behind the start begin alike.
  const int32_t height = (rows / count + spec.row_step - 1) / spec.row_step * spec.row_step;
  for (int32_t i = 0, first = 0; first < rows; ++i) {
    // The last band takes the rest: 10 rows for 4 jobs at row step 1 make 2, 2, 2 and 4. At row
    // step 4 the height becomes 4, and three bands of 4, 4 and 2 are enough.
    const int32_t end = i == count - 1 ? rows : std::min(first + height, rows);
    PixelStorage from = source.View(), to = destination.View();
    // Only the regions shrink. Rows of neighbouring bands stay in the allocation, where a vertical
    // kernel still finds them, so bands give the same result as one pass over the whole.
    for (PixelStorage* view : {&from, &to}) view->GrowRegion(-first, end - rows, 0, 0);
    ConvolutionSpec band = spec;
    // Bands start at multiples of the row step, so behind the start the remainder is enough. With
    // start 4, step 3 and bands of 3 rows, the first gets 4 and computes nothing, the second gets
    // 1, which is row 4, and the third 1 again, which is row 7.
    band.start_row = spec.start_row >= first ? spec.start_row - first : spec.start_row % spec.row_step;
    jobs.push_back(std::make_unique<Convolution1DJob>(std::move(from), std::move(to), direction, kernel, band));
    first = end;
  }
  return jobs;
}

bool ConvolveHorizontalJobs(const PixelStorage& source, PixelStorage* destination, const Kernel& kernel,
                            const ConvolutionSpec& spec, const thread::Parallel& parallel) {
  return ConvolveJobs(source, destination, Direction::kHorizontal, kernel, spec, parallel);
}

bool ConvolveVerticalJobs(const PixelStorage& source, PixelStorage* destination, const Kernel& kernel,
                          const ConvolutionSpec& spec, const thread::Parallel& parallel) {
  return ConvolveJobs(source, destination, Direction::kVertical, kernel, spec, parallel);
}

bool ConvolveSeparableJobs(const PixelStorage& source, PixelStorage* destination, const Kernel& x, const Kernel& y,
                           const thread::Parallel& parallel) {
  if (!Fits(source, *destination)) return false;
  const Taps along_rows(x), along_columns(y);
  // Bands are row numbers here, not views. SeparableRows takes rows outside the region unfiltered,
  // so with views it would do that at each band's edge and change the result. Each band has a row
  // source of its own, so no buffers are shared, and rows near a border are filtered once for
  // either side.
  parallel.RunBands(source.rows(), [&](int first, int end) {
    ConvolutionSpec band;
    band.start_row = first;
    FillRows(SeparableRows(source, along_rows, along_columns), band, end, destination);
  });
  return true;
}

bool ConvolveHorizontalMatrix(const MatrixMN& source, MatrixMN* destination, const Kernel& kernel,
                              const ConvolutionSpec& spec) {
  return ConvolveHorizontalJobs(source, destination, kernel, spec, {});
}

bool ConvolveVerticalMatrix(const MatrixMN& source, MatrixMN* destination, const Kernel& kernel,
                            const ConvolutionSpec& spec) {
  return ConvolveVerticalJobs(source, destination, kernel, spec, {});
}

bool ConvolveHorizontalJobs(const MatrixMN& source, MatrixMN* destination, const Kernel& kernel,
                            const ConvolutionSpec& spec, const thread::Parallel& parallel) {
  return ConvolveMatrix(source, destination, [&](const PixelStorage& from, PixelStorage* to) {
    return ConvolveHorizontalJobs(from, to, kernel, spec, parallel);
  });
}

bool ConvolveVerticalJobs(const MatrixMN& source, MatrixMN* destination, const Kernel& kernel,
                          const ConvolutionSpec& spec, const thread::Parallel& parallel) {
  return ConvolveMatrix(source, destination, [&](const PixelStorage& from, PixelStorage* to) {
    return ConvolveVerticalJobs(from, to, kernel, spec, parallel);
  });
}

bool ConvolveSeparableJobs(const MatrixMN& source, MatrixMN* destination, const Kernel& x, const Kernel& y,
                           const thread::Parallel& parallel) {
  return ConvolveMatrix(source, destination, [&](const PixelStorage& from, PixelStorage* to) {
    return ConvolveSeparableJobs(from, to, x, y, parallel);
  });
}

bool SeparableBlurMatrix(const MatrixMN& source, MatrixMN* destination, int32_t n) {
  // For n = 3 the weights are about 0.239, 0.522 and 0.239, so a lone 64 keeps 64 * 0.522 * 0.522,
  // about 17.4, in its own place.
  const std::vector<float> kernel = GaussianKernel(n);
  return ConvolveSeparableJobs(source, destination, kernel, kernel, {});
}

}  // namespace brisel_mobile_tamm::base::image::imgproc
