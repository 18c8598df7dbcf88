#include "pipelines/lut_filter.h"

#include <gtest/gtest.h>

#include "pipelines/picture_testing.h"

namespace {

TEST(LutFilter, BlendsTheTableWithTheValues) {
  Picture<uint8_t> input(37, 21, 3), output(37, 21, 3), lut(256);
  for (size_t i = 0; i < input.elements.size(); ++i) input.elements[i] = i * 7;
  for (int i = 0; i < 256; ++i) lut(i) = 255 - i * i / 255;

  // The weight is the strength in whole 255ths, rounded down.
  for (const auto& [strength, weight] : {std::pair(0.0f, 0), {0.0039f, 0}, {0.5f, 127}, {1.0f, 255}}) {
    ASSERT_EQ(lut_filter(&input, &lut, strength, &output), 0);
    int wrong = 0;
    for (size_t i = 0; i < input.elements.size(); ++i) {
      const int value = input.elements[i];
      const double mean = (value * (255 - weight) + lut(value) * weight) / 255.0;
      wrong += output.elements[i] != static_cast<int>(mean + 0.5);
    }
    EXPECT_EQ(wrong, 0) << strength;
  }
}

}  // namespace
