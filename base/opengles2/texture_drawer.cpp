#include "base/opengles2/texture_drawer.h"

#include <EGL/egl.h>

#include <string_view>

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

// Null in a context that has no vertex arrays. The address alone tells nothing: drivers answer one there, too.
PFNGLBINDVERTEXARRAYOESPROC FindBindVertexArray() {
  const auto text = [](GLenum name) {
    const auto* value = reinterpret_cast<const char*>(glGetString(name));
    return std::string_view(value ? value : "");
  };
  const char* name = nullptr;
  if (text(GL_VERSION) >= "OpenGL ES 3") {
    name = "glBindVertexArray";
  } else if (text(GL_EXTENSIONS).find("GL_OES_vertex_array_object") != std::string_view::npos) {
    name = "glBindVertexArrayOES";
  }
  return name ? reinterpret_cast<PFNGLBINDVERTEXARRAYOESPROC>(eglGetProcAddress(name)) : nullptr;
}

}  // namespace

void TextureDrawer::LookUp(const ShaderProgram& program) {
  source_texture_ = program.Uniform("sourceTexture");
  source_texture_rect_ = program.Uniform("sourceTextureRect");
  destination_rect_ = program.Uniform("destinationRect");
  target_size_ = program.Uniform("targetSize");
  transform_matrix_ = program.Uniform("transformMatrix");
  vertex_position_ = glGetAttribLocation(program.name(), "vertexPosition");
  bind_vertex_array_ = FindBindVertexArray();
}

// GL ignores a uniform at -1, so what a program lacks needs no test.
void TextureDrawer::Draw(const Rect& source, const Rect& destination, int target_width, int target_height,
                         GLuint texture, const Matrix3x3* matrix) const {
  static constexpr Matrix3x3 kIdentity = {1, 0, 0, 0, 1, 0, 0, 0, 1};
  const auto set_rect = [this](GLint location, const Rect& rect) {
    glUniform4f(location, rect.x * scale_, rect.y * scale_, rect.width * scale_, rect.height * scale_);
  };
  glUniform2f(target_size_, target_width * scale_, target_height * scale_);
  set_rect(source_texture_rect_, source);
  set_rect(destination_rect_, destination);
  glUniformMatrix3fv(transform_matrix_, 1, GL_FALSE, (matrix ? *matrix : kIdentity).data());

  const GLenum target = external_texture_ ? GL_TEXTURE_EXTERNAL_OES : GL_TEXTURE_2D;
  if (source_texture_ >= 0) {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(target, texture);
    glUniform1i(source_texture_, 0);
  }
  glViewport(0, 0, target_width, target_height);

  if (vertex_position_ >= 0) {
    const float w = source.width * scale_, h = source.height * scale_;
    const float corners[] = {0, 0, 0, h, w, 0, w, h};
    // GL refuses corners in memory while an array of the host's is bound, and a buffer that it left bound would turn
    // their address into an offset.
    GLint host_array = 0, host_buffer = 0;
    if (bind_vertex_array_) glGetIntegerv(GL_VERTEX_ARRAY_BINDING_OES, &host_array);
    if (host_array) bind_vertex_array_(0);
    glGetIntegerv(GL_ARRAY_BUFFER_BINDING, &host_buffer);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glVertexAttribPointer(vertex_position_, 2, GL_FLOAT, GL_FALSE, 0, corners);
    glEnableVertexAttribArray(vertex_position_);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    glDisableVertexAttribArray(vertex_position_);
    glBindBuffer(GL_ARRAY_BUFFER, host_buffer);
    if (host_array) bind_vertex_array_(host_array);
  }
  if (source_texture_ >= 0) glBindTexture(target, 0);
}

}  // namespace brisel_mobile_tamm::base::opengles2
