#include "jni/picture_numbers.h"

namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {

int32_t PictureNumbers::OfPreview(GLuint texture) {
  int32_t& number = previews_[texture];
  if (!number) number = ++last_;
  return number;
}

int32_t PictureNumbers::OfBitmap(JNIEnv* env, jobject bitmap) {
  if (!bitmap_ || !env->IsSameObject(bitmap_, bitmap)) {
    if (bitmap_) env->DeleteWeakGlobalRef(bitmap_);
    bitmap_ = env->NewWeakGlobalRef(bitmap);
    bitmap_number_ = ++last_;
  }
  return bitmap_number_;
}

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
