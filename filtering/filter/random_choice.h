#pragma once

#include <random>

namespace brisel_mobile_tamm::filtering::filter {

// One of 0 to last, but not the excluded one.
inline int PickRandomIndex(int last, int excluded) {
  thread_local std::mt19937 random{std::random_device()()};
  if (excluded < 0 || excluded > last) return std::uniform_int_distribution<int>(0, last)(random);
  if (last == 0) return 0;
  const int choice = std::uniform_int_distribution<int>(0, last - 1)(random);
  return choice < excluded ? choice : choice + 1;
}

}  // namespace brisel_mobile_tamm::filtering::filter
