#include "pipelines/image_adjust_hsv_filter.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "pipelines/picture_testing.h"

namespace {

class ImageAdjustHsvFilter : public testing::Test {
 protected:
  static constexpr int kWidth = 37;

  ImageAdjustHsvFilter() {
    std::fill(saturation.elements.begin(), saturation.elements.end(), 65535);
    for (size_t i = 0; i < input.elements.size(); ++i) input.elements[i] = i * 7;
    for (int c = 0; c < 3; ++c) matrix(c, c) = 1;
  }

  int Adjust(buffer_t* output, float center = 30, float inner = 0.2f, float outer = 0.5f, float scale = 1) {
    return image_adjust_hsv_filter(&hue, &input, &matrix, &saturation, center, inner, outer, scale, output);
  }

  Picture<int16_t> hue{kWidth, 1};
  Picture<uint16_t> saturation{kWidth, 1};
  Picture<uint8_t> input{kWidth, 1, 3}, output{kWidth, 1, 3};
  Picture<float> matrix{4, 3};
};

TEST_F(ImageAdjustHsvFilter, WeighsHuesByTheirDistanceFromTheSector) {
  matrix(0, 0) = 0;  // black becomes red
  matrix(3, 0) = 1;
  std::fill(input.elements.begin(), input.elements.end(), 0);
  const struct {
    float center, inner, outer;
    int degrees, saturation, red;
  } cases[] = {
      {30, 0.2f, 0.5f, 30, 65535, 255},  {30, 0.2f, 0.5f, -5, 65535, 255}, {30, 0.2f, 0.5f, 65, 65535, 255},
      {30, 0.2f, 0.5f, 93, 65535, 128},  {30, 0.2f, 0.5f, 130, 65535, 0},  {30, 0.2f, 0.5f, -100, 65535, 0},
      {30, 0.2f, 0.5f, 30, 32768, 128},  {30, 0.2f, 0.5f, 30, 0, 0},       {179, 0.02f, 0, -179, 65535, 255},
      {-179, 0.02f, 0, 179, 65535, 255}, {179, 0.02f, 0, -175, 65535, 0},
  };
  for (const auto& [center, inner, outer, degrees, colourful, red] : cases) {
    hue(kWidth - 1) = degrees * 32768 / 180;
    saturation(kWidth - 1) = colourful;
    ASSERT_EQ(Adjust(&output, center, inner, outer), 0);
    EXPECT_NEAR(output(kWidth - 1, 0, 0), red, 1) << degrees << " degrees from " << center << ", " << colourful;
  }
}

TEST_F(ImageAdjustHsvFilter, AppliesTheMatrixInPlaceToo) {
  const float rows[] = {0, 1, 0, 0.1f, 0.5f, 0, 0.5f, 0, 1, -1, 0, 0.5f};
  std::copy(std::begin(rows), std::end(rows), matrix.elements.begin());
  ASSERT_EQ(Adjust(&output, 0, 0.2f, 0.5f, NAN), 0);
  EXPECT_EQ(input.elements, output.elements);
  ASSERT_EQ(Adjust(&output, 0), 0);
  for (int x = 0; x < kWidth; ++x) {
    const int r = input(x, 0, 0), g = input(x, 0, 1), b = input(x, 0, 2);
    EXPECT_NEAR(output(x, 0, 0), std::min(g + 25.5, 255.0), 0.51) << x;
    EXPECT_NEAR(output(x, 0, 1), (r + b) / 2.0, 0.51) << x;
    EXPECT_NEAR(output(x, 0, 2), std::clamp(r - g + 127.5, 0.0, 255.0), 0.51) << x;
  }
  ASSERT_EQ(Adjust(&input, 0), 0);
  EXPECT_EQ(input.elements, output.elements);
}

TEST_F(ImageAdjustHsvFilter, TakesFourColumnsAndAWholeMatrix) {
  output.extent[0] = 4;
  EXPECT_EQ(Adjust(&output), 0);
  output.extent[0] = 3;
  EXPECT_EQ(Adjust(&output), -4);
  output.extent[0] = 4;
  matrix.extent[1] = 2;
  EXPECT_EQ(Adjust(&output), -4);
}

}  // namespace
