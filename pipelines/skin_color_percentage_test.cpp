/*
 * Runs the pipeline on single pixels of known colours and on a larger image with a known number of
 * skin pixels.
 */
#include "pipelines/skin_color_percentage.h"

#include <gtest/gtest.h>

#include "pipelines/picture_testing.h"

namespace {

float SkinShare(Picture<uint8_t>* image) {
  Picture<float> share(1);
  EXPECT_EQ(skin_color_percentage(image, &share), 0);
  return share(0);
}

TEST(SkinColorPercentage, TellsSkinFromOtherColors) {
  struct {
    int color[3];
    bool is_skin;
  } const cases[] = {{{200, 150, 120}, true}, {{100, 60, 40}, false},   {{255, 0, 0}, false},
                     {{0, 0, 0}, false},      {{128, 128, 128}, false}, {{255, 255, 255}, false}};
  for (const auto& [color, is_skin] : cases) {
    Picture<uint8_t> pixel(1, 1, 3);
    for (int c = 0; c < 3; ++c) pixel(0, 0, c) = color[c];
    // With one pixel the share is exactly 0 or 1, which is what the bool turns into.
    EXPECT_EQ(SkinShare(&pixel), is_skin) << color[0];
  }
}

TEST(SkinColorPercentage, CountsEveryPixel) {
  // Every 7th pixel, at a width that no vector divides.
  Picture<uint8_t> image(131, 77, 3);
  int skin = 0;
  // 131 * 77 is 10087, so i stops at 10080 and skin ends as 1441. A row is 8 vectors of 16 and 3
  // columns more.
  for (int i = 0; i < 131 * 77; i += 7, ++skin) {
    image(i % 131, i / 131, 0) = 200;
    image(i % 131, i / 131, 1) = 150;
    image(i % 131, i / 131, 2) = 120;
  }
  EXPECT_EQ(SkinShare(&image), skin / (131 * 77.0f));
}

}  // namespace
