#include "pipelines/face_skin_color.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <array>

#include "pipelines/picture_testing.h"

namespace {

using testing::Each;
using testing::FloatNear;

using Color = std::array<uint8_t, 3>;
constexpr Color kSkin = {200, 150, 120};

void SetPixel(Picture<uint8_t>* picture, int x, int y, const Color& color) {
  for (int c = 0; c < 3; ++c) (*picture)(x, y, c) = color[c];
}

Picture<uint8_t> Uniform(int size, const Color& color) {
  Picture<uint8_t> picture(size, size, 3);
  const size_t pixels = picture.elements.size() / 3;
  for (int c = 0; c < 3; ++c) std::fill_n(&picture.elements[c * pixels], pixels, color[c]);
  return picture;
}

// Of all pixels but the outermost.
std::vector<float> Measure(Picture<uint8_t>* picture) {
  Picture<float> result(10);
  EXPECT_EQ(face_skin_color(picture, 0, picture->extent[0] - 1, 0, picture->extent[1] - 1, &result), 0);
  return result.elements;
}

testing::Matcher<std::vector<float>> Near(const std::array<float, 10>& numbers) {
  std::vector<testing::Matcher<float>> matchers;
  for (const float number : numbers) matchers.push_back(FloatNear(number, 2e-6f));
  return testing::ElementsAreArray(matchers);
}

TEST(FaceSkinColor, TellsSkinFromOtherColors) {
  const struct {
    Color color;
    float is_skin, hue;
  } cases[] = {{kSkin, 1, 0.125f},
               {{220, 180, 160}, 1, 1 / 9.0f},
               {{22, 23, 0}, 1, 8 / 23.0f},
               {{128, 128, 128}, 0, 0},
               {{255, 0, 0}, 0, 0}};
  for (const auto& [color, is_skin, hue] : cases) {
    Picture<uint8_t> face = Uniform(12, color);
    const std::vector<float> result = Measure(&face);
    EXPECT_EQ(result[3], is_skin) << int{color[0]};
    EXPECT_NEAR(result[4], hue, 1e-6) << int{color[0]};
    if (!is_skin) {
      EXPECT_THAT(result, Each(0));
    }
  }
}

TEST(FaceSkinColor, MeasuresSkinAlone) {
  // Two colours of one hue among grey.
  Picture<uint8_t> face = Uniform(12, {128, 128, 128});
  for (int x = 1; x <= 10; ++x) SetPixel(&face, x, 5, x % 2 ? Color{200, 150, 100} : Color{160, 130, 100});
  EXPECT_THAT(Measure(&face), Near({180 / 255.0f, 140 / 255.0f, 100 / 255.0f, 1, 1 / 6.0f, 0, 0.4375f, 0.0625f,
                                    180 / 255.0f, 20 / 255.0f}));
}

TEST(FaceSkinColor, ATenthOfTheBoxMustBeSkin) {
  Picture<uint8_t> face = Uniform(12, {128, 128, 128});
  for (int x = 0; x < 12; ++x) SetPixel(&face, x, 0, kSkin);  // the edge doesn't count
  for (int x = 1; x <= 9; ++x) SetPixel(&face, x, 7, kSkin);
  EXPECT_EQ(Measure(&face)[3], 0);
  SetPixel(&face, 10, 7, kSkin);
  EXPECT_EQ(Measure(&face)[3], 1);
}

TEST(FaceSkinColor, LargeFacesAreMeasuredAsWell) {
  // So many pixels that the sum of their reds takes more than 32 bits.
  Picture<uint8_t> face = Uniform(3300, kSkin);
  EXPECT_THAT(Measure(&face), Near({200 / 255.0f, 150 / 255.0f, 120 / 255.0f, 1, 0.125f, 0, 0.4f, 0, 200 / 255.0f, 0}));
}

TEST(FaceSkinColor, Refusals) {
  Picture<uint8_t> face = Uniform(12, kSkin);
  Picture<float> nine(9), ten(10), eleven(11);
  EXPECT_EQ(face_skin_color(&face, 0, 11, 0, 11, &nine), -4);
  EXPECT_EQ(face_skin_color(&face, 0, 11, 0, 11, &eleven), -2);
  // Four columns are read, however narrow the box is.
  EXPECT_EQ(face_skin_color(&face, 2, 5, 0, 11, &ten), 0);
  EXPECT_EQ(face_skin_color(&face, 0, 3, 0, 11, &ten), -4);
}

}  // namespace
