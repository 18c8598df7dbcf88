#pragma once

#include <vector>

#include "base/image/imgproc/matrix_mn.h"
#include "base/image/imgproc/pixel_storage.h"

// For tests: regions and the numbers in them, row by row.
namespace brisel_mobile_tamm::base::image::imgproc {

inline MatrixMN Matrix(int32_t rows, int32_t columns, std::vector<float> elements) {
  MatrixMN matrix;
  matrix.Init(rows, columns, elements.data(), 0, true);
  return matrix;
}

inline std::vector<float> Elements(const MatrixMN& matrix) {
  std::vector<float> elements;
  for (int32_t r = 0; r < matrix.rows(); ++r) {
    elements.insert(elements.end(), matrix.Row(r), matrix.Row(r) + matrix.columns());
  }
  return elements;
}

inline std::vector<int> Bytes(const PixelStorage& image) {
  std::vector<int> bytes;
  for (int32_t r = 0; r < image.rows(); ++r) {
    for (int32_t c = 0; c < image.columns(); ++c) {
      bytes.insert(bytes.end(), image.Pixel(r, c), image.Pixel(r, c) + image.channels());
    }
  }
  return bytes;
}

}  // namespace brisel_mobile_tamm::base::image::imgproc
