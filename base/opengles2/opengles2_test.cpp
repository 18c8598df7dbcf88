#include <gtest/gtest.h>

#include "base/opengles2/device.h"
#include "base/opengles2/gl_testing.h"

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

TEST(Context, SharesTexturesAndStartsInAKnownState) {
  GlForTesting host;
  const GLuint texture = TextureOf(NoisePixels(16), 2, 2);
  {
    const ScopedContextRestorer restorer;
    const auto context = Context::Create();
    EXPECT_TRUE(context->IsValid() && context->IsCurrent() && !host.context().IsCurrent());
    EXPECT_TRUE(glIsTexture(texture));
    EXPECT_FALSE(glIsEnabled(GL_DITHER) || glIsEnabled(GL_BLEND) || glIsEnabled(GL_SCISSOR_TEST));
    GLint alignment = 0;
    glGetIntegerv(GL_UNPACK_ALIGNMENT, &alignment);
    EXPECT_EQ(alignment, 1);
  }
  EXPECT_TRUE(host.context().IsCurrent());

  // A view of the current context owns nothing, and where there was none there is none again.
  Context::GetCurrent().reset();
  EXPECT_TRUE(glIsTexture(texture));
  host.context().ReleaseCurrent();
  {
    const ScopedContextRestorer restorer;
    host.context().MakeCurrent();
  }
  EXPECT_FALSE(Context::GetCurrent()->IsValid());
  host.context().MakeCurrent();
}

TEST(ShaderProgram, SaysWhatTheDriverRefuses) {
  GlForTesting host;
  const std::string vertex = "attribute vec2 p; void main() { gl_Position = vec4(p, 0.0, 1.0); }";
  const std::string fragment = "void main() { gl_FragColor = vec4(1.0); }";
  ShaderProgram program;
  testing::internal::CaptureStderr();
  EXPECT_FALSE(program.Build(vertex, "nonsense"));
  EXPECT_NE(testing::internal::GetCapturedStderr().find("Shader compile error: "), std::string::npos);
  EXPECT_TRUE(program.Build(vertex, fragment));
  testing::internal::CaptureStderr();
  EXPECT_FALSE(program.Build(vertex, "varying lowp vec2 v; void main() { gl_FragColor = v.xyxy; }"));
  EXPECT_NE(testing::internal::GetCapturedStderr().find("Program link log "), std::string::npos);
}

TEST(Device, KnowsTheVendorByTheRenderer) {
  EXPECT_EQ(GpuVendorOf("Adreno (TM) 330"), GpuVendor::kAdreno);
  EXPECT_EQ(GpuVendorOf("ARM MALI-T880"), GpuVendor::kMali);
  EXPECT_EQ(GpuVendorOf("PowerVR Rogue"), GpuVendor::kPowerVr);
  EXPECT_EQ(GpuVendorOf("llvmpipe"), GpuVendor::kOther);
  EXPECT_EQ(GpuVendorOf(nullptr), GpuVendor::kOther);
}

TEST(OffscreenRenderer, ExchangesItsTexture) {
  GlForTesting host;
  const Pixels pixels = NoisePixels(5 * 3 * 4);
  OffscreenRendererTexture renderer;
  renderer.SetSize(5, 3);
  const GLuint own = renderer.SetTexture(TextureOf(pixels, 5, 3));
  EXPECT_EQ(ReadBack(renderer), pixels);
  DeleteTexture(renderer.SetTexture(own));
  renderer.SetSize(0, 0);
  EXPECT_EQ(renderer.texture(), 0u);
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::opengles2
