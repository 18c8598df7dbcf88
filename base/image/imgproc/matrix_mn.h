#pragma once

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "base/image/imgproc/region.h"
#include "pipelines/runtime/scratch_memory.h"

namespace brisel_mobile_tamm::base::image::imgproc {

enum BorderMode { kConstantBorder = 0, kRepeatedBorder = 1 };

// What surrounds a matrix on every side: one value, or the nearest elements.
struct Border {
  BorderMode mode = kConstantBorder;
  int32_t width = 0;
  float value = 0;
};

// Floats in rows and columns. What can fail for want of memory, or since sizes don't fit, logs why and answers false.
class MatrixMN : public WithRegion {
 public:
  MatrixMN() = default;
  MatrixMN(int32_t rows, int32_t columns) { Init(rows, columns); }
  MatrixMN(MatrixMN&&) = default;
  MatrixMN& operator=(MatrixMN&&) = default;

  // Without data the elements are not cleared. The data stay the caller's unless they are copied; their rows lie
  // stride_in_bytes apart, or without gaps if that is 0. Only a matrix with memory of its own has a border. It belongs
  // to the region, too: shrink that to leave it out.
  bool Init(int32_t rows, int32_t columns, float* data = nullptr, int32_t stride_in_bytes = 0, bool copies = false,
            const Border& border = {});

  // Of the region. Rows of the border have negative numbers.
  float* Row(int32_t row) { return const_cast<float*>(std::as_const(*this).Row(row)); }
  const float* Row(int32_t row) const {
    return data_ + (int64_t{region().first_row} + row) * stride_ + region().first_column;
  }
  int32_t stride() const { return stride_; }  // in elements

  void FillBorder(BorderMode mode, float value);
  void Fill(float value);
  void Zero();  // the border, too

  bool CopyFrom(const MatrixMN& other);  // its size, region and elements
  bool CopyRegionTo(MatrixMN* destination) const;

 private:
  float* data_ = nullptr;
  int32_t stride_ = 0;
  ScratchBlock block_;
};

// The results get the size of the first operand, whose region counts alone. They may be an operand themselves.
bool AddMatrices(const MatrixMN& a, const MatrixMN& b, MatrixMN* sum);
bool MultiplyMatrices(const MatrixMN& a, const MatrixMN& b, MatrixMN* product);
bool NegateMatrix(const MatrixMN& matrix, MatrixMN* negative);

struct MinMax {
  float min, max;
};
MinMax MatrixMinMax(const MatrixMN& matrix);

// Counts elements in equal bins between min and max, its own if they are not given. The lowest bin stays empty.
std::vector<int32_t> MatrixHistogram(const MatrixMN& matrix, int32_t bins, std::optional<float> min = std::nullopt,
                                     std::optional<float> max = std::nullopt);

enum Axis { kAlongColumns = 0, kAlongRows = 1 };  // from a column to the next, from a row to the next

// Between neighbours. Those beyond the region count, but beyond the allocation an element is its own neighbour.
bool ForwardDifference(const MatrixMN& matrix, Axis axis, MatrixMN* difference);
bool BackwardDifference(const MatrixMN& matrix, Axis axis, MatrixMN* difference);
bool CentralDifference(const MatrixMN& matrix, Axis axis, MatrixMN* difference);  // of both neighbours, not halved

}  // namespace brisel_mobile_tamm::base::image::imgproc
