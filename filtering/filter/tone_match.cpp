#include "filtering/filter/tone_match.h"

#include <algorithm>
#include <cmath>

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using Table = base::image::ImageHistogram::Table;
constexpr float kNoTone = -1;

// Takes so many of the darkest pixels out and answers their mean level.
float MatchHistogramBin(uint32_t count, Table* histogram) {
  double sum = 0;
  uint32_t wanted = count;
  for (int level = 0; level < 256 && wanted > 0; ++level) {
    const uint32_t taken = std::min(wanted, (*histogram)[level]);
    sum += static_cast<double>(taken) * level;
    wanted -= taken;
    (*histogram)[level] -= taken;
  }
  return wanted < count ? static_cast<float>(sum / (count - wanted)) : kNoTone;
}

// How far the lights have moved; where neither picture has any, nothing is known.
float DeviationOfLights(const Table& from, const Table& to, const std::array<float, 256>& curve) {
  int low = 0, high = 255;
  while (low < 255 && from[low] == 0 && to[low] == 0) ++low;
  while (high > 0 && from[high] == 0 && to[high] == 0) --high;
  float deviation = 0;
  for (int level = std::max(245, low); level < std::min(255, high + 1); ++level) {
    deviation = std::max(deviation, std::abs(curve[level] - level));
  }
  return deviation;
}

}  // namespace

std::optional<ToneCurve> ToneMatch(const base::image::ImageHistogram& from, const base::image::ImageHistogram& to) {
  if (HistogramsEqual(from, to)) return std::nullopt;
  constexpr Table base::image::ImageHistogram::*kChannels[] = {
      &base::image::ImageHistogram::red, &base::image::ImageHistogram::green, &base::image::ImageHistogram::blue};
  constexpr float kAboutTheSame[] = {5, 3, 5};
  ToneCurve curve;
  bool is_same = true;
  for (int c = 0; c < 3; ++c) {
    const Table &before = from.*kChannels[c], &after = to.*kChannels[c];
    Table left = after;
    std::array<float, 256> channel;
    for (int level = 0; level < 256; ++level) channel[level] = MatchHistogramBin(before[level], &left);
    FillCurveGaps(kNoTone, &channel);
    SmoothCurve(30, &channel);
    if (DeviationOfLights(before, after, channel) >= kAboutTheSame[c]) is_same = false;
    for (int level = 0; level < 256; ++level) curve[level][c] = channel[level];
  }
  if (is_same) return std::nullopt;
  return curve;
}

void FillCurveGaps(float sentinel, std::array<float, 256>* curve) {
  int last = -1;  // that is known
  for (int i = 0; i <= 256; ++i) {
    if (i < 256 && (*curve)[i] == sentinel) continue;
    if (i == 256 && last < 0) return;
    const float next = i < 256 ? (*curve)[i] : (*curve)[last], previous = last < 0 ? next : (*curve)[last];
    for (int gap = last + 1; gap < i; ++gap) {
      (*curve)[gap] = previous + (next - previous) * (gap - last) / (i - last);
    }
    last = i;
  }
}

void SmoothCurve(float weight, std::array<float, 256>* curve) {
  // (1 + 2w) x[i] - w (x[i-1] + x[i+1]) = c[i] for all but the ends, solved from one end to the other and back.
  const double w = weight * weight;
  double pivot[256], value[256];
  pivot[0] = 0;
  value[0] = (*curve)[0];
  for (int i = 1; i < 255; ++i) {
    const double divisor = 1 + 2 * w - w * pivot[i - 1];
    pivot[i] = w / divisor;
    value[i] = ((*curve)[i] + w * value[i - 1]) / divisor;
  }
  for (int i = 254; i > 0; --i) (*curve)[i] = static_cast<float>(value[i] + pivot[i] * (*curve)[i + 1]);
}

}  // namespace brisel_mobile_tamm::filtering::filter
