#pragma once

#include <string>

#include "base/opengles2/gl.h"

namespace brisel_mobile_tamm::base::opengles2 {

// A GL program with its two shaders. What the driver says against them goes to the log.
class ShaderProgram {
 public:
  ShaderProgram();
  ~ShaderProgram();
  ShaderProgram(const ShaderProgram&) = delete;
  ShaderProgram& operator=(const ShaderProgram&) = delete;

  bool Build(const std::string& vertex_source, const std::string& fragment_source);

  void Use() const { glUseProgram(program_); }
  GLuint name() const { return program_; }

  // -1 when the program has no such uniform.
  GLint Uniform(const char* name) const { return glGetUniformLocation(program_, name); }

 private:
  bool AttachShader(GLenum type, const std::string& source, GLuint* shader);
  bool Link();

  GLuint program_;
  GLuint vertex_shader_ = 0;
  GLuint fragment_shader_ = 0;
};

}  // namespace brisel_mobile_tamm::base::opengles2
