#pragma once

#include "base/math/matrix3x3.h"
#include "base/opengles2/shader_program.h"

namespace brisel_mobile_tamm::base::opengles2 {

struct Rect {
  float x, y, width, height;
};

// The one drawing primitive of the editor: a piece of a texture into a rectangle of the bound framebuffer.
class TextureDrawer {
 public:
  // An external texture comes from a camera or a video. Shaders get all lengths in pixels times the scale.
  explicit TextureDrawer(bool external_texture, float scale = 1) : external_texture_(external_texture), scale_(scale) {}

  void LookUp(const ShaderProgram& program);

  // With the program that is in use. The source rectangle says which part of the whole image the texture shows.
  void Draw(const Rect& source, const Rect& destination, int target_width, int target_height, GLuint texture,
            const Matrix3x3* matrix) const;

 private:
  const bool external_texture_;
  const float scale_;
  GLint source_texture_ = -1;
  GLint source_texture_rect_ = -1;
  GLint destination_rect_ = -1;
  GLint target_size_ = -1;
  GLint transform_matrix_ = -1;
  GLint vertex_position_ = -1;
  PFNGLBINDVERTEXARRAYOESPROC bind_vertex_array_ = nullptr;
};

}  // namespace brisel_mobile_tamm::base::opengles2
