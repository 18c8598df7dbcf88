/*
 * Computes a row of output by giving Taps one pointer per tap, each to as many floats as the row
 * has, so that one call sums up the whole row. The pointers lie a pixel apart in one row for the
 * horizontal pass and lead to different rows for the vertical one. The separable pass puts
 * filtered rows under a vertical sum. Calls change the buffers, so threads must not share an
 * object.
 */
#include "base/image/imgproc/convolved_rows.h"

#include <algorithm>

namespace brisel_mobile_tamm::base::image::imgproc {

HorizontalRows::HorizontalRows(const PixelStorage& source, const Taps& taps)
    : taps_(taps),
      source_(source, taps.half(), taps.half(), 1),
      channels_(source.channels()),
      count_(int64_t{source.columns()} * channels_),
      samples_(2 * taps.half() + 1) {}

void HorizontalRows::Compute(int32_t row, float* out) {
  // With half = 1 and 3 channels, the pointers start at floats -3, 0 and 3 from the region's first
  // column, within the margins asked of `source_`.
  const float* in = source_.Row(row) - int64_t{taps_.half()} * channels_;
  for (const float*& sample : samples_) sample = in, in += channels_;
  taps_.Sum(samples_.data(), count_, out);
}

VerticalRows::VerticalRows(const PixelStorage& source, const Taps& taps)
    : taps_(taps),
      source_(source, 0, 0, 2 * taps.half() + 1),
      count_(int64_t{source.columns()} * source.channels()),
      samples_(2 * taps.half() + 1) {}

void VerticalRows::Compute(int32_t row, float* out) {
  row -= taps_.half();
  for (const float*& sample : samples_) sample = source_.Row(row++);
  taps_.Sum(samples_.data(), count_, out);
}

// The limits make a row beyond the allocation repeat the filtered edge row where the region
// touches that edge, instead of a raw one from FloatRows. For 6 rows from row 1 of 12 and half =
// 2, they are -1 and 7.
SeparableRows::SeparableRows(const PixelStorage& source, const Taps& x, const Taps& y)
    : y_(y),
      horizontal_(source, x),
      unfiltered_(source, 0, 0, 2 * y.half() + 1),
      rows_(source.rows()),
      least_(-std::min(y.half(), source.region().first_row)),
      most_(rows_ - 1 + std::min(y.half(), source.allocated_rows() - 1 - source.region().last_row)),
      count_(int64_t{source.columns()} * source.channels()),
      filtered_(2 * y.half() + 1),
      samples_(2 * y.half() + 1) {}

void SeparableRows::Compute(int32_t row, float* out) {
  row -= y_.half();
  for (const float*& sample : samples_) sample = Sample(std::clamp(row++, least_, most_));
  y_.Sum(samples_.data(), count_, out);
}

const float* SeparableRows::Sample(int32_t row) {
  if (row < 0 || row >= rows_) return unfiltered_.Row(row);
  // Rows that follow each other get different slots, so none that `samples_` points to is
  // overwritten within a call, and moving down one row filters at most one more.
  Filtered& filtered = filtered_[row % filtered_.size()];
  if (filtered.row != row) {
    filtered.row = row;
    filtered.values.resize(count_);
    horizontal_.Compute(row, filtered.values.data());
  }
  return filtered.values.data();
}

}  // namespace brisel_mobile_tamm::base::image::imgproc
