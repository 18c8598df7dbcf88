#pragma once

#include <array>
#include <cstdint>

#include "editing/auto_enhance/halide/aligned_image_buffer.h"
#include "editing/auto_enhance/halide/auto_enhance_pipeline.h"

namespace brisel_editing_auto_enhance_halide {

// The colours of an image in the terms in which people see them, a plane each as hsv_conversion writes it.
struct PerceptualHSV {
  // From a planar 8-bit RGB image.
  bool Init(const buffer_t* image);

  AlignedImageBuffer hue, saturation, value;
};

// Pixels of some hues. Integer sums come out the same in any order.
struct HueBinStats {
  int64_t count = 0;
  int64_t saturation_sum = 0;
  int64_t row_sum = 0;
  int largest_saturation = 0;

  void Add(const HueBinStats& other);
};

// Of all hues of an image, of skies and of foliage.
struct HueStatistics {
  // The image comes in strips, from the top down.
  void Add(const PerceptualHSV& strip);

  std::array<HueBinStats, 3> hues;
  int height = 0;
};

// Rises from 0 to 1 over the given width before the threshold.
float SmoothStep(float threshold, float x, float width);

// Skies and foliage that are there but dull get more saturation. Writes hsv_params and selective_color_pop_strength; a
// strength of 0 says that the colours are fine as they are. Fails when the level is unknown.
bool EstimateSelectiveColorPopParams(const HueStatistics& hues, int level, AutoEnhancePipelineParams* params);

// The colour matrix of each hue sector. A row of the inputs holds a sector's hue rotation in degrees, its saturation
// factor and its value factor; its matrix becomes a plane of the result, row r and column c at (r, c). Both are float
// buffers. Inputs without memory are only told the size that the result calls for. Returns 0 on success.
int ComputeHueMatrices(buffer_t* inputs, buffer_t* result);

}  // namespace brisel_editing_auto_enhance_halide
