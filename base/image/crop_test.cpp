#include "base/image/crop.h"

#include <gtest/gtest.h>

#include "base/image/image_testing.h"
#include "base/port/system.h"
#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::base::image {
namespace {

TEST(CropImage, CopiesOrShrinksToTheRectangle) {
  const Formula cropped = [](int x, int y) { return Noise(x + 2, y + 1); };
  Image image = MakeImage(7, 6, Noise);
  ExpectPixels(*CropImage(*image, {2, 1, 4, 5}), 4, 5, cropped);
  EXPECT_EQ(CropImage(*image, {0, 1, 7, 5})->data(), image->RowPointer(1));  // whole rows need no copy
  EXPECT_EQ(CropImage(*image, {2, 1, 6, 5}), nullptr);
  EXPECT_EQ(CropImage(*image, {0, 0, 0, 5}), nullptr);
  EXPECT_DEATH(CropImageInPlace({2, 1, 6, 5}, image.get()),
               "Crop rect \\(2, 1, 6, 5\\) is invalid for image size: \\(7, 6\\)\\.");
  CropImageInPlace({2, 1, 4, 5}, image.get());
  ExpectPixels(*image, 4, 5, cropped);
}

TEST(StraightenImage, GivesTheSamePixelsForAnyNumberOfCores) {
  thread::WorkerThreadPool pool(nullptr);
  const Image image = MakeImage(301, 200, Noise);
  ExpectPixels(*StraightenImage(*image, 0, {0, 0, 301, 200}, &pool), 301, 200, Noise);

  const PixelRect rect = {20, 10, 250, 177};
  const Image alone = StraightenImage(*image, 7, rect, &pool);
  for (int cores : {1, 2, 3, 8}) {
    SetCpuCountForTesting(cores);
    const Image shared = StraightenImage(*image, 7, rect, &pool);
    ExpectPixels(*shared, 250, 177, [&](int x, int y) { return At(*alone, x, y); });
  }
  SetCpuCountForTesting(0);
}

TEST(StraightenImage, TurnsAboutTheCentreAndRepeatsTheEdge) {
  // Turning by 180 degrees maps position p to W - p, so column x shows column W - x; 0 lies one beyond the edge.
  const Image image = MakeImage(9, 5, Noise);
  thread::WorkerThreadPool pool(nullptr);
  const Image turned = StraightenImage(*image, 180, {0, 0, 9, 5}, &pool);
  EXPECT_EQ(At(*turned, 4, 2), Noise(5, 3));
  EXPECT_EQ(At(*turned, 0, 1), Noise(8, 4));

  Image one_row = MakeImage(50, 40, [](int, int) { return 0xFF102030; });
  StraightenImageInPlace(5, {3, 3, 40, 1}, &pool, one_row.get());
  ExpectPixels(*one_row, 40, 1, [](int, int) { return 0xFF102030; });
}

TEST(StraightenImage, BlendsThePixelsAroundEachPlace) {
  // On a slope that gives the height at the place itself, here 30 degrees about the centre (30, 25).
  const auto height = [](float x, float y) { return 2 * (x + y); };
  const Image slope = MakeImage(60, 50, [&](int x, int y) { return static_cast<uint32_t>(height(x, y)) << 8; });
  const Image one_channel = std::make_unique<ImageDataWrapper>(60, 50, ImageDataType_Red8);
  for (int y = 0; y < 50; ++y) {
    for (int x = 0; x < 60; ++x) *one_channel->PixelPointer(x, y) = static_cast<uint8_t>(height(x, y));
  }
  thread::WorkerThreadPool pool(nullptr);
  const PixelRect rect = {12, 17, 37, 16};
  const Image turned = StraightenImage(*slope, 30, rect, &pool);
  const Image turned_channel = StraightenImage(*one_channel, 30, rect, &pool);
  for (int y = 0; y < rect.height; ++y) {
    for (int x = 0; x < rect.width; ++x) {
      const float right = rect.x + x - 30, down = rect.y + y - 25;
      const float expected = height(30 + 0.8660254f * right + 0.5f * down, 25 - 0.5f * right + 0.8660254f * down);
      ASSERT_NEAR(turned->PixelPointer(x, y)[1], expected, 0.51) << x << ", " << y;
      ASSERT_EQ(*turned_channel->PixelPointer(x, y), turned->PixelPointer(x, y)[1]);
    }
  }
}

TEST(StraightenImage, TurnsStraightensAndCrops) {
  thread::WorkerThreadPool pool(nullptr);
  const Image source = MakeImage(100, 60, Noise);
  const struct {
    CropGeometryState state;
    bool succeeds;
    int width, height;
    Formula pixel;
  } cases[] = {
      {{}, true, 100, 60, Noise},
      {{Orientation(1)}, true, 60, 100, [](int x, int y) { return Noise(y, 59 - x); }},
      {{Orientation(6)}, true, 100, 60, Noise},  // mirrors nothing
      {{{}, 180, {0.5f, 0.5f, 0.1f, 0.1f}}, true, 10, 6, [](int x, int y) { return Noise(50 - x, 30 - y); }},
      {{{}, 0, {0.5f, 0, 0.01f, 1}, 32}, true, 32, 60, [](int x, int y) { return Noise(x + 50, y); }},
      {{{}, 0, {0.9f, 0, 0.1f, 1}, 32}, false, 100, 60, Noise},
  };
  for (const auto& c : cases) {
    const Image image = source->Clone();
    EXPECT_EQ(ApplyCropStraightenToImage(c.state, &pool, image.get()), c.succeeds);
    ExpectPixels(*image, c.width, c.height, c.pixel);
  }
  ImageDataWrapper red(40, 40, ImageDataType_Red8);
  EXPECT_FALSE(ApplyCropStraightenToImage({}, &pool, &red));
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image
