#pragma once

#include <jni.h>

#include <cstdint>
#include <map>

#include "base/opengles2/gl.h"

namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {

// A number for each picture, from 1 on. The host never says that it has opened another: pictures are told apart by the
// preview texture or the bitmap that come with them.
class PictureNumbers {
 public:
  int32_t OfPreview(GLuint texture);
  // A bitmap that is not the one of the last call counts as another picture.
  int32_t OfBitmap(JNIEnv* env, jobject bitmap);

  // The texture is a new one: GL gives the names of deleted textures out again.
  void Forget(GLuint texture) { previews_.erase(texture); }

 private:
  int32_t last_ = 0;
  std::map<GLuint, int32_t> previews_;
  jweak bitmap_ = nullptr;
  int32_t bitmap_number_ = 0;
};

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
