#include "base/opengles2/shader_program.h"

#include "base/port/logging.h"
#include "base/strings/string_printf.h"

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

// What the driver says of a shader or a program, which each has its own two functions for.
std::string InfoLog(GLuint name, decltype(&glGetShaderiv) get, decltype(&glGetShaderInfoLog) read) {
  GLint length = 0;
  get(name, GL_INFO_LOG_LENGTH, &length);
  if (length < 1) return {};
  std::string text(length, '\0');
  read(name, length, &length, &text[0]);
  text.resize(length);
  return text;
}

// 0 when the driver refuses the source.
GLuint CompileShader(GLenum type, const std::string& source) {
  const GLuint shader = glCreateShader(type);
  if (!shader) {
    LOG(ERROR) << StringPrintf("Create shader failed (error #%d)", glGetError());
    return 0;
  }
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint compiled = GL_FALSE;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (compiled) return shader;

  const std::string message = InfoLog(shader, glGetShaderiv, glGetShaderInfoLog);
  LOG(ERROR) << "Shader compile error: " << (message.empty() ? "<no message available>" : message);
  glDeleteShader(shader);
  return 0;
}

}  // namespace

ShaderProgram::ShaderProgram() : program_(glCreateProgram()) {}

ShaderProgram::~ShaderProgram() {
  glDeleteShader(vertex_shader_);
  glDeleteShader(fragment_shader_);
  glDeleteProgram(program_);
}

bool ShaderProgram::Build(const std::string& vertex_source, const std::string& fragment_source) {
  return AttachShader(GL_VERTEX_SHADER, vertex_source, &vertex_shader_) &&
         AttachShader(GL_FRAGMENT_SHADER, fragment_source, &fragment_shader_) && Link();
}

bool ShaderProgram::AttachShader(GLenum type, const std::string& source, GLuint* shader) {
  if (!program_) return false;
  if (*shader) {
    glDetachShader(program_, *shader);
    glDeleteShader(*shader);
  }
  *shader = CompileShader(type, source);
  if (!*shader) return false;
  glAttachShader(program_, *shader);
  return true;
}

bool ShaderProgram::Link() {
  glLinkProgram(program_);
  GLint linked = GL_FALSE;
  glGetProgramiv(program_, GL_LINK_STATUS, &linked);
  if (linked) return true;

  const std::string message = InfoLog(program_, glGetProgramiv, glGetProgramInfoLog);
  if (!message.empty()) LOG(ERROR) << "Program link log " << message;
  return false;
}

}  // namespace brisel_mobile_tamm::base::opengles2
