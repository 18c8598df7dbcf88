#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/opengles2/gl_testing.h"
#include "filtering/filter/shader_string.h"

// For tests that give a filter's shader textures and uniforms of their own.
namespace brisel_mobile_tamm::filtering::filter {

using Rgb = std::array<int, 3>;

struct TextureForCheck {
  int width, height;
  base::opengles2::Pixels rgba;
  GLenum filter = GL_LINEAR;
};

// One value everywhere.
inline TextureForCheck Plain(int red, int green, int blue, int alpha = 255) {
  return {1, 1, {uint8_t(red), uint8_t(green), uint8_t(blue), uint8_t(alpha)}};
}
// A texture of the kind that holds one channel, which shaders read as alpha.
inline TextureForCheck PlainAlpha(int value) { return Plain(0, 0, 0, value); }

// A curve on 256 levels, as UploadCurve makes a texture of it.
inline TextureForCheck Curve(const std::function<Rgb(int level)>& curve) {
  TextureForCheck texture{512, 1, {}};
  for (int i = 0; i < 512; ++i) {
    const Rgb low = curve(i / 2), high = curve(std::min(i / 2 + i % 2, 255));
    for (int c = 0; c < 3; ++c) texture.rgba.push_back((low[c] + high[c] + 1) / 2);
    texture.rgba.push_back(255);
  }
  return texture;
}
inline TextureForCheck IdentityCurve() {
  return Curve([](int level) { return Rgb{level, level, level}; });
}

using Uniforms = std::map<std::string, std::vector<float>>;

struct ShaderCheck {
  std::string shader;
  int width = 101, height = 101;
  Rgb colour{};
  Uniforms uniforms;
  std::map<std::string, TextureForCheck> textures;

  // The picture that the shader makes of the one colour. Needs a current context.
  base::opengles2::Pixels Draw() const {
    using namespace base::opengles2;
    ShaderProgram program;
    EXPECT_TRUE(program.Build(ShaderString::Get("texturedrawimagecoord.vsh"), ShaderString::Get(shader)));
    program.Use();
    glUniform2f(program.Uniform("sourceSize"), width, height);
    for (const auto& [name, v] : uniforms) {
      const GLint location = program.Uniform(name.c_str());
      EXPECT_GE(location, 0) << name;
      if (v.size() == 1) glUniform1f(location, v[0]);
      if (v.size() == 2) glUniform2f(location, v[0], v[1]);
      if (v.size() == 3) glUniform3f(location, v[0], v[1], v[2]);
      if (v.size() == 4) glUniform4f(location, v[0], v[1], v[2], v[3]);
      if (v.size() == 9) glUniformMatrix3fv(location, 1, GL_FALSE, v.data());
    }
    int unit = 0;
    for (const auto& [name, texture] : textures) {
      EXPECT_GE(program.Uniform(name.c_str()), 0) << name;
      glActiveTexture(GL_TEXTURE1 + unit);
      CreateTextureFromPixels(texture.width, texture.height, texture.filter, GL_RGBA, GL_CLAMP_TO_EDGE,
                              texture.rgba.data());
      glUniform1i(program.Uniform(name.c_str()), ++unit);
    }
    Pixels source;
    for (int i = 0; i < width * height; ++i) {
      for (int c = 0; c < 3; ++c) source.push_back(colour[c]);
      source.push_back(255);
    }
    glActiveTexture(GL_TEXTURE0);
    const GLuint picture = TextureOf(source, width, height);
    TextureDrawer drawer(false);
    drawer.LookUp(program);
    OffscreenRendererRenderBuffer target;
    target.SetSize(width, height);
    const Rect whole = {0, 0, float(width), float(height)};
    target.DrawTexture(drawer, picture, whole, whole);
    return ReadBack(target);
  }

  Rgb At(int x, int y) const {
    const base::opengles2::Pixels pixels = Draw();
    const uint8_t* pixel = &pixels[(y * width + x) * 4];
    return {pixel[0], pixel[1], pixel[2]};
  }

  Rgb Middle() const { return At(width / 2, height / 2); }
};

// For shaders that read structure.fsh: one tile whose curve leaves each tone where it is.
inline TextureForCheck StraightStructure() {
  TextureForCheck texture{64, 1, {}, GL_NEAREST};
  for (int bin = 0; bin < 64; ++bin) {
    for (int c = 0; c < 4; ++c) texture.rgba.push_back(4 * bin + 2);
  }
  return texture;
}

inline void AddStructure(const TextureForCheck& texture, ShaderCheck* check) {
  check->textures["structureHistogramTexture"] = texture;
  check->uniforms["structureCountTiles"] = {1, 1};
  check->uniforms["structureExtent"] = {1, 1};
}

inline void ExpectNear(const Rgb& expected, const Rgb& actual, const std::string& what, int tolerance = 1) {
  for (int c = 0; c < 3; ++c) EXPECT_NEAR(expected[c], actual[c], tolerance) << what << ", channel " << c;
}

}  // namespace brisel_mobile_tamm::filtering::filter
