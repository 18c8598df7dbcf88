/*
 * Checks the filter against a floating-point model of its curves and against worked pixels. The
 * model recomputes mask, gamma and S-curve with library powers and no tables. It covers greys
 * only, since there chroma stays near its middle and the three channels should come out alike.
 * Colours, out-of-range brightness and NaN are left to the worked pixels.
 */
#include "pipelines/vignette_filter.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

#include "pipelines/picture_testing.h"

namespace {

using testing::ElementsAre;

// With the default edge of 0 the surroundings get exponent 1, so {brightness} alone tests the
// centre's curve.
struct Circle {
  float brightness = 0, x = 0.5f, y = 0.5f, diameter = 0.5f, edge = 0;
};

int Vignette(buffer_t* input, const Circle& circle, buffer_t* output) {
  return vignette_filter(input, circle.brightness, circle.x, circle.y, circle.diameter, circle.edge, output);
}

// What a grey becomes at a distance from the centre, in halves of the image's diagonal.
double ExpectedGrey(double grey, double distance, const Circle& circle) {
  const double softness = (std::exp(5 * circle.diameter - 3) + 1.25) / std::sqrt(2);
  const double u = std::clamp(1 - (distance - circle.diameter) / softness, 0.0, 1.0);
  const double mask = std::pow(u * u * (3 - 2 * u), 2);

  const double center = std::pow(2, -0.93 * circle.brightness);
  const double edge = std::pow(16, circle.edge >= 0      ? -circle.edge
                                   : circle.edge > -0.75 ? -0.31 * circle.edge
                                                         : -0.93 * (3 * circle.edge + 2));
  const double lowest = 0.01 * (mask * std::abs(1 - center) + (1 - mask) * std::abs(1 - edge));
  const double exponent = (1 + mask * (center - 1)) * (mask + (1 - mask) * edge);
  const double brightened = std::pow(std::clamp(grey, lowest, 1 - lowest), exponent);

  // The filter's 89.76 rows over 255 give this 0.352. At brightness 1 and full mask the exponent
  // is about 1.33.
  const double steepness = 1 + 0.93 * 0.352 * std::max(circle.brightness, 0.0f) * mask;
  return brightened < 0.5 ? std::pow(2 * brightened, steepness) / 2 : 1 - std::pow(2 - 2 * brightened, steepness) / 2;
}

TEST(VignetteFilter, BendsGreysByTheirPlace) {
  // The width of 50000 has a square that a 32-bit int cannot hold, and two of the centres lie on a
  // corner or an edge.
  const struct {
    int width, height;
    Circle circle;
  } cases[] = {
      {37, 21, {0.5f, 0.5f, 0.5f, 0.25f, -0.5f}},
      {37, 21, {1, 0, 1, 0.5f, 1}},
      {37, 21, {-1, 0.2f, 0.7f, 0.1f, -1}},
      {50000, 1, {-0.5f, 0.5f, 0, 0.25f, 0.5f}},
  };
  for (const auto& [width, height, circle] : cases) {
    Picture<uint8_t> input(width, height, 3), output(width, height, 3);
    for (size_t i = 0; i < input.elements.size() / 3; ++i) {
      // The bytes wrap at 256, and as 31 is odd, all 256 greys appear within the first 256 pixels.
      for (int c = 0; c < 3; ++c) input.elements[i + c * width * height] = i * 31;
    }
    ASSERT_EQ(Vignette(&input, circle, &output), 0);
    double worst = 0;
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) {
        const double distance = 2 * std::hypot(x - circle.x * width, y - circle.y * height) / std::hypot(width, height);
        const double expected = 255 * ExpectedGrey(input(x, y) / 255.0, distance, circle);
        for (int c = 0; c < 3; ++c) worst = std::max(worst, std::abs(output(x, y, c) - expected));
      }
    }
    EXPECT_LT(worst, 4) << width << ", brightness " << circle.brightness;
  }
}

TEST(VignetteFilter, WorkedPixels) {
  // Black ends as 0, 1, 0 because its chroma lands on level 127 and not 128: both read about
  // 0.4961, so green gets 0.529 - 1.058 * 0.4961, about 0.0041, which is 1 of 255.
  const struct {
    float brightness;
    uint8_t from[3], to[3];
  } cases[] = {
      // The way through luma and chroma moves some colours by one.
      {0, {255, 255, 255}, {254, 254, 254}},   {0, {0, 0, 0}, {0, 1, 0}},          {0, {200, 120, 90}, {199, 121, 89}},
      {0.5f, {200, 120, 90}, {223, 152, 119}}, {1, {30, 60, 200}, {72, 117, 234}}, {9, {30, 60, 200}, {72, 117, 234}},
      {NAN, {200, 120, 90}, {199, 121, 89}},
  };
  // The middle pixel lies 0.71 from the centre and the radius is 1.06, so its mask is 255.
  Picture<uint8_t> input(3, 3, 3), output(3, 3, 3);
  for (const auto& [brightness, from, to] : cases) {
    for (int c = 0; c < 3; ++c) input(1, 1, c) = from[c];
    ASSERT_EQ(Vignette(&input, {brightness}, &output), 0);
    EXPECT_THAT(to, ElementsAre(output(1, 1, 0), output(1, 1, 1), output(1, 1, 2)));
  }
}

}  // namespace
