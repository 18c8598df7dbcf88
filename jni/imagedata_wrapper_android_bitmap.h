#pragma once

#include <jni.h>

#include <string>

#include "base/image/imagedata_wrapper.h"

namespace brisel_mobile_tamm::base::image {

// The pixels of an Android bitmap, locked in place for as long as it lives. Check data(): a bitmap that is null, can't
// be locked or is not RGBA gives an empty image.
class ImageDataWrapperAndroidBitmap : public ImageDataWrapper {
 public:
  ImageDataWrapperAndroidBitmap(JNIEnv* env, jobject bitmap);
  ~ImageDataWrapperAndroidBitmap() override;

  // Why it is empty, for the log. The format takes the call that failed and its error.
  std::string Failure(const char* format = "%s failed %d") const;

 private:
  JavaVM* vm_ = nullptr;      // it may end on another thread than the one that made it
  jobject bitmap_ = nullptr;  // a global reference
  const char* failed_call_ = nullptr;
  int error_ = 0;
};

// A new Java bitmap with a copy of an RGBA image; none, and one log line, when that fails.
jobject CreateJavaBitmap(JNIEnv* env, const ImageDataWrapper& image);

}  // namespace brisel_mobile_tamm::base::image
