#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "brisel/editing/autofix/util/histogram_util.pb.h"
#include "brisel/editing/core/compact_face_params.pb.h"
#include "pipelines/runtime/buffer.h"

namespace brisel_editing_autofix {

// How often each 8-bit value occurs in an RGB image or in parts of it, counted in one pass over their pixels.
class HistogramSet {
 public:
  using Counts = std::array<uint64_t, 256>;

  static HistogramSet OfImage(const buffer_t& image);

  // Counts the pixels from (x0, y0) up to, but without, (x1, y1), which lie inside the image.
  void AddPixels(const buffer_t& image, int x0, int y0, int x1, int y1);

  void Add(const HistogramSet& other);

  uint64_t pixels = 0;
  Counts red{}, green{}, blue{};
  // A dark pixel's saturation says little: each counts as many 255ths as twice its brightest channel.
  Counts saturation{};
  // Bottom right, bottom left, top left, top right.
  std::array<Counts, 4> quadrant_luminance{};

 private:
  void AddRow(const buffer_t& image, int y, int x0, int x1, Counts* luminance);
};

// The features that contents are told by: the shares of red values that lie in each of so many equal bins, then those
// of green and blue.
std::vector<float> ComputeColorHistogramFeatures(const HistogramSet& image, int bins);

// The tone and colour statistics of a whole image, its quadrants included.
ImageHistogramFeatures ComputeImageHistogramFeatures(const HistogramSet& image);

// The same of the faces with at least that confidence, without quadrants. False when no pixel lies in such a face.
bool ComputeFaceHistogramFeatures(
    const buffer_t& image, const google::protobuf::RepeatedPtrField<brisel_editing_core::CompactFaceParams>& faces,
    float minimum_confidence, ImageHistogramFeatures* features);

}  // namespace brisel_editing_autofix
