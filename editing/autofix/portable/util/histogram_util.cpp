/*
 * Turns pixels into histograms and these into tone and colour statistics. A HistogramSet is filled
 * first, from a whole image in bands of rows or from the rectangles of faces, and the feature
 * functions then read its counts without going back to the pixels. Each pixel's luminance is
 * counted in one quadrant, and the sum of the four serves as the histogram of the whole.
 * Histograms are normalised before percentiles and zone weights are taken, and empty ones pass
 * through as zeros rather than being divided by zero.
 */
#include "editing/autofix/portable/util/histogram_util.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <mutex>

#include "pipelines/runtime/run_bands.h"

namespace brisel_editing_autofix {
namespace {

using Histogram = std::array<float, 256>;

constexpr float kEmpty = 1e-6f;  // a histogram whose sum is not above this holds nothing

// 255 (brightest - darkest) / brightest, rounded, without a division for each pixel: the quotients' numerators stay
// below 2^17 and their divisors below 2^9, so that 26 bits of the reciprocal are enough.
class SaturationTable {
 public:
  // The added 1 rounds the reciprocal up, without which exact quotients would come out one too
  // low: for brightest 12 and darkest 10 the quotient is 1032 / 24 = 43, but 1032 * 2796202 >> 26
  // is 42, while 2796203 gives 43.
  constexpr SaturationTable() {
    for (uint32_t brightest = 1; brightest < 256; ++brightest) {
      reciprocals_[brightest] = (1u << kBits) / (2 * brightest) + 1;
    }
  }
  uint32_t operator()(uint32_t brightest, uint32_t darkest) const {
    // Adding half the divisor rounds to nearest: (510 d + b) / (2 b) is 255 d / b + 0.5. The
    // product with the reciprocal can exceed 32 bits, hence the 64-bit type.
    const uint64_t numerator = 510 * (brightest - darkest) + brightest;
    return static_cast<uint32_t>(numerator * reciprocals_[brightest] >> kBits);
  }

 private:
  static constexpr int kBits = 26;
  uint32_t reciprocals_[256] = {};
};
constexpr SaturationTable kSaturation;

// The weights add up to just under 1, so white gives 255 after rounding and the result is a valid
// index of a histogram.
int Luminance(int red, int green, int blue) {
  return static_cast<int>(0.0721856f * blue + 0.715158f * green + 0.212656f * red + 0.5);
}

// How much each luminance belongs to the shadows, the midtones and the highlights.
struct ZoneWeightTables {
  Histogram shadows = Around(0), midtones = Around(0.5), highlights = Around(1);

  // A bell around that centre whose mean over 0 to 1 is 1.
  static Histogram Around(double centre) {
    // The integral of exp(-4 (x - centre)²) from 0 to 1. Dividing by it makes the three zones
    // comparable, although the outer bells are cut in half at the ends of the range.
    const double area = std::sqrt(M_PI) / 4 * (std::erf(2 * centre) + std::erf(2 * (1 - centre)));
    Histogram weights;
    for (int i = 0; i < 256; ++i) {
      const double distance = i / 255.0 - centre;
      weights[i] = static_cast<float>(std::exp(-4 * distance * distance) / area);
    }
    return weights;
  }
};

struct ZoneWeights {
  float shadows, midtones, highlights;
};

struct PercentilesAndMean {
  // A percentile stays -1 when the histogram is empty, which tells it from a real value of 0.
  float low = -1, high = -1, mean = 0;
};

float Sum(const Histogram& histogram) {
  float sum = 0;
  for (float share : histogram) sum += share;
  return sum;
}

// Scales the counts to a sum of 1. Without counts the result is all zeros.
Histogram NormalizeHistogram(const HistogramSet::Counts& counts) {
  Histogram histogram;
  std::copy(counts.begin(), counts.end(), histogram.begin());
  const float sum = Sum(histogram);
  if (sum > kEmpty) {
    const float scale = 1 / sum;
    for (float& share : histogram) share *= scale;
  }
  return histogram;
}

// The values, from 0 to 1, that 1 % and 99 % of a normalised histogram reach.
PercentilesAndMean ComputePercentilesAndMean(const Histogram& histogram) {
  PercentilesAndMean result;
  float sum = 0;
  for (int i = 0; i < 256; ++i) {
    const float value = static_cast<float>(i * (1 / 255.0));
    sum += histogram[i];
    // The first value to reach the share is kept. If 0.5 % of the pixels are black, 98 % have
    // value 100 and 1.5 % are white, the sums are 0.005, 0.985 and 1, so low is 100 / 255 and high
    // is 1.
    if (result.low < 0 && sum >= 0.01f) result.low = value;
    if (result.high < 0 && sum >= 0.99f) result.high = value;
    result.mean += value * histogram[i];
  }
  // Takes out what rounding left of the sum's distance from 1.
  if (sum > kEmpty) result.mean /= sum;
  return result;
}

ZoneWeights ComputeZoneWeights(const Histogram& histogram) {
  // Built on the first call and never destroyed, so it stays usable while the program exits.
  static const ZoneWeightTables& tables = *new ZoneWeightTables;
  ZoneWeights weights{0, 0, 0};
  for (int i = 0; i < 256; ++i) {
    weights.shadows += histogram[i] * tables.shadows[i];
    weights.midtones += histogram[i] * tables.midtones[i];
    weights.highlights += histogram[i] * tables.highlights[i];
  }
  const float sum = Sum(histogram);
  if (sum > kEmpty) {
    weights.shadows /= sum;
    weights.midtones /= sum;
    weights.highlights /= sum;
  }
  return weights;
}

ImageHistogramFeatures ComputeHistogramFeatures(const HistogramSet& pixels) {
  HistogramSet::Counts luminance_counts{};
  for (const auto& quadrant : pixels.quadrant_luminance) {
    std::transform(quadrant.begin(), quadrant.end(), luminance_counts.begin(), luminance_counts.begin(), std::plus<>());
  }
  const Histogram luminance_histogram = NormalizeHistogram(luminance_counts);
  const PercentilesAndMean luminance = ComputePercentilesAndMean(luminance_histogram);
  const PercentilesAndMean red = ComputePercentilesAndMean(NormalizeHistogram(pixels.red));
  const PercentilesAndMean green = ComputePercentilesAndMean(NormalizeHistogram(pixels.green));
  const PercentilesAndMean blue = ComputePercentilesAndMean(NormalizeHistogram(pixels.blue));
  const PercentilesAndMean saturation = ComputePercentilesAndMean(NormalizeHistogram(pixels.saturation));
  const ZoneWeights zones = ComputeZoneWeights(luminance_histogram);

  ImageHistogramFeatures features;
  features.set_luminance_low(luminance.low);
  features.set_luminance_mean(luminance.mean);
  features.set_luminance_high(luminance.high);
  features.set_red_low(red.low);
  features.set_red_mean(red.mean);
  features.set_red_high(red.high);
  features.set_green_low(green.low);
  features.set_green_mean(green.mean);
  features.set_green_high(green.high);
  features.set_blue_low(blue.low);
  features.set_blue_mean(blue.mean);
  features.set_blue_high(blue.high);
  features.set_saturation_low(saturation.low);
  features.set_saturation_mean(saturation.mean);
  features.set_saturation_high(saturation.high);
  features.set_shadows(zones.shadows);
  features.set_midtones(zones.midtones);
  features.set_highlights(zones.highlights);
  return features;
}

}  // namespace

// Each band counts into a set of its own and takes the lock just to add it to the total, so the
// threads don't contend for each pixel. Whole numbers are added, so the order in which bands
// finish doesn't change the result.
HistogramSet HistogramSet::OfImage(const buffer_t& image) {
  HistogramSet histograms;
  std::mutex mutex;
  RunBands(image.extent[1], [&](int first, int end) {
    HistogramSet rows;
    rows.AddPixels(image, 0, first, image.extent[0], end);
    const std::lock_guard<std::mutex> lock(mutex);
    histograms.Add(rows);
  });
  return histograms;
}

void HistogramSet::Add(const HistogramSet& other) {
  const auto add = [](const Counts& from, Counts* to) {
    std::transform(from.begin(), from.end(), to->begin(), to->begin(), std::plus<>());
  };
  pixels += other.pixels;
  add(other.red, &red);
  add(other.green, &green);
  add(other.blue, &blue);
  add(other.saturation, &saturation);
  for (size_t i = 0; i < quadrant_luminance.size(); ++i) add(other.quadrant_luminance[i], &quadrant_luminance[i]);
}

void HistogramSet::AddPixels(const buffer_t& image, int x0, int y0, int x1, int y1) {
  // The quadrants are those of the image, not of the rectangle, so that bands and faces agree on
  // them. Clamping leaves an empty span on one side when the rectangle lies wholly on the other.
  const int middle = std::clamp(image.extent[0] / 2, x0, x1);
  for (int y = y0; y < y1; ++y) {
    const bool top = y < image.extent[1] / 2;
    AddRow(image, y, x0, middle, &quadrant_luminance[top ? 2 : 1]);
    AddRow(image, y, middle, x1, &quadrant_luminance[top ? 3 : 0]);
  }
  pixels += int64_t{x1 - x0} * (y1 - y0);
}

void HistogramSet::AddRow(const buffer_t& image, int y, int x0, int x1, Counts* luminance) {
  const ptrdiff_t step = image.stride[0], channel = image.stride[2];
  // The strides decide the layout, so interleaved and planar images both work. The row offset is
  // widened before it is multiplied, lest it overflow an int.
  const uint8_t* pixel = image.host + x0 * step + y * ptrdiff_t{image.stride[1]};
  for (int x = x0; x < x1; ++x, pixel += step) {
    const int r = pixel[0], g = pixel[channel], b = pixel[2 * channel];
    ++red[r];
    ++green[g];
    ++blue[b];
    ++(*luminance)[Luminance(r, g, b)];
    const int brightest = std::max({r, g, b});
    // Black has no saturation and adds nothing, so an entirely black image leaves this histogram
    // empty. From a brightest channel of 128 on, a pixel has the full weight of 255.
    if (brightest > 0) saturation[kSaturation(brightest, std::min({r, g, b}))] += std::min(2 * brightest, 255);
  }
}

std::vector<float> ComputeColorHistogramFeatures(const HistogramSet& image, int bins) {
  std::vector<float> features;
  const float share_of_pixel = 1 / static_cast<float>(image.pixels);
  for (const HistogramSet::Counts* channel : {&image.red, &image.green, &image.blue}) {
    std::vector<uint64_t> counts(bins);
    // With 3 bins, value 85 gives 255 / 256 = 0 and value 86 gives 258 / 256 = 1. Value 255 stays
    // below bins, whatever their number.
    for (int value = 0; value < 256; ++value) counts[value * bins / 256] += (*channel)[value];
    for (uint64_t count : counts) features.push_back(count * share_of_pixel);
  }
  return features;
}

ImageHistogramFeatures ComputeImageHistogramFeatures(const HistogramSet& image) {
  ImageHistogramFeatures features = ComputeHistogramFeatures(image);
  for (const auto& quadrant : image.quadrant_luminance) {
    // A quadrant without pixels, such as the left ones of an image one pixel wide, gets zeros, so
    // there are four entries of each kind regardless.
    const ZoneWeights zones = ComputeZoneWeights(NormalizeHistogram(quadrant));
    features.add_quadrant_shadows(zones.shadows);
    features.add_quadrant_midtones(zones.midtones);
    features.add_quadrant_highlights(zones.highlights);
  }
  return features;
}

bool ComputeFaceHistogramFeatures(
    const buffer_t& image, const google::protobuf::RepeatedPtrField<brisel_editing_core::CompactFaceParams>& faces,
    float minimum_confidence, ImageHistogramFeatures* features) {
  HistogramSet pixels;
  for (const auto& face : faces) {
    // Written as a negation so that a confidence that is not a number is skipped too.
    if (!(face.landmark_confidence() >= minimum_confidence)) continue;
    const auto& first = face.bounding_box().top_left();
    const auto& last = face.bounding_box().bottom_right();
    const int x0 = std::max(first.x(), 0), y0 = std::max(first.y(), 0);
    // The bottom right corner belongs to the face, hence the 1, which is added after the limit so
    // that it can't overflow. AddPixels needs rectangles inside the image; a face beyond the edge
    // ends up with x0 >= x1 or y0 >= y1. Pixels where faces overlap count once for each face.
    const int x1 = std::min(last.x(), image.extent[0] - 1) + 1, y1 = std::min(last.y(), image.extent[1] - 1) + 1;
    if (x0 < x1 && y0 < y1) pixels.AddPixels(image, x0, y0, x1, y1);
  }
  // The caller's features stay as they were.
  if (pixels.pixels == 0) return false;
  *features = ComputeHistogramFeatures(pixels);
  return true;
}

}  // namespace brisel_editing_autofix
