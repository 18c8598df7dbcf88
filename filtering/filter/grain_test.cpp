#include "filtering/filter/grain.h"

#include <gtest/gtest.h>

#include <cmath>

namespace brisel_mobile_tamm::filtering::filter {
namespace {

TEST(Grain, KeepsEachLevelsMean) {
  EXPECT_EQ(GrainStrength(500), 0);
  EXPECT_EQ(GrainStrength(1), 1);
  EXPECT_EQ(GrainTrialCount(500, 1), 117);
  EXPECT_EQ(GrainTrialCount(500, 1, 3000), 29);
  for (float scale : {1.0f, 0.1f, 0.0f, 20.0f}) {
    const std::vector<uint8_t> table = BuildGrainTable(1, scale);
    ASSERT_EQ(table.size(), 65536u);
    for (int level : {0, 1, 60, 128, 255}) {
      int sum = 0;
      for (int i = 0; i < 256; ++i) sum += table[level * 256 + i];
      EXPECT_NEAR(sum / 256.0, level, scale == 1 ? 12 : 1) << scale;  // the coarsest grain is black or white
    }
  }
  EXPECT_EQ(BuildGrainTable(1, 1)[0], 0);
  EXPECT_EQ(BuildGrainTable(1, 1)[65535], 255);
}

TEST(Grain, DrawsFromTheBinomialDistribution) {
  GrainGenerator generator;
  EXPECT_NEAR(GrainGenerator::LogFactorial(2048) - GrainGenerator::LogFactorial(2047), std::log(2048), 1e-9);
  const struct {
    int n;
    double p;
  } cases[] = {{1, 0.3}, {100, 0.05}, {100, 0.4}, {117, 0.9}, {5000, 0.5}, {2'000'000'000, 0.2}};
  for (const auto& [n, p] : cases) {
    constexpr int kSamples = 20000;
    double sum = 0, squares = 0;
    for (int i = 0; i < kSamples; ++i) {
      const double distance = generator.SampleBinomial(n, p) - n * double(float(p));
      sum += distance, squares += distance * distance;
    }
    const double variance = n * p * (1 - p);
    EXPECT_NEAR(sum / kSamples, 0, 4 * std::sqrt(variance / kSamples)) << n;
    EXPECT_NEAR(squares / kSamples / variance, 1, 0.05) << n;
  }
  EXPECT_EQ(generator.SampleBinomial(7, 0), 0);
  EXPECT_EQ(generator.SampleBinomial(7, 1), 7);
  EXPECT_EQ(generator.SampleBinomial(-7, 0.5f), 0);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
