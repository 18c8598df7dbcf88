#pragma once

#include <array>
#include <optional>

#include "base/image/histogram.h"

namespace brisel_mobile_tamm::filtering::filter {

using ToneCurve = std::array<std::array<float, 3>, 256>;  // red, green and blue of each level

// The smooth curve that turns the tones of one picture into those of another of the same size; none when they are about
// the same.
std::optional<ToneCurve> ToneMatch(const base::image::ImageHistogram& from, const base::image::ImageHistogram& to);

// Runs of the sentinel are replaced by what lies between their neighbours.
void FillCurveGaps(float sentinel, std::array<float, 256>* curve);

// Keeps both ends and draws the rest towards a straight line, more so for a larger weight.
void SmoothCurve(float weight, std::array<float, 256>* curve);

}  // namespace brisel_mobile_tamm::filtering::filter
