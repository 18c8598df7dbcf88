#include "pipelines/face_color_correction_filter.h"

#include <gmock/gmock.h>

#include "pipelines/picture_testing.h"

namespace {

using testing::ElementsAre;

TEST(FaceColorCorrectionFilter, WorkedPixels) {
  const struct {
    float x_scale, y_scale;
    uint8_t from[3], to[3];
  } cases[] = {
      {1, 1, {128, 128, 128}, {128, 128, 128}},
      {1, 1, {200, 150, 120}, {200, 150, 120}},
      {1, 1, {0, 0, 5}, {0, 0, 5}},
      {1, 1, {1, 0, 1}, {0, 0, 0}},  // too dark to have a colour
      {1.2f, 1, {200, 150, 120}, {234, 132, 121}},
      {1, 1.2f, {200, 150, 120}, {197, 150, 133}},
      {5, 5, {255, 255, 255}, {255, 0, 255}},
      {0.2f, 0.2f, {255, 255, 255}, {0, 255, 54}},
  };
  for (const int width : {1, 9}) {
    Picture<uint8_t> input(width, 1, 4), output(width, 1, 3);
    for (const auto& [x_scale, y_scale, from, to] : cases) {
      for (int c = 0; c < 3; ++c) input(width - 1, 0, c) = from[c];
      ASSERT_EQ(face_color_correction_filter(&input, x_scale, y_scale, &output), 0);
      EXPECT_THAT(to, ElementsAre(output(width - 1, 0, 0), output(width - 1, 0, 1), output(width - 1, 0, 2)));
    }
  }
}

TEST(FaceColorCorrectionFilter, WritesThreeChannelsExactly) {
  Picture<uint8_t> input(8, 1, 4), output(8, 1, 4);
  EXPECT_EQ(face_color_correction_filter(&input, 1, 1, &output), -2);
  output.extent[2] = 2;
  EXPECT_EQ(face_color_correction_filter(&input, 1, 1, &output), -4);
}

}  // namespace
