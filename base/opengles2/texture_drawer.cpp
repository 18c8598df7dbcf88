#include "base/opengles2/texture_drawer.h"

namespace brisel_mobile_tamm::base::opengles2 {

void TextureDrawer::LookUp(const ShaderProgram& program) {
  source_texture_ = program.Uniform("sourceTexture");
  source_texture_rect_ = program.Uniform("sourceTextureRect");
  destination_rect_ = program.Uniform("destinationRect");
  target_size_ = program.Uniform("targetSize");
  transform_matrix_ = program.Uniform("transformMatrix");
  vertex_position_ = glGetAttribLocation(program.name(), "vertexPosition");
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
    // A buffer that the host left bound would turn the address of the corners into an offset.
    GLint host_buffer = 0;
    glGetIntegerv(GL_ARRAY_BUFFER_BINDING, &host_buffer);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glVertexAttribPointer(vertex_position_, 2, GL_FLOAT, GL_FALSE, 0, corners);
    glEnableVertexAttribArray(vertex_position_);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    glDisableVertexAttribArray(vertex_position_);
    glBindBuffer(GL_ARRAY_BUFFER, host_buffer);
  }
  if (source_texture_ >= 0) glBindTexture(target, 0);
}

}  // namespace brisel_mobile_tamm::base::opengles2
