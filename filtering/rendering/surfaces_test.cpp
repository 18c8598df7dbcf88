#include "filtering/rendering/surfaces.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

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
  EXPECT_GT(*least, 110);         // the head's 50 hardly count
}

TEST_F(SurfacesTest, HaveColoursWithoutNoise) {
  const Surfaces surfaces(picture_, &pool_);
  const int wall = kWidth * kHeight / 2 + 200, hair = kWidth * kHeight / 2 + 50;
  for (int i = 0; i < 20; ++i) EXPECT_NEAR(surfaces.colours()[wall + i][1], 183, 1) << i;
  EXPECT_GT(surfaces.plainness()[wall], 0.9f);
  EXPECT_LT(surfaces.plainness()[hair], 0.1f);
}

TEST_F(SurfacesTest, HaveLightThatEndsAtEdges) {
  const Surfaces surfaces(picture_, &pool_);
  const float* const row = &surfaces.light()[kWidth * kHeight / 2];
  EXPECT_LT(row[kHead - 3], 80);
  for (int x = kHead + 1; x < kWidth; ++x) ASSERT_NEAR(row[x], 183, 2) << x;
}

TEST_F(SurfacesTest, HaveNoStars) {
  constexpr int kSky = 181 * kWidth;
  for (int x = 200; x < 280; x += 10) {
    for (int y = 180; y < 182; ++y) std::fill_n(picture_.PixelPointer(x, y), 8, 255);
  }
  const Surfaces surfaces(picture_, &pool_);
  for (int x = 190; x < 290; ++x) ASSERT_NEAR(surfaces.colours()[kSky + x][1], 183, 1) << x;
}

TEST_F(SurfacesTest, AreTheSameOnAnyNumberOfCores) {
  base::SetCpuCountForTesting(1);
  const std::vector<float> alone = Evened();
  base::SetCpuCountForTesting(5);
  EXPECT_EQ(Evened(), alone);
  base::SetCpuCountForTesting(0);
}

TEST_F(SurfacesTest, KnowSkinOfEveryTone) {
  const struct {
    int red, green, blue;
    bool is_skin;
  } patches[] = {{62, 41, 32, true},    {104, 66, 48, true},   {141, 92, 66, true},    {188, 134, 104, true},
                 {226, 178, 150, true}, {100, 68, 70, true},   {128, 128, 128, false}, {90, 140, 210, false},
                 {90, 120, 40, false},  {236, 164, 48, false}, {255, 190, 95, false},  {195, 152, 150, false},
                 {210, 30, 30, false},  {6, 4, 3, false}};
  for (const auto& [red, green, blue, is_skin] : patches) {
    ImageDataWrapper patch(9, 9);
    for (int i = 0; i < 81; ++i) {
      uint8_t* const pixel = patch.data() + 4 * i;
      pixel[0] = red, pixel[1] = green, pixel[2] = blue;
    }
    EXPECT_NEAR(Surfaces(patch, &pool_).skin()[40], is_skin, 0.2) << red << " " << green << " " << blue;
  }
}

TEST_F(SurfacesTest, ArePlainWhereLightFades) {
  for (int i = 0; i < kWidth * kHeight; ++i) std::fill_n(picture_.PixelPointer(i % kWidth, i / kWidth), 4, i % 60 * 4);
  const Surfaces fading(picture_, &pool_);
  const int middle = kWidth * kHeight / 2 + 30;
  EXPECT_GT(fading.plainness()[middle], 0.9f);
}

TEST_F(SurfacesTest, EndWithoutALineInSkies) {
  constexpr int kWide = 512, kHigh = 100;
  ImageDataWrapper evening(kWide, kHigh), lamp(kWide, kHigh);
  for (int y = 0; y < kHigh; ++y) {
    for (int x = 0; x < kWide; ++x) {
      uint8_t *const sky = evening.PixelPointer(x, y), *const glow = lamp.PixelPointer(x, y);
      sky[0] = 130 + x / 5, sky[1] = 130 + x / 20, sky[2] = 130 - x / 20;  // from grey to the colour of skin
      std::fill_n(glow, 3, 20 + 17 * std::max(x + y - 350, 0) / 20);
    }
  }
  const Surfaces skies(evening, &pool_), lights(lamp, &pool_);
  for (int i = kWide * kHigh / 2 + 1; i < kWide * (kHigh / 2 + 1); ++i) {
    ASSERT_NEAR(skies.skin()[i], skies.skin()[i - 1], 0.01f) << i % kWide;
    ASSERT_NEAR(lights.plainness()[i], lights.plainness()[i - 1], 0.01f) << i % kWide;
  }
}

TEST_F(SurfacesTest, TakeTeethForPartsOfTheFace) {
  ImageDataWrapper face(100, 100);
  for (int i = 0; i < 100 * 100; ++i) {
    const int x = i % 100, y = i / 100;
    const bool is_tooth = std::abs(x - 50) < 5 && std::abs(y - 50) < 3, is_wall = x < 20;
    uint8_t* const pixel = face.data() + 4 * i;
    pixel[0] = is_tooth || is_wall ? 230 : 141, pixel[1] = is_tooth || is_wall ? 230 : 92;
    pixel[2] = is_tooth || is_wall ? 230 : 66;
  }
  const Surfaces surfaces(face, &pool_);
  EXPECT_GT(surfaces.skin()[50 * 100 + 50], 0.7f);
  EXPECT_LT(surfaces.skin()[50 * 100 + 10], 0.1f);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::rendering
