// Tune image, details, drama, black and white.
#include <gtest/gtest.h>

#include <cmath>

#include "filtering/filter/curves.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/filter_testing.h"
#include "filtering/filter/grain.h"
#include "filtering/filter/local_structure_curves.h"
#include "filtering/filter/shader_checks.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::GlForTesting;
using base::opengles2::Pixels;
using Uniforms = std::map<std::string, std::vector<float>>;

// Tile curves that leave each tone where it is, and such that pull all to one.
TextureForCheck Straight() {
  TextureForCheck texture{64, 1, {}, GL_NEAREST};
  for (int bin = 0; bin < 64; ++bin) {
    for (int c = 0; c < 4; ++c) texture.rgba.push_back(4 * bin + 2);
  }
  return texture;
}

void AddStructure(const TextureForCheck& texture, ShaderCheck* check) {
  check->textures["structureHistogramTexture"] = texture;
  check->uniforms["structureCountTiles"] = {1, 1};
  check->uniforms["structureExtent"] = {1, 1};
}

TEST(ToneShaders, TuneImage) {
  GlForTesting host;
  const struct {
    Rgb colour;
    TextureForCheck surroundings;
    Uniforms uniforms;
    Rgb result;
  } checks[] = {
      {{100, 150, 200}, Plain(80, 105, 130), {}, {100, 150, 200}},
      {{60, 80, 100}, Plain(170, 180, 190), {{"smartContrast", {1}}}, {83, 108, 131}},
      {{210, 190, 160}, Plain(80, 70, 60), {{"smartContrast", {1}}}, {191, 164, 130}},
      {{40, 50, 60}, Plain(0, 0, 0), {{"shadows", {1}}}, {69, 83, 97}},
      {{220, 230, 240}, Plain(0, 0, 0), {{"highlights", {-1}}}, {190, 207, 225}},
      {{120, 100, 80}, Plain(0, 0, 0), {{"saturation", {1.5f}}}, {127, 98, 70}},
  };
  for (const auto& c : checks) {
    ShaderCheck check{"tuneimage2.fsh", 9, 9, c.colour, {{"saturation", {1}}}, {}};
    AddStructure(Straight(), &check);
    check.textures["blurredPreviewTexture"] = c.surroundings;
    check.textures["contrastAndBrightnessLookupTexture"] = IdentityCurve();
    for (const auto& [name, value] : c.uniforms) check.uniforms[name] = value;
    ExpectNear(c.result, check.Middle(), "tune " + std::to_string(c.colour[0]));
  }
}

TEST(ToneShaders, Details) {
  GlForTesting host;
  const struct {
    Rgb colour;
    TextureForCheck structure;
    int reduced;
    Uniforms uniforms;
    Rgb result;
  } checks[] = {
      {{150, 150, 150}, Straight(), 130, {{"sharpenStrength", {1.5f}}}, {176, 176, 176}},
      {{160, 150, 140}, PlainAlpha(130), 150, {{"structureStrength", {1}}}, {198, 188, 178}},
      {{90, 110, 130}, PlainAlpha(130), 107, {{"structureStrength", {0.5f}}}, {71, 91, 111}},
  };
  for (const auto& c : checks) {
    ShaderCheck check{"details.fsh", 9, 9, c.colour, c.uniforms, {{"sharpenBlurTexture", PlainAlpha(c.reduced)}}};
    AddStructure(c.structure, &check);
    ExpectNear(c.result, check.Middle(), "details " + std::to_string(c.colour[0]));
  }
}

TEST(ToneShaders, Drama) {
  GlForTesting host;
  const Uniforms natural = {
      {"darken", {2}}, {"brighten", {2.6f}}, {"light", {1.05f}}, {"contrast", {0.62f}}, {"colour", {1.05f}}};
  const Uniforms bright = {
      {"darken", {1.4f}}, {"brighten", {2.6f}}, {"light", {1.7f}}, {"contrast", {0.45f}}, {"colour", {1.15f}}};
  const Uniforms dark = {
      {"darken", {2.3f}}, {"brighten", {2}}, {"light", {0.7f}}, {"contrast", {0.66f}}, {"colour", {0.92f}}};
  const struct {
    Rgb colour;
    int upper, lower, tone, skin;
    Uniforms mood;
    float saturation;
    Rgb result;
  } checks[] = {
      {{100, 150, 200}, 220, 60, 150, 0, natural, 1, {87, 134, 180}},
      {{100, 150, 200}, 220, 60, 150, 0, bright, 1, {111, 178, 246}},
      {{100, 150, 200}, 220, 60, 150, 0, dark, 1, {53, 77, 101}},
      {{250, 120, 40}, 200, 20, 137, 0, bright, 0.74f, {247, 131, 59}},
      {{150, 150, 150}, 220, 60, 146, 0, natural, 1, {131, 131, 131}},  // noise: without a surface it would be 133
      {{120, 80, 60}, 220, 60, 87, 0, dark, 0.74f, {22, 17, 14}},
      {{120, 80, 60}, 220, 60, 87, 255, dark, 0.74f, {71, 50, 40}},  // the same as skin
  };
  for (const auto& c : checks) {
    ShaderCheck check{"drama.fsh", 9, 9, c.colour, c.mood, {{"surroundings", Plain(c.upper, c.lower, c.tone, c.skin)}}};
    check.uniforms["strength"] = {1};
    check.uniforms["saturation"] = {c.saturation};
    ExpectNear(c.result, check.Middle(), "drama " + std::to_string(&c - checks));
  }
}

TEST(ToneShaders, BlackAndWhite) {
  GlForTesting host;
  ShaderCheck check{"bwconversiononscreen.fsh",
                    9,
                    9,
                    {200, 120, 60},
                    {},
                    {{"contrastAndStyleLookupTexture", IdentityCurve()}, {"grainLookupTexture", PlainAlpha(178)}}};
  ExpectNear({150, 150, 150}, check.Middle(), "no glass");
  check.uniforms["color"] = {3.4f, -0.2f, -0.2f};
  check.uniforms["filterStrength"] = {1};
  ExpectNear({163, 163, 163}, check.Middle(), "red glass");
  check.colour = {60, 120, 200};
  ExpectNear({70, 70, 70}, check.Middle(), "a sky behind red glass");
  check.colour = {128, 128, 128};
  check.uniforms = {{"grainStrength", {1}}};
  ExpectNear({151, 151, 151}, check.Middle(), "grain on screen");
  check.shader = "bwconversionoffscreen.fsh";
  ExpectNear({152, 152, 152}, check.Middle(), "grain off screen");

  // Which of a row's greys a pixel takes: only that one is lit.
  check.shader = "bwconversiononscreen.fsh";
  check.width = check.height = 21;
  check.colour = {0, 0, 0};
  for (const auto& [x, y, column] : {std::array{0, 0, 36}, {10, 20, 2}}) {
    TextureForCheck lit{256, 1, Pixels(256 * 4), GL_NEAREST};
    lit.rgba[column * 4 + 3] = 255;
    check.textures["grainLookupTexture"] = lit;
    EXPECT_GE(check.At(x, y)[0], 31) << x;  // half of it; a neighbour's alone would give 25
  }
}

TEST(ToneFilters, LeaveThePhotoAloneUntilASliderMoves) {
  GlForTesting host;
  FakeApplicationIF application;
  const int width = 64, height = 48;
  Pixels photo = base::opengles2::NoisePixels(width * height * 4);
  application.source = std::make_unique<base::image::ImageDataWrapper>(width, height);
  std::copy(photo.begin(), photo.end(), application.source->data());
  for (int type : {4, 13, 9}) {
    const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(type, &application);
    const auto neutral = FilterRegistry::GetInstance().GetDescriptor(type)->CreateDefaultParameter();
    if (type == 9) neutral->SetParameterFloat(12, 0);
    EXPECT_EQ(base::opengles2::LargestDifference(Draw(filter.get(), *neutral, photo, width, height), photo), 0) << type;
    const auto changed = neutral->Clone();
    for (int key : {10, 12, 16}) changed->SetParameterFloat(key, 100);
    EXPECT_GT(base::opengles2::LargestDifference(Draw(filter.get(), *changed, photo, width, height), photo), 20)
        << type;
  }
  // Without a source picture there is nothing to compute from, and nothing is drawn into the photo.
  application.source.reset();
  const auto drama = FilterRegistry::GetInstance().CreateOffscreenFilter(9, &application);
  const auto full = FilterRegistry::GetInstance().GetDescriptor(9)->CreateDefaultParameter();
  EXPECT_EQ(Draw(drama.get(), *full, photo, width, height), photo);
}

// Both above something white.
TEST(ToneFilters, DramaIsForCloudsAndNotForWalls) {
  GlForTesting host;
  const int width = 240, height = 160;
  const auto parameter = FilterRegistry::GetInstance().GetDescriptor(9)->CreateDefaultParameter();
  for (const int cloud : {0, 15}) {
    FakeApplicationIF application;
    application.source = std::make_unique<base::image::ImageDataWrapper>(width, height);
    for (int i = 0; i < width * height; ++i) {
      const int level = i / width < 100 ? std::lround(150 + cloud * std::sin(i % width * 0.1)) : 240;
      std::fill_n(application.source->data() + 4 * i, 4, level);
    }
    const Pixels photo(application.source->data(), application.source->data() + width * height * 4);
    const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(9, &application);
    const Pixels drawn = Draw(filter.get(), *parameter, photo, width, height);
    const auto at = [&](int x, int y) { return int{drawn[(y * width + x) * 4]}; };
    if (cloud > 0) {
      EXPECT_GT(at(79, 50) - at(110, 50), 2 * 2 * cloud);  // twice as strong
    } else {
      for (int y = 0; y < 98; ++y) ASSERT_NEAR(at(120, y), 150, 25) << y;
    }
  }
}

TEST(ToneFilters, ComputeOnceAndAskForAnotherFrame) {
  GlForTesting host;
  FakeApplicationIF application;
  application.source = std::make_unique<base::image::ImageDataWrapper>(40, 30);
  const auto filter = FilterRegistry::GetInstance().CreateFilter(9, &application, false);
  const auto parameter = FilterRegistry::GetInstance().GetDescriptor(9)->CreateDefaultParameter();
  EXPECT_FALSE(filter->PrepareOnscreen(*parameter, ContextOf(40, 30)));
  base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_EQ(application.rerenders(), 1);
  for (int frame = 0; frame < 3; ++frame) EXPECT_TRUE(filter->PrepareOnscreen(*parameter, ContextOf(40, 30)));
  // A twin of the same host shares the result; a filter of another host has a picture of its own.
  EXPECT_TRUE(FilterRegistry::GetInstance()
                  .CreateOffscreenFilter(9, &application)
                  ->PrepareOnscreen(*parameter, ContextOf(40, 30)));
  FakeApplicationIF other;
  EXPECT_FALSE(
      FilterRegistry::GetInstance().CreateOffscreenFilter(9, &other)->PrepareOnscreen(*parameter, ContextOf(40, 30)));
  base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_EQ(application.rerenders(), 1);
  filter->InvalidateCache();
  filter->PrepareOnscreen(*parameter, ContextOf(40, 30));
  base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_EQ(application.rerenders(), 2);
}

TEST(Grain, KeepsEachLevelsMean) {
  EXPECT_EQ(GrainStrength(500), 0);
  EXPECT_EQ(GrainStrength(1), 1);
  EXPECT_EQ(GrainTrialCount(500, 1), 117);
  EXPECT_EQ(GrainTrialCount(500, 1, 3000), 29);
  for (float scale : {1.0f, 0.1f, 0.0f, 20.0f}) {
    const std::vector<uint8_t> table = BuildGrainTable(1, scale);
    ASSERT_EQ(table.size(), 65536u);
    for (int level : {0, 1, 60, 128, 255}) {
      int sum = 0;
      for (int i = 0; i < 256; ++i) sum += table[level * 256 + i];
      EXPECT_NEAR(sum / 256.0, level, scale == 1 ? 12 : 1) << scale;  // the coarsest grain is black or white
    }
  }
  EXPECT_EQ(BuildGrainTable(1, 1)[0], 0);
  EXPECT_EQ(BuildGrainTable(1, 1)[65535], 255);
}

TEST(Grain, DrawsFromTheBinomialDistribution) {
  GrainGenerator generator;
  EXPECT_NEAR(GrainGenerator::LogFactorial(2048) - GrainGenerator::LogFactorial(2047), std::log(2048), 1e-9);
  const struct {
    int n;
    double p;
  } cases[] = {{1, 0.3}, {100, 0.05}, {100, 0.4}, {117, 0.9}, {5000, 0.5}, {2'000'000'000, 0.2}};
  for (const auto& [n, p] : cases) {
    constexpr int kSamples = 20000;
    double sum = 0, squares = 0;
    for (int i = 0; i < kSamples; ++i) {
      const double distance = generator.SampleBinomial(n, p) - n * double(float(p));
      sum += distance, squares += distance * distance;
    }
    const double variance = n * p * (1 - p);
    EXPECT_NEAR(sum / kSamples, 0, 4 * std::sqrt(variance / kSamples)) << n;
    EXPECT_NEAR(squares / kSamples / variance, 1, 0.05) << n;
  }
  EXPECT_EQ(generator.SampleBinomial(7, 0), 0);
  EXPECT_EQ(generator.SampleBinomial(7, 1), 7);
  EXPECT_EQ(generator.SampleBinomial(-7, 0.5f), 0);
}

TEST(Curves, HaveValuesBetweenTheirBytes) {
  constexpr uint8_t kTable[] = {10, 0, 0, 0, 20, 0, 0, 0, 60, 0, 0, 0};
  const std::pair<float, float> cases[] = {{-3, 10}, {0, 10}, {0.5f, 15}, {1, 20}, {1.25f, 30}, {2, 60}, {9, 60}};
  for (const auto& [x, value] : cases) EXPECT_EQ(SampleByteTableLinear(kTable, x, 3), value) << x;
}

TEST(LocalStructureCurves, PullsTonesToThoseThatAreFrequent) {
  base::image::ImageDataWrapper image(100, 40);
  std::fill(image.data(), image.data() + 100 * 40 * 4, 128);
  base::thread::WorkerThreadPool pool(nullptr);
  LocalStructureCurves structure;
  structure.ComputeCurves(image, &pool);
  EXPECT_EQ(structure.columns, 25);
  EXPECT_EQ(structure.rows, 10);
  EXPECT_EQ(structure.extent_y, 10);
  // Bin 32 holds all pixels: its own tone stays, those up to 15 bins away are drawn to it, others know nothing of it.
  EXPECT_NEAR(structure.curves[32], 4 * 32.5, 2);
  EXPECT_GT(structure.curves[28], 4 * 28.5);
  EXPECT_LT(structure.curves[36], 4 * 36.5);
  EXPECT_LT(structure.curves[5], 4 * 15);
}

TEST(LocalStructureCurves, TakesTheWholePhotoWhereThePreviewIsTooSmall) {
  FakeApplicationIF application;
  application.source = std::make_unique<base::image::ImageDataWrapper>(1000, 30);
  std::fill(application.source->data(), application.source->data() + 1000 * 30 * 4, 128);
  const auto extent = [&](int preview_width) {
    const auto preview = application.GetPreviewSrcImage(preview_width, 6, base::image::ImageDataType_RGBA8);
    LocalStructureCurves structure;
    structure.ComputeCurves(FakeJobProvider(&application), *preview, 1000, 30);
    return structure.extent_x;
  };
  EXPECT_FLOAT_EQ(extent(199), 1000 / 40.0f);
  EXPECT_FLOAT_EQ(extent(210), 210 / 9.0f);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
