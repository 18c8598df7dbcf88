#pragma once

#include <jni.h>

#include <cstdint>
#include <map>

#include "base/application_if.h"
#include "base/opengles2/gl.h"

namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {

// Tells the host's pictures apart, by a number that stands for the pixels. The host never says that it has opened
// another picture, but then it comes with another preview texture or another bitmap: only then the pixels are looked
// at.
class PictureIdentity {
 public:
  uint64_t OfPreview(filter::ApplicationIF* host, GLuint texture);
  uint64_t OfBitmap(filter::ApplicationIF* host, JNIEnv* env, jobject bitmap);

  // The texture is a new one: GL gives the names of deleted textures out again.
  void Forget(GLuint texture) { previews_.erase(texture); }
  // Textures and bitmaps may show another picture than before.
  void ForgetAll();

 private:
  std::map<GLuint, uint64_t> previews_;
  jweak bitmap_ = nullptr;  // the last one
  uint64_t of_bitmap_ = 0;
};

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
