/*
 * Computes a factor for each pixel of a one-channel byte image from the gradients around it at
 * several scales. The image is halved level by level, and at each level gradient magnitudes are
 * measured, then replaced in place by factors relative to that level's mean. CombineAttenuation
 * goes back from coarse to fine, enlarging the product so far and multiplying it into the next
 * level. The finest level is a view of the output, so the result ends up there without a copy.
 */
#include "base/image/imgproc/gradient_attenuation.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>
#include <utility>
#include <vector>

#include "base/image/imgproc/conv_pyramid.h"
#include "base/image/imgproc/convolution.h"
#include "base/image/imgproc/resample.h"
#include "base/port/logging.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

// Bands may run at the same time, so `row` must not write anything that belongs to another row.
void ForRows(int32_t rows, const thread::Parallel& parallel, const std::function<void(int32_t)>& row) {
  parallel.RunBands(rows, [&](int first, int end) {
    for (int r = first; r < end; ++r) row(r);
  });
}

bool ToFloats(const PixelStorage& bytes, PixelStorage* floats, const thread::Parallel& parallel) {
  if (!floats->Allocate(bytes.columns(), bytes.rows(), 1, ElementType::kFloat)) return false;
  ForRows(bytes.rows(), parallel, [&](int32_t r) {
    const uint8_t* const in = bytes.Pixel(r, 0);
    std::transform(in, in + bytes.columns(), floats->Pixel<float>(r, 0), [](uint8_t v) { return v * 0.003921569f; });
  });
  return true;
}

// The mean is the same however the rows are shared.
float GradientMagnitude(const PixelStorage& image, int32_t level, PixelStorage* magnitude,
                        const thread::Parallel& parallel) {
  const int32_t last_row = image.rows() - 1, last = image.columns() - 1;
  // The two neighbours are 2 pixels apart, and each level doubles what a pixel spans of the full
  // image, so the scale is 1/2 at level 0 and 1/8 at level 2.
  const float scale = std::ldexp(1.0f, -(level + 1));
  // One sum per row, added up in row order at the end, keeps the rounding independent of the
  // bands, and no two bands write to the same sum.
  std::vector<double> sums(image.rows());
  ForRows(image.rows(), parallel, [&](int32_t r) {
    const float* const row = image.Pixel<float>(r, 0);
    const float* const above = image.Pixel<float>(std::max(r - 1, 0), 0);
    const float* const below = image.Pixel<float>(std::min(r + 1, last_row), 0);
    float* const out = magnitude->Pixel<float>(r, 0);
    const auto compute = [=](int32_t c, int32_t left, int32_t right) {
      const float dx = row[right] - row[left], dy = below[c] - above[c];
      out[c] = std::sqrt(dx * dx + dy * dy) * scale;
    };
    // At the borders the pixel itself stands in for the missing neighbour. With a single column,
    // `last` is 0, and both calls outside the loop compute column 0 with dx = 0.
    compute(0, 0, std::min(1, last));
    for (int32_t c = 1; c < last; ++c) compute(c, c - 1, c + 1);
    compute(last, std::max(last - 1, 0), last);
    sums[r] = std::accumulate(out, out + last + 1, 0.0);
  });
  const double pixels = static_cast<double>(image.rows()) * image.columns();
  return static_cast<float>(std::accumulate(sums.begin(), sums.end(), 0.0) / pixels);
}

void AttenuationFactors(float threshold, float beta, PixelStorage* magnitude, const thread::Parallel& parallel) {
  ForRows(magnitude->rows(), parallel, [&](int32_t r) {
    float* const row = magnitude->Pixel<float>(r, 0);
    // With beta = 0.5, a gradient of 4 times the threshold gets 4 ^ -0.5 = 0.5. A flat level has
    // mean 0 and so threshold 0, which no value exceeds, so nothing is divided by 0.
    std::transform(row, row + magnitude->columns(), row,
                   [=](float value) { return value > threshold ? std::pow(value / threshold, beta - 1) : 1; });
  });
}

// Of each level its own factors. The first level's place is given.
bool BuildGradientPyramid(const GradientAttenuationJob& job, std::vector<PixelStorage>* factors,
                          const thread::Parallel& parallel) {
  PixelStorage image;
  if (!ToFloats(*job.source, &image, parallel)) return false;
  for (int32_t level = 0; level < static_cast<int32_t>(factors->size()); ++level) {
    PixelStorage& own = (*factors)[level];
    // Level 0 measures the image at full size and must stay in the output's memory, so only the
    // coarser levels are halved and allocated.
    if (level > 0) {
      PixelStorage half;
      if (!HalvePixelStorage(image, 0, &half, parallel)) return false;
      image = std::move(half);
      if (!own.Allocate(image.columns(), image.rows(), 1, ElementType::kFloat)) return false;
    }
    const float mean = GradientMagnitude(image, level, &own, parallel);
    AttenuationFactors(job.alpha * mean, job.beta, &own, parallel);
  }
  return true;
}

// From the coarsest level to the finest.
bool CombineAttenuation(std::vector<PixelStorage>* factors, const thread::Parallel& parallel) {
  // With three levels, level 2 is enlarged and multiplied into level 1, then that product into
  // level 0. A single level skips the loop and keeps its factors.
  for (bool is_first = true; factors->size() > 1; is_first = false) {
    const PixelStorage coarser = std::move(factors->back());
    factors->pop_back();
    PixelStorage& finer = factors->back();
    PixelStorage resized;
    if (!ResizePixelStorage(coarser, &resized, finer.columns(), finer.rows(), ResampleMode::kBilinear,
                            AlphaMode::kResampled, parallel)) {
      return false;
    }
    // Only the coarsest level is blurred after enlarging. That takes a second image, since source
    // and destination of a convolution must not share memory.
    if (is_first) {
      PixelStorage blurred(finer.columns(), finer.rows(), 1, ElementType::kFloat);
      const std::vector<float> kernel = GaussianKernel(5);
      if (!ConvolveSeparableJobs(resized, &blurred, kernel, kernel, parallel)) return false;
      resized = std::move(blurred);
    }
    ForRows(finer.rows(), parallel, [&](int32_t r) {
      float* const row = finer.Pixel<float>(r, 0);
      std::transform(row, row + finer.columns(), resized.Pixel<float>(r, 0), row, std::multiplies<>());
    });
  }
  return true;
}

}  // namespace

bool ComputeGradientAttenuation(const GradientAttenuationJob& job, PixelStorage* output,
                                const thread::Parallel& parallel) {
  const int32_t rows = job.source->rows(), columns = job.source->columns();
  // ToFloats reads each row through a bare pointer, hence the demand for dense pixels. An empty
  // image would leave no pixels to divide the sum of gradients by.
  if (job.source->type() != ElementType::kUint8 || job.source->channels() != 1 || !job.source->IsDense() ||
      job.source->IsEmpty()) {
    LOG(ERROR) << "ComputeGradientAttenuation takes bytes of one channel.";
    return false;
  }
  const bool fits = output->rows() == rows && output->columns() == columns && output->type() == ElementType::kFloat;
  if (!fits && !output->Allocate(columns, rows, 1, ElementType::kFloat)) return false;
  std::vector<PixelStorage> factors(PyramidLevelCount(std::max(rows, columns), job.cutoff));
  // Results reach the output only through this view, so it has to share the pixels. The output is
  // overwritten from level 0 on and may hold unfinished factors if a later step fails.
  factors.front() = output->View();
  return BuildGradientPyramid(job, &factors, parallel) && CombineAttenuation(&factors, parallel);
}

}  // namespace brisel_mobile_tamm::base::image::imgproc
