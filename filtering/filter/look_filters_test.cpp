// Film, retro, frames, centre focus, tilt and shift, control points, crop.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "filtering/filter/filter_registry.h"
#include "filtering/filter/filter_testing.h"
#include "filtering/filter/filters.h"
#include "filtering/filter/shader_checks.h"
#include "filtering/filter/tone_match.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::GlForTesting;
using base::opengles2::Pixels;
using Uniforms = std::map<std::string, std::vector<float>>;

// A curve through five points at the quarters, as the film looks are drawn; these are the ones of "Teal & amber" and
// "Golden haze".
TextureForCheck Curve(const std::vector<std::array<uint8_t, 3>>& levels) {
  TextureForCheck texture{512, 1, {}};
  for (int i = 0; i < 512; ++i) {
    const auto& low = levels[i / 2];
    const auto& high = levels[std::min(i / 2 + i % 2, 255)];
    for (int c = 0; c < 3; ++c) texture.rgba.push_back((low[c] + high[c] + 1) / 2);
    texture.rgba.push_back(255);
  }
  return texture;
}

double Hermite(const std::array<int, 5>& y, double x) {
  std::array<double, 4> d;
  for (int i = 0; i < 4; ++i) d[i] = y[i + 1] - y[i];
  std::array<double, 5> m;
  for (int i = 1; i < 4; ++i) m[i] = d[i - 1] * d[i] > 0 ? 2 * d[i - 1] * d[i] / (d[i - 1] + d[i]) : 0;
  m[0] = std::clamp(1.5 * d[0] - 0.5 * m[1], 0.0, 3 * d[0]);
  m[4] = std::clamp(1.5 * d[3] - 0.5 * m[3], 0.0, 3 * d[3]);
  const int i = std::min(static_cast<int>(x * 4), 3);
  const double f = x * 4 - i, g = 1 - f;
  return y[i] * (1 + 2 * f) * g * g + m[i] * f * g * g + y[i + 1] * f * f * (3 - 2 * f) + m[i + 1] * f * f * (f - 1);
}

TextureForCheck FilmCurve(const std::array<std::array<int, 5>, 3>& points) {
  std::vector<std::array<uint8_t, 3>> levels(256);
  for (int level = 0; level < 256; ++level) {
    for (int c = 0; c < 3; ++c) levels[level][c] = std::lround(Hermite(points[c], level / 255.0));
  }
  return Curve(levels);
}

TEST(LookShaders, Film) {
  GlForTesting host;
  ShaderCheck check{"film_base.fsh",
                    101,
                    101,
                    {},
                    {{"saturation", {1}}, {"vignetteStretchFac", {1, 1}}},
                    {{"curveLookupTexture", IdentityCurve()},
                     {"blurLookupTexture1", Plain(0, 0, 0)},
                     {"blurLookupTexture2", Plain(0, 0, 0)}}};
  for (int grey = 0; grey < 256; grey += 15) {
    check.colour = {grey, grey, grey};
    const Pixels pixels = check.Draw();
    for (size_t i = 0; i < pixels.size(); ++i) ASSERT_EQ(pixels[i], i % 4 == 3 ? 255 : grey);
  }
  check.colour = {60, 120, 200};
  check.textures["curveLookupTexture"] =
      FilmCurve({{{0, 46, 140, 224, 255}, {14, 62, 136, 206, 246}, {30, 76, 128, 182, 222}}});
  ExpectNear({42, 127, 188}, check.Middle(), "teal and amber");
  check.textures["curveLookupTexture"] = IdentityCurve();

  check.colour = {200, 200, 200};
  check.uniforms["vignetteStrength"] = {1};
  ExpectNear({200, 200, 200}, check.Middle(), "vignette, middle");
  ExpectNear({126, 126, 126}, check.At(100, 50), "vignette, side");
  ExpectNear({85, 85, 85}, check.At(100, 100), "vignette, corner");
  check.uniforms["vignetteStrength"] = {0};

  check.colour = {90, 120, 160};
  check.uniforms["saturation"] = {0.5f};
  ExpectNear({103, 118, 138}, check.Middle(), "pale");
  check.uniforms["saturation"] = {2};
  ExpectNear({71, 123, 192}, check.Middle(), "colourful");

  check.colour = {160, 120, 90};
  check.uniforms["saturation"] = {0};
  ExpectNear({129, 129, 129}, check.Middle(), "grey skin");
  check.textures["curveLookupTexture"] =
      FilmCurve({{{0, 38, 112, 188, 239}, {18, 60, 134, 206, 248}, {35, 81, 144, 207, 246}}});
  check.uniforms["saturation"] = {1};
  ExpectNear({159, 124, 97}, check.Middle(), "skin on a cool film");
  check.colour = {60, 42, 34};
  ExpectNear({46, 41, 43}, check.Middle(), "dark skin on a cool film");
  check.textures["curveLookupTexture"] = IdentityCurve();

  check.colour = {60, 60, 60};
  check.textures["blurLookupTexture1"] = check.textures["blurLookupTexture2"] = Plain(156, 156, 156);
  check.uniforms["blurBlend"] = {0.5f};
  ExpectNear({98, 98, 98}, check.Middle(), "glow, middle");
  ExpectNear({136, 136, 136}, check.At(100, 100), "glow, corner");

  check.colour = {100, 140, 180};
  check.textures["blurLookupTexture1"] = check.textures["blurLookupTexture2"] = Plain(96, 136, 176);
  check.textures["curveLookupTexture"] =
      FilmCurve({{{18, 70, 152, 222, 255}, {12, 56, 132, 206, 250}, {14, 46, 106, 174, 228}}});
  check.uniforms["blurBlend"] = check.uniforms["vignetteStrength"] = {0.75f};
  ExpectNear({122, 171, 187}, check.Middle(), "golden haze, middle");
  ExpectNear({66, 85, 95}, check.At(100, 100), "golden haze, corner");
}

TEST(LookShaders, Retro) {
  GlForTesting host;
  const ShaderCheck neutral{"retro.fsh",
                            101,
                            101,
                            {120, 100, 80},
                            {{"saturation", {0.5f}},
                             {"vignetteCoords", {0, 0, 2, 2}},
                             {"scratchesFlip", {0, 0, 1, 1}},
                             {"lightLeakFlip", {0, 0, 1, 1}}},
                            {{"curveTexture", IdentityCurve()},
                             {"blurTexture", Plain(200, 180, 160)},
                             {"vignetteTexture", PlainAlpha(128)},
                             {"scratchesTexture", PlainAlpha(255)},
                             {"lightLeakTexture", Plain(200, 80, 20)}}};
  ExpectNear({120, 100, 80}, neutral.Middle(), "neutral");
  const struct {
    const char* what;
    std::vector<float> strength;
    Rgb result;
  } checks[] = {{"blur", {0.3f, 0, 0, 0}, {150, 129, 107}},
                {"vignette", {0, 0.28f, 0, 0}, {91, 76, 61}},
                {"light leak", {0, 0, 0.75f, 0}, {200, 137, 91}},
                {"scratches", {0, 0, 0, 0.8f}, {228, 218, 199}}};
  for (const auto& c : checks) {
    ShaderCheck check = neutral;
    check.uniforms["mixStrength"] = c.strength;
    ExpectNear(c.result, check.Middle(), c.what);
  }
}

TextureForCheck Paper() {
  std::vector<std::array<uint8_t, 3>> levels(256);
  for (int i = 0; i < 256; ++i) {
    levels[i] = {uint8_t(std::lround(15 + 237 * i / 255.0)), uint8_t(std::lround(13 + 234 * i / 255.0)),
                 uint8_t(std::lround(12 + 226 * i / 255.0))};
  }
  return Curve(levels);
}

TEST(LookShaders, Frames) {
  GlForTesting host;
  const struct {
    Rgb artwork;
    Rgb plain, plain_inverted, toned, toned_inverted;
  } checks[] = {
      {{0, 0, 255}, {0, 0, 0}, {255, 255, 255}, {15, 13, 12}, {252, 247, 238}},
      {{77, 0, 255}, {77, 77, 77}, {178, 178, 178}, {87, 84, 80}, {180, 176, 170}},
      {{0, 255, 128}, {100, 60, 30}, {227, 187, 157}, {108, 67, 36}, {226, 183, 149}},
      {{0, 255, 255}, {200, 120, 60}, {200, 120, 60}, {200, 120, 60}, {200, 120, 60}},
  };
  for (const auto& c : checks) {
    for (const bool inverted : {false, true}) {
      for (const bool toned : {false, true}) {
        const ShaderCheck check{
            "fixedframes.fsh",
            9,
            9,
            {200, 120, 60},
            {{"frameTextureFlip", {0, 0, 1, 1}},
             {"frameShiftAndScale", {0, 0, 1, 1}},
             {"frameShiftOffsetAndScale", {0, 0, 1, 1}},
             {"frameColorInverter", inverted ? std::vector<float>{1, -1} : std::vector<float>{0, 1}},
             {"styleStrength", {toned ? 1.0f : 0.0f}}},
            {{"frameTexture", Plain(c.artwork[0], c.artwork[1], c.artwork[2])}, {"styleTexture", Paper()}}};
        ExpectNear(toned ? (inverted ? c.toned_inverted : c.toned) : (inverted ? c.plain_inverted : c.plain),
                   check.Middle(), "frame");
      }
    }
  }
}

class LookFilters : public testing::Test {
 protected:
  LookFilters() {
    application_.source = std::make_unique<base::image::ImageDataWrapper>(kWidth, kHeight);
    Fill({200, 120, 60});
  }

  void Fill(const Rgb& colour) {
    photo_.clear();
    for (int i = 0; i < kWidth * kHeight; ++i)
      photo_.insert(photo_.end(), {uint8_t(colour[0]), uint8_t(colour[1]), uint8_t(colour[2]), 255});
    std::copy(photo_.begin(), photo_.end(), application_.source->data());
  }

  std::unique_ptr<FilterParameter> Defaults(int type) {
    return FilterRegistry::GetInstance().GetDescriptor(type)->CreateDefaultParameter();
  }

  Pixels DrawPhoto(const FilterParameter& parameter) {
    const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(parameter.GetFilterType(), &application_);
    return Draw(filter.get(), parameter, photo_, kWidth, kHeight);
  }

  static Rgb At(const Pixels& pixels, int x, int y) {
    const uint8_t* pixel = &pixels[(y * kWidth + x) * 4];
    return {pixel[0], pixel[1], pixel[2]};
  }

  // A curve picture of one value a level.
  static ApplicationIF::Image Curves(int rows, const std::function<double(int row, double x)>& curve) {
    auto image = std::make_unique<base::image::ImageDataWrapper>(256, rows);
    for (int row = 0; row < rows; ++row) {
      for (int i = 0; i < 256; ++i)
        std::fill_n(image->PixelPointer(i, row), 4, std::lround(255 * curve(row, i / 255.0)));
    }
    return image;
  }

  static constexpr int kWidth = 300, kHeight = 200;
  GlForTesting host_;
  FakeApplicationIF application_;
  Pixels photo_;
};

TEST_F(LookFilters, CenterFocus) {
  const struct {
    int outer, inner;
    Rgb middle, half_way, corner;
  } checks[] = {
      {-50, 0, {200, 120, 60}, {175, 96, 43}, {152, 76, 30}},
      {-100, 0, {200, 120, 60}, {125, 54, 18}, {75, 23, 5}},
      {50, 0, {200, 120, 60}, {223, 162, 96}, {239, 199, 141}},
      {0, 100, {241, 191, 110}, {207, 128, 64}, {200, 120, 60}},
      {0, 0, {200, 120, 60}, {200, 120, 60}, {200, 120, 60}},
  };
  for (const auto& c : checks) {
    const auto parameter = Defaults(11);
    parameter->SetParameterInt(23, c.outer);
    parameter->SetParameterInt(22, c.inner);
    const Pixels pixels = DrawPhoto(*parameter);
    const std::string what = "outer " + std::to_string(c.outer) + ", inner " + std::to_string(c.inner);
    ExpectNear(c.middle, At(pixels, 150, 100), what);
    ExpectNear(c.half_way, At(pixels, 225, 100), what);
    ExpectNear(c.corner, At(pixels, 0, 0), what);
  }
}

TEST_F(LookFilters, BlurOnceForEachPlace) {
  for (const int type : {11, 14}) {
    const auto filter = FilterRegistry::GetInstance().CreateFilter(type, &application_, false);
    const auto parameter = Defaults(type);
    int blurs = application_.rerenders();
    for (const float x : {1000.0f, 2000.0f, std::nanf("")}) {
      parameter->SetParameterFloat(24, x);
      Draw(filter.get(), *parameter, photo_, kWidth, kHeight);
      Draw(filter.get(), *parameter, photo_, kWidth, kHeight);
      EXPECT_EQ(application_.rerenders(), ++blurs) << type << " " << x;
    }
  }
}

TEST_F(LookFilters, TiltAndShift) {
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
    const auto parameter = Defaults(14);
    parameter->SetParameterInt(1, c.contrast);
    parameter->SetParameterInt(2, c.saturation);
    parameter->SetParameterInt(0, c.brightness);
    ExpectNear(c.result, At(DrawPhoto(*parameter), 150, 100), "tilt " + std::to_string(c.contrast));
  }

  // How the mask grows upwards: a black photo with a white blur.
  const int width = kWidth, height = kHeight;
  for (const float style : {0.0f, 1.0f}) {
    const ShaderCheck check{
        "tiltandshift.fsh",
        width,
        height,
        {0, 0, 0},
        {{"midPoint", {32767 / 65535.0f, 32767 / 65535.0f}},
         {"maskTransformMat", {1, 0, 0, 0, 1, 0, 0, 0, 1}},
         {"stretchFactor", {1, 2 / 3.0f}},
         {"stretchFactorReciprocal", {1, 1.5f}},
         {"innerRadius", {0.05f, 0.05f}},
         {"outerRadius", {0.175f, 0.175f}},
         {"transitionExtent", {0.125f}},
         {"style", {style}},
         {"saturation", {1}}},
        {{"blurredPreviewTexture", Plain(251, 251, 251)}, {"contrastLookupTexture", IdentityCurve()}}};
    const int expected[] = {0, 10, 85, 184};
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(check.At(150, 90 - 10 * i)[0], expected[i], 1) << style;
    EXPECT_NEAR(check.At(180, 100)[0], style > 0 ? 95 : 0, 1);
  }
}

TEST_F(LookFilters, ControlPoints) {
  Fill({128, 128, 128});
  FilterParameter parameter(3);
  EXPECT_EQ(DrawPhoto(parameter), photo_);
  parameter.AddSubParameter(Defaults(300));
  FilterParameter& point = *parameter.GetSubParameters()[0];
  point.SetParameterFloat(501, 0.5f);
  point.SetParameterFloat(502, 0.5f);
  EXPECT_LE(base::opengles2::LargestDifference(DrawPhoto(parameter), photo_), 1);
  point.SetParameterFloat(0, 100);

  const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(3, &application_);
  const Pixels square(photo_.begin(), photo_.begin() + 100 * 100 * 4);
  const Pixels lit = Draw(filter.get(), parameter, square, 100, 100);
  EXPECT_NEAR(lit[(50 * 100 + 50) * 4], 203, 1);
  EXPECT_NEAR(lit[(40 * 100 + 50) * 4], 200, 1);
  EXPECT_NEAR(lit[50 * 4], 148, 1);
  // More points than the shader has room for, and one outside the picture.
  for (int i = 0; i < 12; ++i) parameter.AddSubParameter(point.Clone());
  point.SetParameterFloat(501, 1);
  DrawPhoto(parameter);
}

TEST_F(LookFilters, LooksAndStylesComeFromTheirTables) {
  const auto film = Defaults(200);
  FilterRegistry::GetInstance().ActivatePreset(200, film.get(), 3, 5);
  EXPECT_EQ(film->GetParameterInt(19), 75);
  EXPECT_EQ(film->GetParameterInt(6), 75);
  EXPECT_EQ(film->GetParameterInt(9), 50);
  DrawPhoto(*film);
  film->SetParameterFloat(3, 1e9f);
  DrawPhoto(*film);

  const auto retro = Defaults(16);
  const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(16, &application_);
  retro->SetParameterInt(3, 5);
  EXPECT_EQ(filter->ContextAction(retro.get(), 6), 1);
  EXPECT_EQ(retro->GetParameterInt(235), 2);
  EXPECT_EQ(retro->GetParameterInt(234), 3);
  EXPECT_EQ(retro->GetParameterInt(19), 30);
  EXPECT_EQ(retro->GetParameterInt(6), 28);
  for (int i = 0; i < 200; ++i) {
    const int style = retro->GetParameterInt(3);
    filter->ContextAction(retro.get(), 0);
    ASSERT_NE(retro->GetParameterInt(3), style);
    const auto* descriptor = FilterRegistry::GetInstance().GetDescriptor(16);
    for (const auto& [key, value] : retro->GetFloatMap()) {
      ASSERT_GE(value, descriptor->GetMinValue(key)) << key;
      ASSERT_LE(value, descriptor->GetMaxValue(key)) << key;
    }
  }
  EXPECT_EQ(filter->ContextAction(retro.get(), 8), 0);
}

TEST_F(LookFilters, RetroDoesWithoutThePicturesThatTheHostLacks) {
  const auto parameter = Defaults(16);
  parameter->SetParameterInt(6, 0);
  parameter->SetParameterInt(19, 0);
  parameter->SetParameterInt(234, 1);
  ExpectNear({199, 122, 64}, At(DrawPhoto(*parameter), 150, 100), "only the matte print");
}

TEST_F(LookFilters, FramesFitThePhoto) {
  // Artwork whose red tells the column and green the row.
  const int side = 100;
  application_.pictures["plain_frame_01_large.jpg"] = application_.pictures["hp_frame_09_large.jpg"] = [side] {
    auto image = std::make_unique<base::image::ImageDataWrapper>(side, side);
    for (int y = 0; y < side; ++y) {
      for (int x = 0; x < side; ++x) {
        const uint8_t pixel[] = {uint8_t(2 * y), 0, 0, 255};
        std::copy(pixel, pixel + 4, image->PixelPointer(x, y));
      }
    }
    return image;
  };
  const auto parameter = Defaults(17);
  parameter->SetParameterInt(221, 0);
  parameter->SetParameterInt(9, 0);
  for (int frame : {1, 4}) {
    parameter->SetParameterInt(223, frame);
    const Pixels pixels = DrawPhoto(*parameter);
    // Both ends keep their size: 200 rows of the photo show the first and the last 33 of the artwork.
    EXPECT_NEAR(At(pixels, 10, 15)[0], 2 * 5, 3);
    EXPECT_NEAR(At(pixels, 10, 184)[0], 2 * 94, 3);
  }
  EXPECT_TRUE(FrameShouldShuffle(3));
  EXPECT_FALSE(FrameShouldShuffle(0) || FrameShouldShuffle(-1) || FrameShouldShuffle(23));
}

TEST_F(LookFilters, FramesInTheirOwnFormatStayOnThePhoto) {
  const FilterInfo info = FixedFrameFilterInfo();
  const auto parameter = Defaults(17);
  using base::image::PixelRect;
  EXPECT_EQ(info.resultRect(*parameter, 4000, 3000), (PixelRect{0, 0, 4000, 3000}));
  parameter->SetParameterInt(224, 1);
  EXPECT_EQ(info.resultRect(*parameter, 4000, 3000), (PixelRect{500, 0, 3000, 3000}));
  for (float shift : {1250.0f, 1e9f, -1e9f}) {
    parameter->SetParameterFloat(103, shift);
    parameter->SetParameterFloat(113, shift);
    const PixelRect rect = info.resultRect(*parameter, 4000, 3000);
    EXPECT_EQ(rect.width, 3000);
    EXPECT_TRUE(rect.x >= 0 && rect.x <= 1000 && rect.y == 0) << rect.x;
  }
}

TEST(LookShaders, GradedEdit) {
  GlForTesting host;
  const struct {
    int map, evenness, skin;
    float strength, saturation, brightness;
    Rgb result;
  } checks[] = {
      {150, 128, 0, 0.75f, 1.35f, 0, {225, 126, 52}},      {90, 128, 0, 0.75f, 1.35f, 0, {165, 87, 29}},
      {150, 128, 0, 0, 1.35f, 0, {200, 120, 60}},          {150, 128, 0, 0.75f, 0, 0, {147, 147, 147}},
      {150, 128, 0, 0.75f, 1.35f, 0.5f, {255, 154, 70}},    // brighter
      {150, 128, 0, 0.75f, 0.945f, -0.1f, {180, 130, 92}},  // the gritty preset
      {90, 128, 0, 0.75f, 0.945f, -0.1f, {129, 89, 60}},   {90, 128, 255, 0.75f, 0.945f, -0.1f, {158, 103, 61}},
      {150, 88, 0, 0.75f, 1.35f, 0, {205, 113, 44}},       {130, 128, 0, 0.75f, 1.35f, 0, {205, 113, 44}},
  };
  for (const auto& c : checks) {
    const double g = std::pow(2, 1.5 * c.brightness);
    std::vector<std::array<uint8_t, 3>> levels(256);
    for (int i = 0; i < 256; ++i) levels[i].fill(std::lround(i * g / (1 + (g - 1) * i / 255.0)));
    const ShaderCheck check{"gradedit.fsh",
                            9,
                            9,
                            {200, 120, 60},
                            {{"filterStrength", {c.strength}}, {"saturation", {c.saturation}}},
                            {{"gradEditTexture0", PlainAlpha(c.map)},
                             {"surfaces", Plain(c.evenness, 0, 0, c.skin)},
                             {"brightnessTexture", Curve(levels)}}};
    ExpectNear(c.result, check.Middle(), "graded edit " + std::to_string(c.map));
  }
}

TEST(ToneMatch, FindsTheCurveBetweenTwoPictures) {
  base::image::ImageHistogram before, after;
  for (int i = 0; i < 256; ++i) {
    before.red[i] = before.green[i] = before.blue[i] = 10;
    after.red[i / 2 + 64] += 10;
    after.green[i] = after.blue[i] = 10;
  }
  const auto curve = ToneMatch(before, after);
  ASSERT_TRUE(curve);
  EXPECT_NEAR((*curve)[128][0], 128, 2);
  EXPECT_NEAR((*curve)[60][0], 94, 4);
  EXPECT_NEAR((*curve)[60][1], 60, 1);
  EXPECT_FALSE(ToneMatch(before, before));

  // The brightest level that there is counts too.
  base::image::ImageHistogram light, dim;
  light.red[245] = light.green[245] = light.blue[245] = 10;
  dim.red[100] = dim.green[100] = dim.blue[100] = 10;
  EXPECT_TRUE(ToneMatch(light, dim));
}

TEST(ToneMatch, FillsGaps) {
  std::array<float, 256> curve;
  curve.fill(-1);
  FillCurveGaps(-1, &curve);
  EXPECT_EQ(curve[100], -1);
  curve[1] = 2;
  curve[4] = 8;
  FillCurveGaps(-1, &curve);
  EXPECT_EQ(curve[0], 2);
  EXPECT_EQ(curve[2], 4);
  EXPECT_EQ(curve[3], 6);
  EXPECT_EQ(curve[255], 8);
}

TEST_F(LookFilters, CropCutsImagesInMemory) {
  const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(6, &application_);
  const auto parameter = Defaults(6);
  const auto cropped = [&](float left, float right) {
    parameter->SetParameterFloat(43, left);
    parameter->SetParameterFloat(44, right);
    filter->PrepareOffscreen(*parameter, ContextOf(kWidth, kHeight));
    base::image::ImageDataWrapper image(kWidth, kHeight);
    const bool is_cropped = filter->ApplyToImage(&image);
    return std::pair(is_cropped, image.width());
  };
  EXPECT_EQ(cropped(0, 1), std::pair(true, kWidth));
  EXPECT_EQ(cropped(0.5f, 0.75f), std::pair(true, 75));
  EXPECT_EQ(cropped(0.5f, 0.51f), std::pair(true, 32));        // at least that
  EXPECT_EQ(cropped(0.95f, 0.96f), std::pair(false, kWidth));  // no room for it
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
