#include "jni/imagedata_wrapper_android_bitmap.h"

#include <android/bitmap.h>

#include "base/image/copy_rect.h"
#include "base/port/logging.h"
#include "base/strings/string_printf.h"
#include "jni/java_object.h"

namespace brisel_mobile_tamm::base::image {

using filtering::libraries_quillmark_jni::CheckJavaException;

ImageDataWrapperAndroidBitmap::ImageDataWrapperAndroidBitmap(JNIEnv* env, jobject bitmap) {
  AndroidBitmapInfo info;
  error_ = AndroidBitmap_getInfo(env, bitmap, &info);
  if (error_ != ANDROID_BITMAP_RESULT_SUCCESS) {
    failed_call_ = "AndroidBitmap_getInfo";
    return;
  }
  if (info.format != ANDROID_BITMAP_FORMAT_RGBA_8888) return;
  CHECK_AS(SizeIsSafe(info.width, info.height), "SizeIsSafe(info.width, info.height, 4 )");
  void* pixels = nullptr;
  error_ = AndroidBitmap_lockPixels(env, bitmap, &pixels);
  if (error_ != ANDROID_BITMAP_RESULT_SUCCESS) {
    failed_call_ = "AndroidBitmap_lockPixels";
    return;
  }
  env->GetJavaVM(&vm_);
  bitmap_ = env->NewGlobalRef(bitmap);
  data_ = static_cast<uint8_t*>(pixels);
  width_ = info.width;
  height_ = info.height;
  stride_ = info.stride;
}

ImageDataWrapperAndroidBitmap::~ImageDataWrapperAndroidBitmap() {
  if (!bitmap_) return;
  JNIEnv* env = filtering::libraries_quillmark_jni::EnvOf(vm_);
  if (!env) return;
  if (AndroidBitmap_unlockPixels(env, bitmap_) != ANDROID_BITMAP_RESULT_SUCCESS) {
    LOG(ERROR) << "AndroidBitmap_unlockPixels failed.";
  }
  env->DeleteGlobalRef(bitmap_);
}

std::string ImageDataWrapperAndroidBitmap::Failure(const char* format) const {
  return failed_call_ ? StringPrintf(format, failed_call_, error_) : "wrong bitmap format";
}

jobject CreateJavaBitmap(JNIEnv* env, const ImageDataWrapper& image) {
  filtering::libraries_quillmark_jni::LocalRefCollector refs(env);
  const jclass config_class = env->FindClass("android/graphics/Bitmap$Config");
  const jclass bitmap_class = env->FindClass("android/graphics/Bitmap");
  CheckJavaException(env);
  const jobject config = env->CallStaticObjectMethod(
      config_class,
      env->GetStaticMethodID(config_class, "valueOf", "(Ljava/lang/String;)Landroid/graphics/Bitmap$Config;"),
      env->NewStringUTF("ARGB_8888"));
  CheckJavaException(env);
  const jobject bitmap = env->CallStaticObjectMethod(
      bitmap_class,
      env->GetStaticMethodID(bitmap_class, "createBitmap",
                             "(IILandroid/graphics/Bitmap$Config;)Landroid/graphics/Bitmap;"),
      image.width(), image.height(), config);
  CheckJavaException(env);

  ImageDataWrapperAndroidBitmap target(env, bitmap);
  if (!target.data()) {
    LOG(ERROR) << target.Failure("%s failed.");
    return nullptr;
  }
  CopyIntoRegion(image, 0, 0, &target);
  return refs.Release(bitmap);
}

}  // namespace brisel_mobile_tamm::base::image
