#pragma once

#include <algorithm>
#include <cstdint>

namespace brisel_mobile_tamm::base::image::imgproc {

// Rows and columns from 0 on; the last ones belong to it.
struct Region {
  int32_t rows() const { return last_row - first_row + 1; }
  int32_t columns() const { return last_column - first_column + 1; }

  int32_t first_row = 0, last_row = -1, first_column = 0, last_column = -1;
};

// Rows and columns in memory, and the region of them that operations work on. The region never leaves the memory.
class WithRegion {
 public:
  // Of the region.
  int32_t rows() const { return region_.rows(); }
  int32_t columns() const { return region_.columns(); }
  bool IsEmpty() const { return rows() == 0 || columns() == 0; }

  int32_t allocated_rows() const { return allocated_rows_; }
  int32_t allocated_columns() const { return allocated_columns_; }

  const Region& region() const { return region_; }
  void SetRegion(const Region& region) { region_ = region, GrowRegion(0, 0, 0, 0); }
  void ResetRegion() { region_ = {0, allocated_rows_ - 1, 0, allocated_columns_ - 1}; }

  // Negative amounts shrink it. A region that would have less than no rows or columns has none.
  void GrowRegion(int32_t top, int32_t bottom, int32_t left, int32_t right) {
    Grow(top, bottom, allocated_rows_, &region_.first_row, &region_.last_row);
    Grow(left, right, allocated_columns_, &region_.first_column, &region_.last_column);
  }

 protected:
  void SetAllocation(int32_t rows, int32_t columns) {
    allocated_rows_ = rows, allocated_columns_ = columns;
    ResetRegion();
  }

 private:
  static void Grow(int64_t before, int64_t behind, int64_t size, int32_t* first, int32_t* last) {
    *last = std::clamp<int64_t>(*last + behind, -1, size - 1);
    *first = std::clamp<int64_t>(*first - before, 0, int64_t{*last} + 1);
  }

  int32_t allocated_rows_ = 0, allocated_columns_ = 0;
  Region region_;
};

}  // namespace brisel_mobile_tamm::base::image::imgproc
