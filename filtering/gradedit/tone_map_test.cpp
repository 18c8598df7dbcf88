#include "filtering/gradedit/tone_map.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>

#include "base/port/system.h"
#include "filtering/gradedit/poisson.h"

namespace brisel_mobile_tamm::filtering::gradedit {
namespace {

constexpr ToneMapSettings kDefaults = {0.001f, 0.999f, 0.65f, 0.865f, 0.0075f, 0.525f, 9};

class ToneMapTest : public testing::Test {
 protected:
  static FloatImage Draw(int width, int height, const std::function<float(int x, int y)>& value) {
    FloatImage image(width, height);
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) image.row(y)[x] = value(x, y);
    }
    return image;
  }

  ToneMap Compute(const FloatImage& luma, const ToneMapSettings& settings = kDefaults) {
    return ComputeToneMap(luma, settings, cancelled_, &pool_);
  }

  std::atomic<bool> cancelled_{false};
  base::thread::WorkerThreadPool pool_{nullptr};
};

TEST_F(ToneMapTest, PoissonPutsGradientsTogetherAgain) {
  const int width = 200, height = 150;
  const auto hills = [](int x, int y) { return std::sin(x * 0.05f) * std::cos(y * 0.04f) + 0.3f * std::sin(x * 0.4f); };
  const FloatImage image = Draw(width, height, hills);
  const FloatImage divergence = Draw(width, height, [&](int x, int y) {
    const float here = hills(x, y);
    return (x > 0 ? here - hills(x - 1, y) : 0) + (x + 1 < width ? here - hills(x + 1, y) : 0) +
           (y > 0 ? here - hills(x, y - 1) : 0) + (y + 1 < height ? here - hills(x, y + 1) : 0);
  });
  const FloatImage solution = SolvePoisson(divergence, &pool_);
  ASSERT_EQ(solution.width, width);
  // But for a constant, and a little for the approximation.
  double mean = 0, error = 0, spread = 0;
  for (size_t i = 0; i < image.values.size(); ++i) mean += solution.values[i] - image.values[i];
  mean /= image.values.size();
  for (size_t i = 0; i < image.values.size(); ++i) {
    error += std::pow(solution.values[i] - image.values[i] - mean, 2);
    spread += std::pow(image.values[i], 2);
  }
  EXPECT_LT(std::sqrt(error / spread), 0.3);
}

TEST_F(ToneMapTest, WeakensStrongContrasts) {
  // Dark land below a bright sky, both with the same fine texture.
  const FloatImage scene = Draw(300, 300, [](int x, int y) {
    return (y < 150 ? 0.85f : 0.12f) + 0.03f * std::sin(x * 0.7f) * std::sin(y * 0.7f);
  });
  const ToneMap map = Compute(scene);
  const auto level = [&](int x, int y) { return int{map.levels[y * 300 + x]}; };
  EXPECT_LT(level(150, 60) - level(150, 240), 0.7f * 255 * (0.85f - 0.12f));
  EXPECT_GT(level(150, 60), level(150, 240));
}

TEST_F(ToneMapTest, KeepsAPlainPictureAndTakesAnySize) {
  for (const auto& [width, height] : {std::pair(1, 1), {2, 1}, {1, 300}, {40, 30}}) {
    const ToneMap map = Compute(Draw(width, height, [](int, int) { return 100 / 255.0f; }));
    EXPECT_EQ(map.levels, std::vector<uint8_t>(width * height, 100)) << width << " x " << height;
  }
  cancelled_ = true;
  EXPECT_TRUE(Compute(FloatImage(40, 30)).levels.empty());
}

TEST_F(ToneMapTest, GivesTheSameOnAnyNumberOfCores) {
  const FloatImage rough = Draw(150, 90, [](int x, int y) { return (37 * x + 91 * y + x * y) % 251 / 255.0f; });
  base::SetCpuCountForTesting(1);
  const ToneMap alone = Compute(rough);
  base::SetCpuCountForTesting(7);
  EXPECT_EQ(Compute(rough).levels, alone.levels);
  base::SetCpuCountForTesting(0);
}

TEST_F(ToneMapTest, ResizesAboutPixelCentres) {
  const FloatImage ramp = Draw(8, 8, [](int x, int) { return x; });
  const FloatImage half = Resized(ramp, 4, 4, &pool_);
  EXPECT_FLOAT_EQ(half.row(1)[1], 2.5f);
  EXPECT_FLOAT_EQ(Resized(half, 8, 8, &pool_).row(3)[3], 3.25f - 0.5f + 0.25f);
  EXPECT_EQ(FitInto(ramp, 4, &pool_).width, 4);
  EXPECT_EQ(FitInto(ramp, 9, &pool_).width, 8);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::gradedit
