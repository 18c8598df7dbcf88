#include "editing/auto_enhance/halide/selective_color_pop_parameter_estimation.h"

#include <Eigen/Geometry>
#include <algorithm>
#include <array>
#include <cmath>
#include <mutex>

#include "base/port/logging.h"
#include "base/port/processor_clones.h"
#include "pipelines/hsv_conversion.h"
#include "pipelines/runtime/run_bands.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

enum Hues { kAllHues, kSky, kFoliage };

// As hsv_conversion writes them: 32768 is 180 degrees.
constexpr struct HueRange {
  int16_t first, last;
} kHueRanges[] = {{-32768, 32767}, {-27761, -22301}, {10468, 15928}};  // 30 degrees from -152.5, 30 degrees from 57.5

// The row counts as that many rows further down.
PROCESSOR_CLONES HueBinStats SumUpRow(const PerceptualHSV& planes, int y, int rows_above, const HueRange& range) {
  constexpr int kDarkest = 1281, kBrightest = 63999;  // beyond them a hue is chance
  const buffer_t& image = *planes.hue.buffer();
  const ptrdiff_t row = ptrdiff_t{y} * image.stride[1];
  const int16_t* hues = reinterpret_cast<const int16_t*>(planes.hue.buffer()->host) + row;
  const uint16_t* saturations = reinterpret_cast<const uint16_t*>(planes.saturation.buffer()->host) + row;
  const uint16_t* values = reinterpret_cast<const uint16_t*>(planes.value.buffer()->host) + row;
  uint32_t count = 0;
  uint64_t saturation_sum = 0;
  uint16_t largest_saturation = 0;
  for (int x = 0; x < image.extent[0]; ++x) {
    // Without branches, so that the compiler makes vectors of it.
    const bool counts =
        (values[x] >= kDarkest) & (values[x] <= kBrightest) & (hues[x] >= range.first) & (hues[x] <= range.last);
    const uint16_t saturation = saturations[x] * counts;
    count += counts;
    saturation_sum += saturation;
    largest_saturation = std::max(largest_saturation, saturation);
  }
  return {count, static_cast<int64_t>(saturation_sum), int64_t{count} * (rows_above + y), largest_saturation};
}

// One hue beside all others of the picture. Saturations and the row are fractions, 0 without such pixels.
struct Hue {
  Hue(const HueStatistics& statistics, Hues hue) {
    const HueBinStats &own = statistics.hues[hue], &all = statistics.hues[kAllHues];
    const auto mean_saturation_of = [](int64_t saturation_sum, int64_t count) {
      return count ? saturation_sum / (65535.0 * count) : 0;
    };
    mean_saturation = mean_saturation_of(own.saturation_sum, own.count);
    others_mean_saturation = mean_saturation_of(all.saturation_sum - own.saturation_sum, all.count - own.count);
    largest_saturation = own.largest_saturation / 65535.0;
    if (own.count == 0) return;
    share = static_cast<double>(own.count) / all.count;
    mean_row = static_cast<double>(own.row_sum) / own.count / statistics.height;
  }

  float share = 0;
  float mean_saturation, largest_saturation, others_mean_saturation;
  float mean_row = 0;
};

struct Tuning {
  float full_share;         // of the pixels, from which on the hue counts fully
  float full_saturation;    // likewise its mean saturation: less may be a cast on something grey
  float target_saturation;  // for its most saturated pixels
  float largest_factor;
};

// By level: the second is for level 2, the first for all others.
constexpr Tuning kSkyTunings[] = {{0.2f, 0.25f, 0.99f, 2}, {0.15f, 0.2f, 1.2f, 3}};
constexpr Tuning kFoliageTunings[] = {{0.2f, 0.25f, 0.99f, 2}, {0.15f, 0.2f, 1.3f, 3}};

// A product of three weights: there is enough of the hue, and it is neither vivid already nor as good as grey.
float NeedOf(const Hue& hue, const Tuning& tuning) {
  return SmoothStep(hue.largest_saturation, tuning.target_saturation, 0.2f * tuning.target_saturation) *
         SmoothStep(tuning.full_share, hue.share, 0.5f * tuning.full_share) *
         SmoothStep(tuning.full_saturation, hue.mean_saturation, 0.5f * tuning.full_saturation);
}

// The factor that takes the hue's saturation to its target, or less far in a picture of dull colours.
float FactorToTarget(const Hue& hue, const Tuning& tuning) {
  if (hue.mean_saturation == 0) return 0;
  const float restraint = std::min(hue.others_mean_saturation / hue.mean_saturation, 1.0f);
  return restraint * tuning.target_saturation / hue.largest_saturation;
}

float SkyFactor(const Hue& sky, const Tuning& tuning) {
  constexpr float kHigh = 0.35f, kLow = 0.5f;  // blue further down is water or cloth
  const float height_weight = SmoothStep(sky.mean_row, kLow, 0.4f * kLow);
  const float factor = std::sqrt(std::sqrt(NeedOf(sky, tuning) * height_weight)) * FactorToTarget(sky, tuning);
  const float remainder = std::clamp((kLow - sky.mean_row) / (kLow - kHigh), 0.0f, 1.0f);
  return std::min(1 + remainder * (factor - 1), tuning.largest_factor);
}

float FoliageFactor(const Hue& foliage, const Tuning& tuning) {
  return std::min(std::cbrt(NeedOf(foliage, tuning)) * FactorToTarget(foliage, tuning), tuning.largest_factor);
}

// Takes colours from 0 to 1 to a frame where grey runs along the Y axis, with the middle grey at the origin.
Eigen::Affine3f ToGreyAxis() {
  using Eigen::AngleAxisf, Eigen::Vector3f;
  Eigen::Affine3f to_grey_axis = Eigen::Affine3f::Identity();
  to_grey_axis.pretranslate(Vector3f::Constant(-0.5f));
  to_grey_axis.prerotate(AngleAxisf(-0.7853982f, Vector3f::UnitX()));
  to_grey_axis.prerotate(AngleAxisf(0.6154797f, Vector3f::UnitZ()));
  return to_grey_axis;
}

Eigen::Matrix4f HueMatrix(float rotation_degrees, float saturation_factor, float value_factor) {
  constexpr float kDegree = 0.017453292f;
  constexpr float kHalfDiagonal = 0.8660254f;  // from the middle grey to black
  const Eigen::Vector3f black(0, -kHalfDiagonal, 0);
  const Eigen::Affine3f to_grey_axis = ToGreyAxis();
  Eigen::Affine3f matrix = to_grey_axis;
  matrix.prerotate(Eigen::AngleAxisf(rotation_degrees * kDegree, Eigen::Vector3f::UnitY()));
  matrix.pretranslate(-black).prescale(Eigen::Vector3f(1, value_factor, 1)).pretranslate(black);
  matrix.prescale(Eigen::Vector3f(saturation_factor, 1, saturation_factor));
  return (to_grey_axis.inverse() * matrix).matrix();
}

// Null when the buffers fit each other.
const char* FindMismatch(const buffer_t& params, const buffer_t& result_matrices) {
  const auto end = [](const buffer_t& buffer, int dimension) {
    return int64_t{buffer.min[dimension]} + buffer.extent[dimension];
  };
  if (result_matrices.min[0] != 0 || result_matrices.min[1] != 0) {
    return "result_matrices->min[0] == 0 && result_matrices->min[1] == 0";
  }
  if (result_matrices.extent[0] != 4 || result_matrices.extent[1] != 4) {
    return "result_matrices->extent[0] == 4 && result_matrices->extent[1] == 4";
  }
  if (params.min[1] > result_matrices.min[2]) return "params->min[1] <= result_matrices->min[2]";
  if (end(params, 1) > end(result_matrices, 2)) {
    return "(params->min[1] + params->extent[1]) <= (result_matrices->min[2] + result_matrices->extent[2])";
  }
  return nullptr;
}

}  // namespace

bool PerceptualHSV::Init(const buffer_t* image) {
  const struct {
    AlignedImageBuffer* plane;
    const char* name;
  } planes[] = {{&hue, "hue"}, {&saturation, "sat"}, {&value, "val"}};
  for (const auto& [plane, name] : planes) {
    if (!plane->InitFromDimensions(image->extent[0], image->extent[1], 1, 2, 32)) {
      LOG(ERROR) << "PerceptualHSV::Init failed to init " << name << " buffer.";
      return false;
    }
  }
  buffer_t input = *image;
  const int error = hsv_conversion(&input, hue.buffer(), saturation.buffer(), value.buffer());
  if (error) LOG(ERROR) << "PerceptualHSV::Init failed to run hsv_conversion: " << error;
  return error == 0;
}

float SmoothStep(float threshold, float x, float width) {
  const float t = std::clamp(1 + (x - threshold) / width, 0.0f, 1.0f);
  return 0.5f * (1 + std::sin(static_cast<float>((2 * t - 1) * M_PI_2)));
}

void HueBinStats::Add(const HueBinStats& other) {
  count += other.count;
  saturation_sum += other.saturation_sum;
  row_sum += other.row_sum;
  largest_saturation = std::max(largest_saturation, other.largest_saturation);
}

void HueStatistics::Add(const PerceptualHSV& strip) {
  const int rows = strip.hue.buffer()->extent[1];
  std::mutex mutex;
  RunBands(rows, [&](int first, int end) {
    std::array<HueBinStats, std::size(kHueRanges)> band;
    for (int y = first; y < end; ++y) {
      for (size_t i = 0; i < band.size(); ++i) band[i].Add(SumUpRow(strip, y, height, kHueRanges[i]));
    }
    const std::lock_guard<std::mutex> lock(mutex);
    for (size_t i = 0; i < band.size(); ++i) hues[i].Add(band[i]);
  });
  height += rows;
}

bool EstimateSelectiveColorPopParams(const HueStatistics& hues, int level, AutoEnhancePipelineParams* params) {
  if (!params) return false;
  params->selective_color_pop_strength = 0;
  params->hsv_params.clear();
  if (level == 0) {
    LOG(ERROR) << "Auto enhance level is UNKNOWN";
    return false;
  }

  const float sky_factor = SkyFactor(Hue(hues, kSky), kSkyTunings[level == 2]);
  const float foliage_factor = FoliageFactor(Hue(hues, kFoliage), kFoliageTunings[level == 2]);
  params->hsv_params = {0, std::max(sky_factor, 1.0f),     1, -120, 1.0f / 12, 0.25f, 7,  //
                        0, std::max(foliage_factor, 1.0f), 1, 90,   1.0f / 12, 0.25f, 7};
  if (sky_factor > 1 || foliage_factor > 1) params->selective_color_pop_strength = 0.5f;
  return true;
}

int ComputeHueMatrices(buffer_t* inputs, buffer_t* result) {
  if (!inputs->host) {
    inputs->min[0] = 0, inputs->extent[0] = 3;
    inputs->min[1] = result->min[2], inputs->extent[1] = result->extent[2];
    inputs->elem_size = sizeof(float);
    return 0;
  }
  if (const char* mismatch = FindMismatch(*inputs, *result)) {
    LOG(ERROR) << "ComputeHueMatrices: " << mismatch;
    return 1;
  }
  for (int sector = result->min[2]; sector < inputs->min[1] + inputs->extent[1]; ++sector) {
    const float* input = reinterpret_cast<const float*>(inputs->host) + (sector - inputs->min[1]) * inputs->stride[1];
    float* matrix = reinterpret_cast<float*>(result->host) + (sector - result->min[2]) * result->stride[2];
    // image_adjust_hsv_filter takes the first index for the column. That does not matter as long as no hue is rotated,
    // and stored edits that rotate one keep the look that they have had.
    Eigen::Map<Eigen::Matrix4f, 0, Eigen::OuterStride<>>(matrix, Eigen::OuterStride<>(result->stride[1])) =
        HueMatrix(input[0], input[inputs->stride[0]], input[2 * inputs->stride[0]]);
  }
  return 0;
}

}  // namespace brisel_editing_auto_enhance_halide
