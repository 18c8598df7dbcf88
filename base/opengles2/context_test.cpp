#include "base/opengles2/context.h"

#include <gtest/gtest.h>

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

}  // namespace
}  // namespace brisel_mobile_tamm::base::opengles2
