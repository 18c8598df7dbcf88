#pragma once

#include <cstdint>
#include <vector>

namespace brisel_mobile_tamm::filtering::filter {

// Random numbers that are the same on every device.
class GrainGenerator {
 public:
  float NextUniform();  // 0 to below 1

  // How many of n trials succeed, each with the chance p.
  int SampleBinomial(int n, float p);

  // Of k!.
  static double LogFactorial(int k);

 private:
  int SampleRareBinomial(int n, double p);
  int SampleFrequentBinomial(int n, double p);

  uint32_t state_ = 42;
};

// How strongly the grain of a film shows, 0 to 1. A film speed of 1 is the coarsest, 500 shows none.
float GrainStrength(float film_speed);

// Photons that a grain could catch: many make a fine tone. A size below 1 is grain in a picture made smaller; the
// picture's own size in pixels counts when it is given.
int GrainTrialCount(float film_speed, float grain_size, float image_size = 0);

// 256 rows of 256 greys: each row the exposures of single grains under light of that level, whose mean is the level.
// They are the shares of photons that grains of that size catch, so shadows and lights are grainy in their own way. The
// same on every call: grain must not move while a slider does.
std::vector<uint8_t> BuildGrainTable(float film_speed, float grain_size, float image_size = 0);

}  // namespace brisel_mobile_tamm::filtering::filter
