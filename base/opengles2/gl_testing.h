#pragma once

// For tests and benchmarks that draw: a GL context without a screen, and pictures in and out of textures.

#include <stdlib.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

#include "base/opengles2/context.h"
#include "base/opengles2/offscreen_renderer.h"
#include "base/opengles2/texture.h"

// Programs that draw don't look for leaks when they end: the threads of Mesa's renderer may end at the same moment, and
// the leak checker then crashes. The address sanitizer asks for this function.
extern "C" __attribute__((used, visibility("default"))) inline const char* __asan_default_options() {
  return "detect_leaks=0";
}

namespace brisel_mobile_tamm::base::opengles2 {

using Pixels = std::vector<uint8_t>;

// Current while it lives, as the host's context would be.
class GlForTesting {
 public:
  GlForTesting() {
    setenv("EGL_PLATFORM", "surfaceless", 1);
    context_ = Context::Create();
    // What a host usually has, not what we would like.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  }

  Context& context() { return *context_; }

 private:
  std::unique_ptr<Context> context_;
};

// Noise by formula: every byte differs from its neighbours, alpha included.
inline Pixels NoisePixels(int count) {
  Pixels pixels(count);
  uint32_t state = 1;
  for (uint8_t& byte : pixels) byte = (state = state * 1664525 + 1013904223) >> 24;
  return pixels;
}

inline GLuint TextureOf(const Pixels& rgba, int width, int height) {
  return CreateTextureFromPixels(width, height, GL_NEAREST, GL_RGBA, GL_CLAMP_TO_EDGE, rgba.data());
}

inline Pixels ReadBack(const OffscreenRenderer& renderer) {
  Pixels pixels(static_cast<size_t>(renderer.width()) * renderer.height() * 4);
  renderer.ReadPixels(pixels.data());
  return pixels;
}

inline int LargestDifference(const Pixels& a, const Pixels& b) {
  if (a.size() != b.size()) return 256;
  int largest = 0;
  for (size_t i = 0; i < a.size(); ++i) largest = std::max(largest, std::abs(a[i] - b[i]));
  return largest;
}

}  // namespace brisel_mobile_tamm::base::opengles2
