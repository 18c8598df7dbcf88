#include "base/opengles2/share_group.h"

#include <gtest/gtest.h>

#include "base/opengles2/gl_testing.h"

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

TEST(ShareGroup, KnowsItsContexts) {
  GlForTesting host;
  const ShareGroup group;
  EXPECT_TRUE(group.HasCurrent());
  {
    const ScopedContextRestorer restorer;
    const auto sharing = Context::Create();
    EXPECT_TRUE(group.HasCurrent());
    sharing->ReleaseCurrent();
    EXPECT_FALSE(group.HasCurrent());

    const auto other = Context::Create();
    const ShareGroup other_group;  // its mark has the same name
    EXPECT_TRUE(other_group.HasCurrent());
    EXPECT_FALSE(group.HasCurrent());
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
  }
  EXPECT_TRUE(group.HasCurrent());
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::opengles2
