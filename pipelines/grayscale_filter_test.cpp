#include "pipelines/grayscale_filter.h"

#include <gtest/gtest.h>

#include "pipelines/picture_testing.h"

namespace {

TEST(GrayscaleFilter, WeighsTheColors) {
  const int cases[][4] = {{0, 0, 0, 0}, {255, 255, 255, 255}, {255, 0, 0, 54}, {0, 255, 0, 182}, {0, 0, 255, 18}};
  for (const int width : {8, 9, 45}) {
    Picture<uint8_t> input(width, 3, 3), grayscale(width, 3);
    for (const auto& [red, green, blue, gray] : cases) {
      for (int i = 0; i < width * 3; ++i) {
        input(i % width, i / width, 0) = red, input(i % width, i / width, 1) = green;
        input(i % width, i / width, 2) = blue;
      }
      ASSERT_EQ(grayscale_filter(&input, &grayscale), 0);
      EXPECT_EQ(grayscale.elements, std::vector<uint8_t>(width * 3, gray));
    }
  }
}

TEST(GrayscaleFilter, RefusesFewerThan8Columns) {
  Picture<uint8_t> input(8, 3, 3), grayscale(7, 3);
  EXPECT_EQ(grayscale_filter(&input, &grayscale), -4);
}

}  // namespace
