/*
 * Provides Android's bitmap calls on Linux by reading and writing fields of the Java object
 * through JNI. Each call makes a short-lived Fields, and lock and unlock share a count kept in the
 * object's locks field.
 */
#include <android/bitmap.h>

#define EXPORT extern "C" __attribute__((visibility("default")))

// The host's android.graphics.Bitmap keeps its pixels in a direct buffer and describes them in plain fields.
namespace {

// type_ is a local reference, so a Fields must not outlive the native call that made it.
class Fields {
 public:
  Fields(JNIEnv* env, jobject bitmap) : env_(env), bitmap_(bitmap), type_(env->GetObjectClass(bitmap)) {}
  ~Fields() { env_->DeleteLocalRef(type_); }

  jint Int(const char* name) { return env_->GetIntField(bitmap_, env_->GetFieldID(type_, name, "I")); }
  void SetInt(const char* name, jint value) { env_->SetIntField(bitmap_, env_->GetFieldID(type_, name, "I"), value); }
  void* Pixels() {
    jobject buffer = env_->GetObjectField(bitmap_, env_->GetFieldID(type_, "pixels", "Ljava/nio/ByteBuffer;"));
    void* address = buffer ? env_->GetDirectBufferAddress(buffer) : nullptr;
    // Dropping the reference leaves the address valid as long as the bitmap still holds the
    // buffer.
    env_->DeleteLocalRef(buffer);
    return address;
  }

 private:
  JNIEnv* env_;
  jobject bitmap_;
  jclass type_;
};

}  // namespace

EXPORT int AndroidBitmap_getInfo(JNIEnv* env, jobject bitmap, AndroidBitmapInfo* info) {
  if (!env || !bitmap) return ANDROID_BITMAP_RESULT_BAD_PARAMETER;
  Fields fields(env, bitmap);
  if (info) {
    info->width = fields.Int("width");
    info->height = fields.Int("height");
    info->stride = fields.Int("stride");
    info->format = fields.Int("format");
    info->flags = 0;
  }
  return ANDROID_BITMAP_RESULT_SUCCESS;
}

EXPORT int AndroidBitmap_lockPixels(JNIEnv* env, jobject bitmap, void** pixels) {
  if (!env || !bitmap) return ANDROID_BITMAP_RESULT_BAD_PARAMETER;
  Fields fields(env, bitmap);
  // A nonzero failLock comes back as the result, with the count and *pixels untouched.
  if (jint failure = fields.Int("failLock")) return failure;
  void* address = fields.Pixels();
  if (!address) return ANDROID_BITMAP_RESULT_JNI_EXCEPTION;
  fields.SetInt("locks", fields.Int("locks") + 1);
  if (pixels) *pixels = address;
  return ANDROID_BITMAP_RESULT_SUCCESS;
}

EXPORT int AndroidBitmap_unlockPixels(JNIEnv* env, jobject bitmap) {
  if (!env || !bitmap) return ANDROID_BITMAP_RESULT_BAD_PARAMETER;
  Fields fields(env, bitmap);
  jint locks = fields.Int("locks");
  // An unlock without a matching lock fails, so this call never takes the count from 0 to -1.
  if (locks == 0) return ANDROID_BITMAP_RESULT_JNI_EXCEPTION;
  fields.SetInt("locks", locks - 1);
  return ANDROID_BITMAP_RESULT_SUCCESS;
}
