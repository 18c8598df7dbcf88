#include "pipelines/skin_mask_filter.h"

#include <gtest/gtest.h>

#include "pipelines/picture_testing.h"

namespace {

// Of grey, which has neither hue nor saturation, so that a value apart is a distance apart.
constexpr uint8_t kGray = 102;  // 0.4
struct Skin {
  float hue = 0, hue_deviation = 0, saturation = 0, saturation_deviation = 0, value = 0.4f, value_deviation = 0;
};

// A face whose box has its middle at (148, 164) and a diagonal of 160.
int Mask(Picture<uint8_t>* blurred, Picture<uint8_t>* input, const Skin& skin, buffer_t* mask,
         float right_eye_x = 176) {
  return skin_mask_filter(blurred, input, 100, 196, 100, 228, 120, 150, right_eye_x, 150, skin.hue, skin.hue_deviation,
                          skin.saturation, skin.saturation_deviation, skin.value, skin.value_deviation, mask);
}

class SkinMaskFilter : public testing::Test {
 protected:
  SkinMaskFilter() { std::fill(input.elements.begin(), input.elements.end(), kGray); }

  int MaskAt(int x, int y, const Skin& skin, float right_eye_x = 176) {
    Picture<uint8_t> mask(400, 400);
    EXPECT_EQ(Mask(&input, &input, skin, &mask, right_eye_x), 0);
    return mask(x, y);
  }

  Picture<uint8_t> input{400, 400, 3};
};

TEST_F(SkinMaskFilter, FallsWithTheDistanceFromTheFace) {
  const struct {
    int x, y, mask;
  } cases[] = {{148, 164, 255}, {148, 264, 255}, {148, 294, 128}, {148, 324, 0},
               {223, 164, 255}, {268, 164, 0},   {0, 0, 0},       {399, 399, 0}};
  for (const auto& [x, y, mask] : cases) EXPECT_EQ(MaskAt(x, y, {}), mask) << x << ", " << y;
  EXPECT_EQ(MaskAt(148, 164, {}, 120), 0);  // eyes on one point
}

TEST_F(SkinMaskFilter, FallsWithTheDistanceFromTheColor) {
  const struct {
    Skin skin;
    int mask;
  } cases[] = {
      {{0, 0, 0.25f, 0}, 230},         {{0, 0, 0.5f, 0}, 171}, {{0, 0, 1, 0}, 34}, {{0, 0, 1.3f, 0}, 0},
      {{0, 0, 0.47555f, 0}, 178},       // a hair before 177
      {{0, 0, 0.5f, 0.25f}, 171},       // two of four deviations away
      {{0.75f, 0.25f}, 171},            // three of six
      {{0, 0, 0, 0, 0.2f, 0.2f}, 255},  // one deviation above the mean is the best value
      {{0, 0, 0, 0, 0.2f, 0.1f}, 230},
  };
  for (const auto& [skin, mask] : cases) EXPECT_EQ(MaskAt(148, 164, skin), mask) << &skin - &cases[0].skin;
}

TEST_F(SkinMaskFilter, HuesAreACircle) {
  // A hue of 0.95, which is 0.1 from -0.95.
  Picture<uint8_t> blurred(400, 400, 3), mask(400, 400);
  for (int i = 0; i < 400 * 400; ++i) blurred(i, 0, 1) = 255, blurred(i, 0, 2) = 217;
  ASSERT_EQ(Mask(&blurred, &input, {-0.95f, 0, 1}, &mask), 0);
  EXPECT_EQ(mask(148, 164), 251);
}

TEST_F(SkinMaskFilter, Needs4ColumnsAndRows) {
  for (const auto& [width, height, error] : {std::tuple(4, 4, 0), {9, 5, 0}, {3, 4, -4}, {4, 3, -4}}) {
    Picture<uint8_t> mask(width, height);
    mask.min[0] = 148, mask.min[1] = 164;
    EXPECT_EQ(Mask(&input, &input, {}, &mask), error);
    EXPECT_EQ(mask.elements, std::vector<uint8_t>(width * height, error ? 0 : 255));
  }
}

}  // namespace
