#include "pipelines/box_filter.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "pipelines/box_filter_grayscale.h"
#include "pipelines/picture_testing.h"

namespace {

using testing::ElementsAre;

// One pass at one place: pixels in the window count twice, those at the ends of an even one once.
template <class PixelAt>
int Mean(int at, int diameter, int size, const PixelAt& pixel_at) {
  const int radius = (diameter - 1) / 2;
  const auto pixel = [&](int i) { return pixel_at(std::clamp(i, 0, size - 1)); };
  int sum = 0;
  for (int i = at - radius; i <= at + radius; ++i) sum += 2 * pixel(i);
  if (diameter % 2 == 1 || diameter > 32) return sum / (4 * radius + 2);
  return (sum + pixel(at - radius - 1) + pixel(at + radius + 1)) / (2 * diameter);
}

int Expected(Picture<uint8_t>& input, int diameter, int x, int y, int c) {
  return Mean(y, diameter, input.extent[1], [&](int row) {
    return Mean(x, diameter, input.extent[0], [&](int column) { return input(column, row, c); });
  });
}

TEST(BoxFilter, AveragesSquareWindows) {
  const struct {
    int width, height, asked, diameter;
  } cases[] = {
      {100, 60, -5, 2},   {100, 60, 3, 3},      {100, 60, 4, 4},      {100, 60, 16, 16},
      {100, 60, 40, 29},  {70, 68, 32, 32},     {133, 130, 64, 63},   {17, 4, 9, 2},
      {600, 520, 99, 99}, {520, 600, 207, 207}, {600, 520, 999, 253},
  };
  for (const auto& [width, height, asked, diameter] : cases) {
    Picture<uint8_t> input(width, height, 3), output(width, height, 3);
    FillWithNoise(&input);
    ASSERT_EQ(box_filter(&input, asked, &output), 0);
    int wrong = 0;
    for (int c = 0; c < 3; ++c) {
      for (int y = 0; y < height; y += 1 + height / 16) {
        for (int x = 0; x < width; x += 1 + width / 64) {
          wrong += output(x, y, c) != Expected(input, diameter, x, y, c);
        }
      }
    }
    EXPECT_EQ(wrong, 0) << width << " x " << height << ", " << asked;
  }
}

TEST(BoxFilter, EveryDiameterKeepsWhite) {
  Picture<uint8_t> white(520, 520), output(520, 520);
  std::fill(white.elements.begin(), white.elements.end(), 255);
  for (int diameter = 2; diameter < 254; ++diameter) {
    ASSERT_EQ(box_filter_grayscale(&white, diameter, &output), 0);
    ASSERT_EQ(output.elements, white.elements) << diameter;
  }
}

TEST(BoxFilter, WorksInPlace) {
  Picture<uint8_t> color(133, 300, 3), grey(133, 300), output(133, 300, 3);
  FillWithNoise(&color);
  std::copy_n(color.elements.begin(), grey.elements.size(), grey.elements.begin());
  ASSERT_EQ(box_filter(&color, 31, &output), 0);
  ASSERT_EQ(box_filter(&color, 31, &color), 0);
  EXPECT_EQ(color.elements, output.elements);
  ASSERT_EQ(box_filter_grayscale(&grey, 31, &grey), 0);
  EXPECT_TRUE(std::equal(grey.elements.begin(), grey.elements.end(), output.elements.begin()));
}

TEST(BoxFilter, GoesOnBeyondTheEdges) {
  Picture<uint8_t> input(40, 3, 3), output(60, 20, 3);
  FillWithNoise(&input);
  output.min[0] = output.min[1] = -8;
  ASSERT_EQ(box_filter(&input, 3, &output), 0);
  for (int y = -8; y < 12; ++y) {
    for (int x = -8; x < 52; ++x) EXPECT_EQ(output(x, y, 2), Expected(input, 2, x, y, 2)) << x << " " << y;
  }
}

TEST(BoxFilter, AsksForTheWholeInputAndALeastOutput) {
  Picture<uint8_t> input(50, 40, 3), output(50, 40, 3);
  const auto refuses = [&](auto change) {
    buffer_t from = input, to = output;
    change(from, to);
    return box_filter(&from, 3, &to);
  };
  EXPECT_EQ(refuses([](auto&, auto& to) { to.extent[0] = 17, to.extent[1] = 4; }), 0);
  EXPECT_EQ(refuses([](auto&, auto& to) { to.extent[0] = 15; }), -4);
  EXPECT_EQ(refuses([](auto&, auto& to) { to.extent[1] = 3; }), -4);
  EXPECT_EQ(refuses([](auto& from, auto&) { from.extent[0] = 1; }), -4);
  EXPECT_EQ(refuses([](auto& from, auto&) { from.extent[1] = 1; }), -4);
  EXPECT_EQ(refuses([](auto& from, auto& to) { from.min[0] = to.min[0] = 1; }), -4);
  EXPECT_EQ(refuses([](auto&, auto& to) { to.extent[2] = 4; }), -2);

  buffer_t from, to;
  from.extent[0] = 50, from.extent[1] = 40;
  to.min[0] = 20, to.extent[0] = 5, to.min[1] = 9, to.extent[1] = 2;
  EXPECT_EQ(box_filter(&from, 3, &to), 0);
  EXPECT_THAT(from.extent, ElementsAre(50, 40, 3, 0));
  EXPECT_THAT(to.min, ElementsAre(9, 7, 0, 0));
  EXPECT_THAT(to.extent, ElementsAre(16, 4, 3, 0));
}

}  // namespace
