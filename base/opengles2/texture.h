#pragma once

#include "base/opengles2/gl.h"

namespace brisel_mobile_tamm::base::opengles2 {

// Rows of pixels are tightly packed whatever their width; the host's pixel store settings stay as they were. Each
// leaves its texture bound.
GLuint CreateTexture(GLenum internal_format, int width, int height, GLenum filter, GLenum format, GLenum type,
                     GLenum wrap, const void* pixels);
GLuint CreateTextureFromPixels(int width, int height, GLenum filter, GLenum format, GLenum wrap, const void* pixels);
void UploadTexture(const void* pixels, GLuint texture, GLenum format, int width, int height);

void DeleteTexture(GLuint texture);

}  // namespace brisel_mobile_tamm::base::opengles2
