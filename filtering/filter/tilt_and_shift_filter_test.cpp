#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>

#include "filtering/filter/filter_testing.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using TiltAndShiftFilter = FilterTest;

// A curve picture of one value a level.
ApplicationIF::Image Curves(int rows, const std::function<double(int row, double x)>& curve) {
  auto image = std::make_unique<base::image::ImageDataWrapper>(256, rows);
  for (int row = 0; row < rows; ++row) {
    for (int i = 0; i < 256; ++i) std::fill_n(image->PixelPointer(i, row), 4, std::lround(255 * curve(row, i / 255.0)));
  }
  return image;
}

TEST_F(TiltAndShiftFilter, ChangesLightAndColours) {
  const auto lift = [](double x, double g) { return x * g / (1 + (g - 1) * x); };
  const auto sigmoid = [](double x) { return 1 / (1 + std::exp(-7 * (x - 0.5))); };
  application_.pictures["grunge_curves_256x9x10_pix.png"] = [=] {
    return Curves(90, [=](int row, double x) {
      return row / 10 == 1 ? lift(x, 2.6) : row / 10 == 2 ? lift(x, 1 / 2.6) : x;
    });
  };
  application_.pictures["curves_3x_contrast.png"] = [=] {
    return Curves(30, [=](int row, double x) {
      return row / 10 == 1 ? (sigmoid(x) - sigmoid(0)) / (sigmoid(1) - sigmoid(0)) : x;
    });
  };
  const struct {
    int contrast, saturation, brightness;
    Rgb result;
  } checks[] = {
      {25, 0, 0, {208, 119, 52}}, {0, 50, 0, {231, 111, 21}}, {0, 0, 50, {216, 149, 87}}, {0, 0, 0, {200, 120, 60}}};
  for (const auto& c : checks) {
    const auto parameter = DefaultsOf(FilterType::kTiltAndShift);
    parameter->SetParameterInt(kContrast, c.contrast);
    parameter->SetParameterInt(kSaturation, c.saturation);
    parameter->SetParameterInt(kBrightness, c.brightness);
    ExpectNear(c.result, At(DrawPhoto(*parameter), 150, 100), "tilt " + std::to_string(c.contrast));
  }
}

// A black photo with a white blur.
TEST_F(TiltAndShiftFilter, BlursMoreTheFartherAway) {
  for (const float style : {0.0f, 1.0f}) {
    const ShaderCheck check{
        "tiltandshift.fsh",
        kWidth,
        kHeight,
        {0, 0, 0},
        {{"midPoint", {32767 / 65535.0f, 32767 / 65535.0f}},
         {"maskTransformMat", {1, 0, 0, 0, 1, 0, 0, 0, 1}},
         {"stretchFactor", {1, 2 / 3.0f}},
         {"stretchFactorReciprocal", {1, 1.5f}},
         {"innerRadius", {0.05f, 0.05f}},
         {"outerRadius", {0.175f, 0.175f}},
         {"transitionExtent", {0.125f}},
         {"style", {style}},
         {"blurStrength", {1}},
         {"saturation", {1}}},
        {{"blurredPreviewTexture", Plain(251, 251, 251)}, {"contrastLookupTexture", IdentityCurve()}}};
    const int expected[] = {0, 10, 85, 184};
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(check.At(150, 90 - 10 * i)[0], expected[i], 1) << style;
    EXPECT_NEAR(check.At(180, 100)[0], style > 0 ? 95 : 0, 1);
  }
}

TEST_F(TiltAndShiftFilter, BlurFadesOutBelowItsMiddle) {
  for (size_t i = 0; i < photo_.size(); ++i) photo_[i] = i % 4 == 3 ? 255 : i / 16 % 2 * 200;
  application_.source = ImageOf(photo_, kWidth, kHeight);
  const auto parameter = DefaultsOf(FilterType::kTiltAndShift);
  parameter->SetParameterInt(kContrast, 0);
  for (const int style : {0, 1}) {
    parameter->SetParameterInt(kStyle, style);
    const auto change = [&](int blur) {
      parameter->SetParameterInt(kBlur, blur);
      const Pixels drawn = DrawPhoto(*parameter);
      double sum = 0;
      for (size_t i = 0; i < photo_.size(); ++i) sum += std::abs(drawn[i] - photo_[i]);
      return sum / photo_.size();
    };
    EXPECT_EQ(change(0), 0);
    EXPECT_LT(change(1), 1);
    EXPECT_LT(change(10), 0.5 * change(25));
    EXPECT_LT(change(25), 0.9 * change(50));
    EXPECT_NEAR(change(49), change(50), 1);
  }
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
