#include "base/opengles2/shader_program.h"

#include <gtest/gtest.h>

#include "base/opengles2/gl_testing.h"

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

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

}  // namespace
}  // namespace brisel_mobile_tamm::base::opengles2
