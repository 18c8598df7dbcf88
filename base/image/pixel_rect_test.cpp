#include "base/image/pixel_rect.h"

#include <gtest/gtest.h>

#include <cmath>

namespace brisel_mobile_tamm::base::image {

TEST(PixelRect, SplitsImagesIntoTiles) {
  const std::vector<std::vector<PixelRect>> columns = {{{0, 0, 4, 3}, {0, 3, 4, 2}}, {{4, 0, 1, 3}, {4, 3, 1, 2}}};
  EXPECT_EQ(SplitIntoTiles(5, 5, 4, 3), columns);
  EXPECT_EQ(SplitIntoTiles(8, 3, 4, 3).size(), 2u);
}

TEST(PixelRect, RoundsAndCutsACropToTheImage) {
  const struct {
    NormalizedRect crop;
    PixelRect pixels;
  } cases[] = {
      {{0, 0, 1, 1}, {0, 0, 100, 50}},           {{0.9f, 0, 0.5f, 1}, {90, 0, 10, 50}},
      {{0.5f, 0.5f, 0, -1}, {50, 25, 1, 1}},      // at least one pixel
      {{-0.1f, 0, 0.5f, 0.5f}, {0, 0, 100, 50}},  // begins outside: all of it
      {{1, 0, 0.5f, 0.5f}, {0, 0, 100, 50}},     {{0, 0, 1e30f, NAN}, {0, 0, 100, 1}},
  };
  for (const auto& c : cases) {
    const PixelRect rect = NormalizedRectToPixelRect(c.crop, 100, 50);
    EXPECT_EQ(rect, c.pixels) << rect.x << " " << rect.y << " " << rect.width << " " << rect.height;
  }
}

}  // namespace brisel_mobile_tamm::base::image
