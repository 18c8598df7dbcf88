/*
 * Approximates a very wide convolution by small kernels on a pyramid of images. Convolve checks
 * the borders, BuildLevels smooths and halves the input level by level, and Collapse goes back
 * from the coarsest level, adding each enlarged result to the convolution of the next finer one.
 * Every smaller level carries a frame that catches what spills over its edges and is cut off again
 * before enlarging. Rows are computed in bands, and each band builds its own helpers because these
 * hold scratch buffers.
 */
#include "base/image/imgproc/conv_pyramid.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "base/image/imgproc/convolved_rows.h"
#include "base/port/logging.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

// Rows of a level, convolved both ways with one kernel. What surrounds the level is 0.
class LevelRows {
 public:
  // The row buffer has half a kernel of zeros at both ends, which Compute never overwrites; they
  // stand for what lies left and right of the level. Pointer i starts i places into the buffer, so
  // for column c the taps meet columns c - half to c + half. The pointers hold only while the
  // buffer keeps its size.
  LevelRows(const MatrixMN& level, const std::vector<float>& kernel)
      : image_(PixelStorage::FromMatrixMN(level)),
        taps_(kernel),
        columns_(image_, taps_),
        row_(level.columns() + 2 * taps_.half()) {
    for (int32_t i = 0; i <= 2 * taps_.half(); ++i) samples_.push_back(row_.data() + i);
  }

  void Compute(int32_t row, float* out) {
    columns_.Compute(row, row_.data() + taps_.half());
    taps_.Sum(samples_.data(), image_.columns(), out);
  }

 private:
  const PixelStorage image_;
  const Taps taps_;
  VerticalRows columns_;
  std::vector<float> row_;
  std::vector<const float*> samples_;
};

// Rows of a level twice as large: the samples of a coarser one with zeros between them, convolved both ways. Of the
// kernel only every second tap meets a sample, beginning with another one for odd rows and columns.
class UpsampleConvolve {
 public:
  // The tap at the centre has to meet a sample at even places. With 7 taps half is 3, so even
  // places use taps 1, 3, 5 and odd places 0, 2, 4, 6. The sums have one element to spare because
  // a level of 2n + 1 columns has n + 1 even ones.
  UpsampleConvolve(const MatrixMN& coarser, const std::vector<float>& kernel)
      : coarser_(coarser),
        half_(static_cast<int32_t>(kernel.size()) / 2),
        taps_{Taps(kernel, half_ % 2, 2), Taps(kernel, (half_ + 1) % 2, 2)},
        samples_(2 * half_ + 1),
        zeros_(coarser.columns()),
        row_(coarser.columns() + 2 * half_ + 2),
        sums_(coarser.columns() + 1) {}

  void AddTo(int32_t row, int32_t columns, float* out) {
    // Vertical pass first: it mixes coarser rows into one row, with zeros for rows outside. The
    // buffer keeps zeros on both sides for the horizontal pass.
    Sum(row % 2, coarser_.columns(), row_.data() + half_, [&](int32_t step) {
      const int32_t place = row / 2 + step;
      return place >= 0 && place < coarser_.rows() ? coarser_.Row(place) : zeros_.data();
    });
    for (int32_t first = 0; first < 2; ++first) {
      // Even and odd columns are summed apart and then interleaved: of 5 columns, 3 are even and 2
      // odd.
      const int32_t count = (columns - first + 1) / 2;
      Sum(first, count, sums_.data(), [&](int32_t step) { return row_.data() + half_ + step; });
      for (int32_t i = 0; i < count; ++i) out[2 * i + first] += sums_[i];
    }
  }

 private:
  // samples( i ) points to the coarser samples i steps ahead.
  template <class Samples>
  void Sum(int32_t phase, int32_t count, float* out, const Samples& samples) {
    // Adding 2 * half keeps the dividend from going negative, so the division rounds down. With
    // half = 3 and an odd place, i = -3 gives 4 / 2 - 3 = -1 and i = 3 gives 10 / 2 - 3 = 2.
    // Entries between the used taps are filled but not read.
    for (int32_t i = -half_; i <= half_; ++i) samples_[half_ + i] = samples((phase + i + 2 * half_) / 2 - half_);
    taps_[phase].Sum(samples_.data(), count, out);
  }

  const MatrixMN& coarser_;
  const int32_t half_;
  const Taps taps_[2];  // for even and for odd places
  std::vector<const float*> samples_;
  const std::vector<float> zeros_;
  std::vector<float> row_, sums_;
};

}  // namespace

// In the order h1, h2, g. With 7, 7 and 5 taps the padding becomes 3 and the frame 7.
ConvPyrParamsGradInt::ConvPyrParamsGradInt()
    : ConvPyrParams{{0.0611f, 0.26177f, 0.53034f, 0.65934f, 0.53034f, 0.26177f, 0.0611f},
                    {0.043679446f, 0.18713534f, 0.3791319f, 0.471352f, 0.3791319f, 0.18713534f, 0.043679446f},
                    {0.05407f, 0.24453f, 0.5741f, 0.24453f, 0.05407f}} {}

int32_t PyramidLevelCount(int32_t size, int32_t cutoff) {
  // For size 1000 and cutoff 3 this is log2(125) = 6.97, so 7 levels. Sizes below 1 count as 1,
  // since the logarithm of 0 could not be converted to an integer.
  const double halvings = std::log2(std::ldexp(std::max(size, 1), -cutoff));
  return std::max(1, static_cast<int32_t>(std::ceil(halvings)));
}

// Keeps a reference to the parameters, which must outlive this object.
ConvPyrDefaultImpl::ConvPyrDefaultImpl(const ConvPyrParams& params, int32_t cutoff, const thread::Parallel& parallel)
    : params_(params),
      cutoff_(cutoff),
      padding_(static_cast<int32_t>(std::max(params.h1.size(), params.g.size())) / 2),
      frame_(static_cast<int32_t>(std::max(params.h1.size(), params.g.size()))),
      parallel_(parallel) {}

bool ConvPyrDefaultImpl::Convolve(const MatrixMN& input, MatrixMN* output) const {
  // Counts both sides together, so it needs twice the padding. The output is written only in the
  // last round of Collapse, so it is unchanged when false is returned.
  const int32_t border = input.rows() - output->rows();
  if (border != input.columns() - output->columns() || border < 2 * padding_) {
    LOG(ERROR) << "ConvPyrDefaultImpl: " << input.columns() << " x " << input.rows() << " and " << output->columns()
               << " x " << output->rows() << " elements don't fit.";
    return false;
  }
  std::vector<MatrixMN> levels;
  return BuildLevels(input, PyramidLevelCount(std::max(output->rows(), output->columns()), cutoff_), &levels) &&
         Collapse(&levels, output);
}

bool ConvPyrDefaultImpl::BuildLevels(const MatrixMN& input, int32_t count, std::vector<MatrixMN>* levels) const {
  levels->resize(count);
  MatrixMN& first = levels->front();
  // The first level views the input without copying; the cast is harmless because levels are only
  // read from here on. Taking the padding off leaves zeros around it within the input's memory.
  first.Init(input.rows(), input.columns(), const_cast<float*>(input.Row(0)), input.stride() * int32_t{sizeof(float)});
  first.GrowRegion(-padding_, -padding_, -padding_, -padding_);
  for (int32_t i = 1; i < count; ++i) {
    if (!ForwardStep((*levels)[i - 1], &(*levels)[i])) return false;
  }
  return true;
}

// The level's frame, which is 0 at first, catches what convolutions carry over its edges.
bool ConvPyrDefaultImpl::ForwardStep(const MatrixMN& level, MatrixMN* next) const {
  const int32_t rows = level.rows() / 2, columns = level.columns() / 2, border = frame_ + padding_;
  if (!next->Init(rows, columns, nullptr, 0, false, {kConstantBorder, border})) return false;
  // Narrows the matrix to its inner part for writing. Later it grows by the frame only, so a ring
  // of zeros as wide as the padding remains outside.
  next->GrowRegion(-border, -border, -border, -border);
  parallel_.RunBands(rows, [&](int first, int end) {
    LevelRows convolved(level, params_.h1);
    std::vector<float> row(level.columns());
    for (int r = first; r < end; ++r) {
      // Smooths before keeping every second row and column, so that fine detail doesn't turn into
      // false patterns.
      convolved.Compute(2 * r, row.data());
      float* const out = next->Row(r);
      for (int32_t c = 0; c < columns; ++c) out[c] = row[2 * c];
    }
  });
  next->GrowRegion(frame_, frame_, frame_, frame_);
  return true;
}

// From the coarsest level to the finest, each convolved and added to what came from below.
bool ConvPyrDefaultImpl::Collapse(std::vector<MatrixMN>* levels, MatrixMN* output) const {
  MatrixMN coarser;
  for (bool is_coarsest = true; !levels->empty(); is_coarsest = false) {
    // Taken out of the list, so a level's memory is given back after its round.
    const MatrixMN level = std::move(levels->back());
    levels->pop_back();
    MatrixMN sum;
    MatrixMN* const result = levels->empty() ? output : &sum;
    if (!levels->empty() && !sum.Init(level.rows(), level.columns())) return false;
    // Centres the result in the level. Only the finest differs in size: with a border of 11 and a
    // padding of 3 it has 8 more rows on each side. Elsewhere this is 0.
    const int32_t top = (level.rows() - result->rows() + 1) / 2;
    const int32_t left = (level.columns() - result->columns() + 1) / 2;
    parallel_.RunBands(result->rows(), [&](int first, int end) {
      LevelRows convolved(level, params_.g);
      std::optional<UpsampleConvolve> upsampled;
      if (!is_coarsest) upsampled.emplace(coarser, params_.h2);
      std::vector<float> row(level.columns());
      for (int r = first; r < end; ++r) {
        convolved.Compute(r + top, row.data());
        if (upsampled) upsampled->AddTo(r + top, level.columns(), row.data());
        std::copy_n(row.data() + left, result->columns(), result->Row(r));
      }
    });
    coarser = std::move(sum);
    // Without its frame the sum is again half as large as the next finer level, and its first
    // sample falls on row and column 0 there.
    coarser.GrowRegion(-frame_, -frame_, -frame_, -frame_);
  }
  return true;
}

}  // namespace brisel_mobile_tamm::base::image::imgproc
