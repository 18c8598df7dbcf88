#include "filtering/filter/empty_filter.h"

#include <GLES3/gl3.h>
#include <gtest/gtest.h>

#include "filtering/filter/filter_testing.h"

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
  const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(FilterType::kUnchanged, nullptr);
  const FilterParameter parameter(FilterType::kUnchanged);
  for (int width : {1, 5, 2056}) {
    const Pixels pixels = NoisePixels(width * 3 * 4);
    EXPECT_EQ(Draw(filter.get(), parameter, pixels, width, 3), pixels) << width;
  }
}

TEST(EmptyFilter, DrawsTilesUprightWhateverTheHostLeftBound) {
  GlForTesting host;
  const auto filter = FilterRegistry::GetInstance().CreateFilter(FilterType::kUnchanged, nullptr, false);
  const FilterParameter parameter(FilterType::kUnchanged);
  GLuint buffer;
  glGenBuffers(1, &buffer);
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  GLuint array;
  glGenVertexArrays(1, &array);
  glBindVertexArray(array);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, 0, nullptr);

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
  GLint bound = 0, size = 0;
  glGetIntegerv(GL_VERTEX_ARRAY_BINDING, &bound);
  glGetVertexAttribiv(0, GL_VERTEX_ATTRIB_ARRAY_SIZE, &size);
  EXPECT_EQ(bound, static_cast<GLint>(array));
  EXPECT_EQ(size, 3) << "the host's array is left as it was";
  EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
}

TEST(EmptyFilter, DrawsWholeTexturesTurned) {
  GlForTesting host;
  const FilterParameter parameter(FilterType::kUnchanged);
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
  EXPECT_NE(FilterRegistry::GetInstance().CreateFilter(FilterType::kUnchanged, nullptr, true), nullptr);
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
