#include "filtering/filter/empty_filter.h"

#include <gtest/gtest.h>

#include "base/opengles2/gl_testing.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/filter_testing.h"
#include "filtering/filter/shader_checks.h"
#include "filtering/filter/shader_string.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::GlForTesting;
using base::opengles2::NoisePixels;
using base::opengles2::OffscreenRendererRenderBuffer;
using base::opengles2::Pixels;
using base::opengles2::ReadBack;
using base::opengles2::TextureOf;

Pixels UpsideDown(const Pixels& rgba, int width) {
  Pixels turned;
  for (size_t end = rgba.size(); end > 0; end -= width * 4) {
    turned.insert(turned.end(), rgba.begin() + end - width * 4, rgba.begin() + end);
  }
  return turned;
}

TEST(EmptyFilter, GivesBackEveryByte) {
  GlForTesting host;
  const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(1, nullptr);
  const FilterParameter parameter(1);
  for (int width : {1, 5, 2056}) {
    const Pixels pixels = NoisePixels(width * 3 * 4);
    EXPECT_EQ(Draw(filter.get(), parameter, pixels, width, 3), pixels) << width;
  }
}

TEST(EmptyFilter, DrawsTilesUprightWhateverTheHostLeftBound) {
  GlForTesting host;
  const auto filter = FilterRegistry::GetInstance().CreateFilter(1, nullptr, false);
  const FilterParameter parameter(1);
  GLuint buffer;
  glGenBuffers(1, &buffer);
  glBindBuffer(GL_ARRAY_BUFFER, buffer);

  const Pixels pixels = NoisePixels(4 * 4 * 4);
  OffscreenRendererRenderBuffer screen;
  screen.SetSize(4, 4);
  RenderContext context;
  context.scaledWidth = context.scaledHeight = 4;
  ASSERT_TRUE(filter->PrepareOnscreen(parameter, context));
  for (int y : {0, 2}) {
    TileInfo tile;
    tile.y = y, tile.width = 4, tile.height = 2;
    tile.sourceTexture = TextureOf(Pixels(pixels.begin() + y * 16, pixels.begin() + (y + 2) * 16), 4, 2);
    screen.Bind();
    filter->RenderTile(parameter, context, tile, 4, 4, 0, y, 4, 2);
  }
  EXPECT_EQ(ReadBack(screen), UpsideDown(pixels, 4));
}

TEST(EmptyFilter, DrawsWholeTexturesTurned) {
  GlForTesting host;
  const FilterParameter parameter(1);
  const Pixels pixels = NoisePixels(6 * 4 * 4);
  for (const float pixel_scale : {1.0f, 0.01f}) {
    EmptyFilter filter({true}, pixel_scale);
    filter.SetupShaderProgram();
    OffscreenRendererRenderBuffer target;
    filter.RenderTexture(parameter, TextureOf(pixels, 6, 4), 6, 4, &target);
    EXPECT_EQ(ReadBack(target), pixels);
    filter.RenderTexture(parameter, TextureOf(pixels, 6, 4), 6, 4, &target, base::QuarterTurnMatrix(2));
    const Pixels turned = ReadBack(target);
    EXPECT_TRUE(std::equal(turned.begin(), turned.begin() + 4, pixels.end() - 4));
  }
}

TEST(EmptyFilter, ReadsExternalTextures) {
  GlForTesting host;
  testing::internal::CaptureStderr();
  EXPECT_NE(FilterRegistry::GetInstance().CreateFilter(1, nullptr, true), nullptr);
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

TEST(ShaderString, ResolvesIncludesOnceAndNotInComments) {
  const std::map<std::string, std::string> files = {
      {"self", "a\n#include <self>\nb"},
      {"twice", "#include <x>#include <x>"},
      {"x", "X"},
      {"comments", "/* #include <x>\n# */ // #include <x>\n#include <x>"},
      {"open", "#include <x"},
      {"unknown", "1#include <none>2"},
  };
  auto preprocess = [&files](const std::string& name) {
    return ShaderString::Preprocess(
        name, [&files](const std::string& part) { return files.count(part) ? files.at(part) : std::string(); });
  };
  EXPECT_EQ(preprocess("self"), "a\n\nb");
  EXPECT_EQ(preprocess("twice"), "X");
  EXPECT_EQ(preprocess("comments"), "/* $include <x>\n$ */ // $include <x>\nX");
  EXPECT_EQ(preprocess("open"), "#include <x");
  EXPECT_EQ(preprocess("unknown"), "12");
  EXPECT_EQ(ShaderString::Get("no such shader"), "");
}

TEST(ShaderString, HasShadersThatNoFilterAsksFor) {
  GlForTesting host;
  for (const char* name :
       {"brush.fsh", "chroma_trix.fsh", "colorsqueeze.fsh", "dehazing.fsh", "film.fsh", "film_internal.fsh", "hdr.fsh",
        "lut.fsh", "raw_adjustments.fsh", "selection_control_point.fsh", "tuneimage.fsh"}) {
    base::opengles2::ShaderProgram program;
    EXPECT_TRUE(program.Build(ShaderString::Get("texturedrawimagecoord.vsh"), ShaderString::Get(name))) << name;
  }
  ShaderCheck check{"raw_adjustments.fsh", 9, 9, {50, 60, 70}, {{"strength", {1}}}, {}};
  ExpectNear({100, 120, 140}, check.Middle(), "one stop more");
}

TEST(FilterRegistry, KeepsTheFirstRegistration) {
  FilterRegistry registry;
  auto info = [](float max) {
    FilterInfo info = EmptyFilterInfo();
    info.descriptor = FilterParameterDescriptor(3, {{0, 0, 0, max}});
    info.subDescriptors = {FilterParameterDescriptor(300, {})};
    return info;
  };
  EXPECT_TRUE(registry.RegisterFilterInfo(info(1)));
  EXPECT_FALSE(registry.RegisterFilterInfo(info(2)));
  EXPECT_EQ(registry.GetDescriptor(3)->GetMaxValue(0), 1);
  EXPECT_NE(registry.GetDescriptor(300), nullptr);
  EXPECT_EQ(registry.GetFilterInfo(300), nullptr);
  EXPECT_EQ(registry.CreateOffscreenFilter(999, nullptr), nullptr);
  FilterParameter parameter(3);
  EXPECT_TRUE(registry.ActivatePreset(3, &parameter, 3, 1));
  EXPECT_FALSE(registry.ActivatePreset(999, &parameter, 3, 1));
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
