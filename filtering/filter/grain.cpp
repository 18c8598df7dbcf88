#include "filtering/filter/grain.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/math/trunc_to_int.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

int Coarseness(float film_speed) { return base::TruncToInt((500 - film_speed) * 0.2f); }

}  // namespace

float GrainGenerator::NextUniform() {
  state_ = state_ * 1664525 + 1013904223;
  return std::min(state_ * 2.3283064e-10f, 0.99999994f);  // the largest would be rounded up to 1
}

double GrainGenerator::LogFactorial(int k) {
  static const auto table = [] {
    std::array<double, 2048> logs{};
    for (int i = 2; i < 2048; ++i) logs[i] = logs[i - 1] + std::log(i);
    return logs;
  }();
  if (k < 2) return 0;
  if (k < 2048) return table[k];
  const double x = k;  // Stirling's series
  return 0.9189385332 - x + (1 / 12.0 - 1 / (360 * x * x)) / x + std::log(x) * (x + 0.5);
}

int GrainGenerator::SampleBinomial(int n, float p) {
  if (p > 0.5f) return n - SampleBinomial(n, 1 - p);
  if (!(n > 0 && p > 0)) return 0;
  return double{p} * n < 20 ? SampleRareBinomial(n, p) : SampleFrequentBinomial(n, p);
}

// Goes through the counts from 0 on until their chances add up to a random number.
int GrainGenerator::SampleRareBinomial(int n, double p) {
  const double mean = (n + 1.0) * p, odds = p / (1 - p), none = std::pow(1 - p, n);
  const int limit = std::min(n, static_cast<int>(mean + 11 * std::sqrt(mean) + 11));
  for (;;) {
    // Both sides are multiplied by k!, which spares a division each time.
    double left = NextUniform(), chance = none;
    for (int k = 0; k <= limit; left *= ++k) {
      left -= chance;
      if (left <= 0) return k;
      chance *= odds * (n - k);
    }
  }
}

// Draws from a curve that lies above the chances, and rejects what is between them.
int GrainGenerator::SampleFrequentBinomial(int n, double p) {
  const double mean = n * p, log_odds = std::log(p / (1 - p));
  const int mode = static_cast<int>(mean + p);
  const double width = std::sqrt((mean * (1 - p) + 0.5) * 2.9430356) + 0.8989162;
  const double limit = std::min<double>(n, std::floor(mean + 0.5 + 6 * width));
  const double at_mode = LogFactorial(mode) + LogFactorial(n - mode);
  for (;;) {
    double u = 0;
    while (u == 0) u = NextUniform();
    const double x = (NextUniform() - 0.5) * width / u + mean + 0.5;
    if (x < 0 || x > limit) continue;
    const int k = static_cast<int>(x);
    const double t = log_odds * (k - mode) + at_mode - LogFactorial(k) - LogFactorial(n - k);
    if ((4 - u) * u - 3 <= t || (u * (u - t) <= 1 && t >= 2 * std::log(u))) return k;
  }
}

float GrainStrength(float film_speed) {
  const int k = Coarseness(film_speed);
  if (k < 0) return 0;
  if (k > 50) return 1;
  if (k > 25) return ((k - 25) * 30 / 25 + 70) * 0.01f;
  if (k > 5) return ((k - 5) * 30 / 20 + 40) * 0.01f;
  return 8 * k * 0.01f;
}

// By a table that was matched to prints.
int GrainTrialCount(float film_speed, float grain_size, float image_size) {
  const int k = Coarseness(film_speed);
  int count = 0;
  if (k > 75) {
    count = (k - 75) * 6 / -25 + 6;
  } else if (k > 50) {
    count = (k - 50) * 14 / -25 + 20;
  } else if (k > 25) {
    count = (k - 25) * 15 / -25 + 35;
  } else if (k > 5) {
    count = 60 - k;
  } else if (k >= 0) {
    count = 55;
  }
  const int above = count - 30;
  if ((k >= 0 && k <= 25) || (k > 25 && k <= 50 && above > 0)) count += above * above / 10;
  count = base::TruncToInt(count / (grain_size * grain_size));
  return image_size > 0 ? base::TruncToInt(count / (image_size * image_size * 4.4444442e-7f)) : count;
}

std::vector<uint8_t> BuildGrainTable(float film_speed, float grain_size, float image_size) {
  constexpr int kSamples = 64;
  const int trials = GrainTrialCount(film_speed, grain_size, image_size);
  std::vector<uint8_t> table;
  GrainGenerator generator;
  for (int level = 0; level < 256; ++level) {
    int row[kSamples], sum = 0;
    for (int& sample : row) {
      // Without trials every grain is as bright as the light.
      const float share = trials > 0 ? generator.SampleBinomial(trials, level * 0.003921569f) * (1.0f / trials) : 1;
      sum += sample = static_cast<int>(0.5f + std::clamp(share, 0.0f, 1.0f) * 255);
    }
    const int shift = static_cast<int>(std::round(sum * 0.015625f)) - level;
    for (int i = 0; i < 256; ++i) table.push_back(std::clamp(row[i % kSamples] - shift, 0, 255));
  }
  return table;
}

}  // namespace brisel_mobile_tamm::filtering::filter
