#include "filtering/rendering/surfaces.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/port/system.h"

namespace brisel_mobile_tamm::filtering::rendering {
namespace {

using base::image::ImageDataWrapper;
using base::image::PixelVector;

// A head with rough hair on the left before a wall with noise.
constexpr int kWidth = 300, kHeight = 200, kHead = 100;

class SurfacesTest : public testing::Test {
 protected:
  SurfacesTest() {
    for (int y = 0; y < kHeight; ++y) {
      for (int x = 0; x < kWidth; ++x) {
        const int random = (37 * x + 91 * y + x * y) % 251, level = x < kHead ? 20 + random / 4 : 180 + random % 7;
        std::fill_n(picture_.PixelPointer(x, y), 4, level);
        halo_.push_back(PixelVector{} + (x < kHead ? 50.0f : 200 - 0.5f * (x - kHead)));
      }
    }
  }

  std::vector<float> Evened() {
    std::vector<PixelVector> values = halo_;
    Surfaces(picture_, &pool_).Even(&values);
    std::vector<float> first;
    for (const PixelVector& value : values) first.push_back(value[0]);
    return first;
  }

  base::thread::WorkerThreadPool pool_{nullptr};
  ImageDataWrapper picture_{kWidth, kHeight};
  std::vector<PixelVector> halo_;
};

TEST_F(SurfacesTest, TakeAHaloOffAWall) {
  const std::vector<float> even = Evened();
  const float* const row = &even[kWidth * kHeight / 2];
  EXPECT_NEAR(row[kHead / 2], 50, 2);
  const auto [least, most] = std::minmax_element(row + kHead + 2, row + kWidth);
  EXPECT_LT(*most - *least, 25);  // of 100
  EXPECT_NEAR(row[(kHead + kWidth) / 2], 150, 10);
}

TEST_F(SurfacesTest, HaveColoursWithoutNoise) {
  const Surfaces surfaces(picture_, &pool_);
  const int wall = kWidth * kHeight / 2 + 200, hair = kWidth * kHeight / 2 + 50;
  for (int i = 0; i < 20; ++i) EXPECT_NEAR(surfaces.colours()[wall + i][1], 183, 1) << i;
  EXPECT_GT(surfaces.plainness()[wall], 0.9f);
  EXPECT_LT(surfaces.plainness()[hair], 0.1f);
}

TEST_F(SurfacesTest, AreTheSameOnAnyNumberOfCores) {
  base::SetCpuCountForTesting(1);
  const std::vector<float> alone = Evened();
  base::SetCpuCountForTesting(5);
  EXPECT_EQ(Evened(), alone);
  base::SetCpuCountForTesting(0);
}

TEST(Skin, LooksLikeSkinInEveryTone) {
  const PixelVector skin[] = {{62, 41, 32}, {104, 66, 48}, {141, 92, 66}, {188, 134, 104}, {226, 178, 150}};
  for (const PixelVector& colour : skin) EXPECT_GT(LooksLikeSkin(colour), 0.8f) << colour[0];
  const PixelVector others[] = {{128, 128, 128}, {90, 140, 210}, {90, 120, 40},
                                {236, 164, 48},  {210, 30, 30},  {6, 4, 3}};
  for (const PixelVector& colour : others) EXPECT_LT(LooksLikeSkin(colour), 0.2f) << colour[0];
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::rendering
