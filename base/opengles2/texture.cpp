#include "base/opengles2/texture.h"

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

// The host's context may still have the usual alignment of 4, which skews one-channel textures.
class ScopedPackedRows {
 public:
  ScopedPackedRows() {
    glGetIntegerv(GL_UNPACK_ALIGNMENT, &alignment_);
    if (alignment_ != 1) glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  }
  ~ScopedPackedRows() {
    if (alignment_ != 1) glPixelStorei(GL_UNPACK_ALIGNMENT, alignment_);
  }

 private:
  GLint alignment_ = 4;
};

}  // namespace

GLuint CreateTexture(GLenum internal_format, int width, int height, GLenum filter, GLenum format, GLenum type,
                     GLenum wrap, const void* pixels) {
  GLuint texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
  ScopedPackedRows packed;
  glTexImage2D(GL_TEXTURE_2D, 0, internal_format, width, height, 0, format, type, pixels);
  return texture;
}

GLuint CreateTextureFromPixels(int width, int height, GLenum filter, GLenum format, GLenum wrap, const void* pixels) {
  return CreateTexture(format, width, height, filter, format, GL_UNSIGNED_BYTE, wrap, pixels);
}

void UploadTexture(const void* pixels, GLuint texture, GLenum format, int width, int height) {
  glBindTexture(GL_TEXTURE_2D, texture);
  ScopedPackedRows packed;
  glTexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, format, GL_UNSIGNED_BYTE, pixels);
}

void DeleteTextures(const GLuint* textures, int count) { glDeleteTextures(count, textures); }

void DeleteTexture(GLuint texture) { DeleteTextures(&texture, 1); }

void Texture::Upload(int width, int height, const void* pixels) {
  if (name_) {
    UploadTexture(pixels, name_, format_, width, height);
  } else {
    name_ = CreateTextureFromPixels(width, height, filter_, format_, wrap_, pixels);
  }
}

void Texture::Reset() {
  if (name_) DeleteTexture(name_);
  name_ = 0;
}

}  // namespace brisel_mobile_tamm::base::opengles2
