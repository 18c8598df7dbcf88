#include "base/image/imgproc/matrix_mn.h"

#include <algorithm>
#include <functional>
#include <limits>

#include "base/port/logging.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

bool FitTo(int32_t rows, int32_t columns, MatrixMN* matrix) {
  return (matrix->rows() == rows && matrix->columns() == columns) || matrix->Init(rows, columns);
}

template <class Operation>
bool Combine(const MatrixMN& a, const MatrixMN& b, MatrixMN* result, const Operation& operation) {
  const int32_t rows = a.rows(), columns = a.columns();
  if (b.rows() != rows || b.columns() != columns) {
    LOG(ERROR) << "MatrixMN: " << rows << " x " << columns << " and " << b.rows() << " x " << b.columns()
               << " elements don't fit.";
    return false;
  }
  if (!FitTo(rows, columns, result)) return false;
  for (int32_t r = 0; r < rows; ++r) {
    std::transform(a.Row(r), a.Row(r) + columns, b.Row(r), result->Row(r), operation);
  }
  return true;
}

// Of the neighbours that lie so many steps ahead and behind.
bool Difference(const MatrixMN& matrix, Axis axis, int32_t ahead, int32_t behind, MatrixMN* difference) {
  if (!FitTo(matrix.rows(), matrix.columns(), difference)) return false;
  const Region& region = matrix.region();
  if (axis == kAlongRows) {
    const int32_t least = -region.first_row, most = matrix.allocated_rows() - 1 - region.first_row;
    for (int32_t r = 0; r < matrix.rows(); ++r) {
      const float* next = matrix.Row(std::min(r + ahead, most));
      std::transform(next, next + matrix.columns(), matrix.Row(std::max(r - behind, least)), difference->Row(r),
                     std::minus<>());
    }
    return true;
  }
  const int32_t least = -region.first_column, most = matrix.allocated_columns() - 1 - region.first_column;
  const int32_t first = std::clamp(least + behind, 0, matrix.columns());
  const int32_t end = std::clamp(most - ahead + 1, first, matrix.columns());
  for (int32_t r = 0; r < matrix.rows(); ++r) {
    const float* row = matrix.Row(r);
    float* out = difference->Row(r);
    const auto at_edge = [&](int32_t c) { out[c] = row[std::min(c + ahead, most)] - row[std::max(c - behind, least)]; };
    for (int32_t c = 0; c < first; ++c) at_edge(c);
    for (int32_t c = first; c < end; ++c) out[c] = row[c + ahead] - row[c - behind];
    for (int32_t c = end; c < matrix.columns(); ++c) at_edge(c);
  }
  return true;
}

}  // namespace

bool MatrixMN::Init(int32_t rows, int32_t columns, float* data, int32_t stride_in_bytes, bool copies,
                    const Border& border) {
  constexpr int32_t kElement = sizeof(float);
  const int32_t data_stride = stride_in_bytes >= kElement ? stride_in_bytes / kElement : columns;
  if (data && !copies) {
    block_.reset();
    data_ = data;
    stride_ = data_stride;
    SetAllocation(rows, columns);
    return true;
  }

  const int64_t all_rows = rows + int64_t{2} * border.width, all_columns = columns + int64_t{2} * border.width;
  const int64_t stride = data ? all_columns : std::max<int64_t>(data_stride, all_columns);
  const bool has_block =
      block_ && all_rows == allocated_rows() && all_columns == allocated_columns() && stride == stride_;
  if (!has_block) {
    block_.reset();
    data_ = nullptr;
    SetAllocation(0, 0);
    constexpr int64_t kMost = std::numeric_limits<int32_t>::max();
    const bool has_size = rows >= 0 && columns >= 0 && border.width >= 0 && all_rows <= kMost && stride <= kMost;
    const uint64_t size = has_size ? uint64_t(all_rows) * uint64_t(stride) : 0;
    if (has_size && size <= PTRDIFF_MAX / kElement) block_.reset(ScratchMemory::Allocate(size * kElement));
    if (!block_) {
      LOG(ERROR) << "MatrixMN::Init failed for " << rows << " x " << columns << " elements.";
      return false;
    }
    data_ = static_cast<float*>(block_.get());
    stride_ = static_cast<int32_t>(stride);
  }
  SetAllocation(static_cast<int32_t>(all_rows), static_cast<int32_t>(all_columns));

  GrowRegion(-border.width, -border.width, -border.width, -border.width);
  for (int32_t r = 0; data && r < rows; ++r) std::copy_n(data + int64_t{r} * data_stride, columns, Row(r));
  if (border.width > 0) FillBorder(border.mode, border.value);
  ResetRegion();
  return true;
}

void MatrixMN::FillBorder(BorderMode mode, float value) {
  if (IsEmpty()) return;
  const int32_t left = region().first_column, right = allocated_columns() - 1 - region().last_column;
  for (int32_t r = 0; r < rows(); ++r) {
    float* const row = Row(r);
    std::fill_n(row - left, left, mode == kRepeatedBorder ? row[0] : value);
    std::fill_n(row + columns(), right, mode == kRepeatedBorder ? row[columns() - 1] : value);
  }
  for (int32_t r = -region().first_row; r < allocated_rows() - region().first_row; ++r) {
    if (r >= 0 && r < rows()) continue;
    if (mode == kRepeatedBorder) {
      std::copy_n(Row(std::clamp(r, 0, rows() - 1)) - left, allocated_columns(), Row(r) - left);
    } else {
      std::fill_n(Row(r) - left, allocated_columns(), value);
    }
  }
}

void MatrixMN::Fill(float value) {
  for (int32_t r = 0; r < rows(); ++r) std::fill_n(Row(r), columns(), value);
}

void MatrixMN::Zero() {
  for (int32_t r = 0; r < allocated_rows(); ++r) std::fill_n(data_ + int64_t{r} * stride_, allocated_columns(), 0.0f);
}

bool MatrixMN::CopyFrom(const MatrixMN& other) {
  if (!Init(other.allocated_rows(), other.allocated_columns())) return false;
  for (int32_t r = 0; r < allocated_rows(); ++r) {
    std::copy_n(other.data_ + int64_t{r} * other.stride_, allocated_columns(), Row(r));
  }
  SetRegion(other.region());
  return true;
}

bool MatrixMN::CopyRegionTo(MatrixMN* destination) const {
  if (!FitTo(rows(), columns(), destination)) return false;
  for (int32_t r = 0; r < rows(); ++r) std::copy_n(Row(r), columns(), destination->Row(r));
  return true;
}

bool AddMatrices(const MatrixMN& a, const MatrixMN& b, MatrixMN* sum) { return Combine(a, b, sum, std::plus<>()); }

bool MultiplyMatrices(const MatrixMN& a, const MatrixMN& b, MatrixMN* product) {
  return Combine(a, b, product, std::multiplies<>());
}

bool NegateMatrix(const MatrixMN& matrix, MatrixMN* negative) {
  return Combine(matrix, matrix, negative, [](float value, float) { return -value; });
}

MinMax MatrixMinMax(const MatrixMN& matrix) {
  constexpr float kMost = std::numeric_limits<float>::max();
  MinMax range = {kMost, -kMost};
  for (int32_t r = 0; r < matrix.rows(); ++r) {
    const float* row = matrix.Row(r);
    for (int32_t c = 0; c < matrix.columns(); ++c) {
      range.min = std::min(range.min, row[c]);
      range.max = std::max(range.max, row[c]);
    }
  }
  return range;
}

std::vector<int32_t> MatrixHistogram(const MatrixMN& matrix, int32_t bins, std::optional<float> min,
                                     std::optional<float> max) {
  const MinMax range = min && max ? MinMax{*min, *max} : MatrixMinMax(matrix);
  const float width = range.max == range.min ? std::numeric_limits<float>::epsilon() : range.max - range.min;
  const float scale = (bins - 1) / width;
  std::vector<int32_t> counts(bins);
  for (int32_t r = 0; r < matrix.rows(); ++r) {
    std::for_each(matrix.Row(r), matrix.Row(r) + matrix.columns(), [&](float value) {
      const float bin = (value - range.min) * scale;
      if (bin >= 1 && bin < bins) ++counts[static_cast<int32_t>(bin)];
    });
  }
  return counts;
}

bool ForwardDifference(const MatrixMN& matrix, Axis axis, MatrixMN* difference) {
  return Difference(matrix, axis, 1, 0, difference);
}
bool BackwardDifference(const MatrixMN& matrix, Axis axis, MatrixMN* difference) {
  return Difference(matrix, axis, 0, 1, difference);
}
bool CentralDifference(const MatrixMN& matrix, Axis axis, MatrixMN* difference) {
  return Difference(matrix, axis, 1, 1, difference);
}

}  // namespace brisel_mobile_tamm::base::image::imgproc
