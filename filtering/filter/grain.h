#pragma once

#include <cstdint>
#include <vector>

namespace brisel_mobile_tamm::filtering::filter {

// How strongly the grain of a film shows, 0 to 1. A film speed of 1 is the coarsest, 500 shows none.
float GrainStrength(float film_speed);

// 256 rows of 256 greys: each row the exposures of single grains under light of that level, whose mean is the level.
// They are the shares of photons that grains of that size catch, so shadows and lights are grainy in their own way. A
// size below 1 is grain in a picture made smaller.
std::vector<uint8_t> BuildGrainTable(float film_speed, float grain_size);

}  // namespace brisel_mobile_tamm::filtering::filter
