#pragma once

#include "base/image/imagedata_wrapper.h"
#include "base/opengles2/gl.h"

namespace brisel_mobile_tamm::base::opengles2 {

// Rows of pixels are tightly packed whatever their width; the host's pixel store settings stay as they were. Each
// leaves its texture bound.
GLuint CreateTexture(GLenum internal_format, int width, int height, GLenum filter, GLenum format, GLenum type,
                     GLenum wrap, const void* pixels);
GLuint CreateTextureFromPixels(int width, int height, GLenum filter, GLenum format, GLenum wrap, const void* pixels);
void UploadTexture(const void* pixels, GLuint texture, GLenum format, int width, int height);

void DeleteTextures(const GLuint* textures, int count);
void DeleteTexture(GLuint texture);

// A texture that is made on its first upload and goes with its owner. Needs a context of its share group throughout.
class Texture {
 public:
  explicit Texture(GLenum format = GL_RGBA, GLenum wrap = GL_CLAMP_TO_EDGE, GLenum filter = GL_LINEAR)
      : format_(format), wrap_(wrap), filter_(filter) {}
  ~Texture() { Reset(); }
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  void Upload(int width, int height, const void* pixels);
  void Upload(const image::ImageDataWrapper& packed) { Upload(packed.width(), packed.height(), packed.data()); }
  void Reset();

  GLuint name() const { return name_; }  // 0 before the first upload
  explicit operator bool() const { return name_ != 0; }

 private:
  const GLenum format_, wrap_, filter_;
  GLuint name_ = 0;
};

}  // namespace brisel_mobile_tamm::base::opengles2
