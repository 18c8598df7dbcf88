#include "filtering/filter/grain.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "base/math/trunc_to_int.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

constexpr int kSamples = 64;

int Coarseness(float film_speed) { return base::TruncToInt((500 - film_speed) * 0.2f); }

// Photons that a grain could catch, by a table that was matched to prints: many make a fine tone.
int TrialCount(float film_speed, float grain_size) {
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
  return base::TruncToInt(count / (grain_size * grain_size));
}

}  // namespace

float GrainStrength(float film_speed) {
  const int k = Coarseness(film_speed);
  if (k < 0) return 0;
  if (k > 50) return 1;
  if (k > 25) return ((k - 25) * 30 / 25 + 70) * 0.01f;
  if (k > 5) return ((k - 5) * 30 / 20 + 40) * 0.01f;
  return 8 * k * 0.01f;
}

std::vector<uint8_t> BuildGrainTable(float film_speed, float grain_size) {
  const int trials = TrialCount(film_speed, grain_size);
  std::vector<uint8_t> table;
  std::minstd_rand random(42);  // the same grain on every call: it must not move while a slider does
  for (int level = 0; level < 256; ++level) {
    int row[kSamples], sum = 0;
    std::binomial_distribution<int> photons(trials, level / 255.0);
    for (int& sample : row) sum += sample = trials ? (photons(random) * 255 + trials / 2) / trials : level;
    const int shift = static_cast<int>(std::round(static_cast<float>(sum) / kSamples)) - level;
    for (int i = 0; i < 256; ++i) table.push_back(std::clamp(row[i % kSamples] - shift, 0, 255));
  }
  return table;
}

}  // namespace brisel_mobile_tamm::filtering::filter
