#include "jni/editor_application_interface.h"

#include "base/image/convert.h"
#include "base/port/logging.h"
#include "filtering/filterchain/filter_parameter.h"
#include "jni/imagedata_wrapper_android_bitmap.h"
#include "jni/java_object.h"

namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {

using base::image::ImageDataWrapperAndroidBitmap;

AndroidApplicationIF::AndroidApplicationIF(JNIEnv* env, jobject native_core)
    : native_core_(env->NewGlobalRef(native_core)) {
  env->GetJavaVM(&vm_);
}

AndroidApplicationIF::~AndroidApplicationIF() {
  if (JNIEnv* env = EnvOf(vm_)) env->DeleteGlobalRef(native_core_);
}

// For methods that take and answer plain values.
template <class Result, class... Arguments>
Result AndroidApplicationIF::Call(const char* name, const char* signature, Arguments... arguments) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return Result();
  return JavaObject(env, native_core_).Call<Result>(name, signature, arguments...);
}

// A converted copy of the bitmap that the method answers; the bitmap is recycled.
template <class... Arguments>
AndroidApplicationIF::Image AndroidApplicationIF::CallForImage(int32_t type, const char* name, const char* signature,
                                                               Arguments... arguments) {
  JNIEnv* env = EnvOf(vm_);
  const jobject bitmap = JavaObject(env, native_core_).Call<jobject>(name, signature, arguments...);
  if (!bitmap) return nullptr;
  Image image;
  {
    const ImageDataWrapperAndroidBitmap pixels(env, bitmap);
    if (pixels.data()) {
      image = base::image::ConvertPixels(pixels.data(), pixels.width(), pixels.height(), pixels.stride(), type);
    } else {
      LOG(ERROR) << name << ": " << pixels.failure();
    }
  }
  RecycleBitmap(env, bitmap);
  return image;
}

void AndroidApplicationIF::RecycleBitmap(JNIEnv* env, jobject bitmap) {
  JavaObject(env, native_core_).Call<jboolean>("recycleBitmap", "(Landroid/graphics/Bitmap;)Z", bitmap);
}

AndroidApplicationIF::Image AndroidApplicationIF::LoadBitmapResource(const std::string& name, int32_t type) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return nullptr;
  const ScopedLocalFrame frame(env);
  return CallForImage(type, "loadBitmapResource", "(Ljava/lang/String;)Landroid/graphics/Bitmap;",
                      env->NewStringUTF(name.c_str()));
}

AndroidApplicationIF::Image AndroidApplicationIF::GetScaledSrcImage(int width, int height, int32_t type) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return nullptr;
  const ScopedLocalFrame frame(env);
  return CallForImage(type, "getScaledSrcImage", "(II)Landroid/graphics/Bitmap;", width, height);
}

AndroidApplicationIF::Image AndroidApplicationIF::GetPreviewSrcImage(int width, int height, int32_t type) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return nullptr;
  const ScopedLocalFrame frame(env);
  return CallForImage(type, "getPreviewSrcImage", "(II)Landroid/graphics/Bitmap;", width, height);
}

AndroidApplicationIF::Image AndroidApplicationIF::CreateAutorotatedTexture(const std::string& name, int32_t type,
                                                                           int32_t size, float aspect_ratio) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return nullptr;
  const ScopedLocalFrame frame(env);
  return CallForImage(type, "createAutorotatedTexture", "(Ljava/lang/String;IF)Landroid/graphics/Bitmap;",
                      env->NewStringUTF(name.c_str()), size, aspect_ratio);
}

bool AndroidApplicationIF::LoadRawResource(const std::string& name, std::vector<uint8_t>* bytes) {
  LOG(INFO) << "AndroidApplicationIF: loadRawResource begin";
  JNIEnv* env = EnvOf(vm_);
  if (!env) {
    LOG(ERROR) << "*** AndroidApplicationIF::loadRawResource env==NULL";
    return false;
  }
  const ScopedLocalFrame frame(env);
  const auto contents =
      JavaObject(env, native_core_)
          .Call<jbyteArray>("loadRawResource", "(Ljava/lang/String;)[B", env->NewStringUTF(name.c_str()));
  if (!contents) {
    LOG(ERROR) << "*** AndroidApplicationIF::loadRawResource contents null";
    return false;
  }
  const jsize size = env->GetArrayLength(contents);
  if (size == 0) LOG(ERROR) << "*** AndroidApplicationIF content size 0";
  bytes->resize(size);
  env->GetByteArrayRegion(contents, 0, size, reinterpret_cast<jbyte*>(bytes->data()));
  LOG(INFO) << "AndroidApplicationIF: loadRawResource end";
  return true;
}

bool AndroidApplicationIF::GetCompare() { return Call<jboolean>("getCompare", "()Z"); }

void AndroidApplicationIF::RequestRerender() { Call<void>("requestRerender", "()V"); }

std::unique_ptr<base::image::ImageHistogram> AndroidApplicationIF::GetPreviewHistogram() {
  const Image preview = GetPreviewSrcImage(-1, -1, base::image::ImageDataType_RGBA8);
  if (!preview) return nullptr;
  return std::make_unique<base::image::ImageHistogram>(base::image::ComputeImageHistogram(*preview));
}

std::string AndroidApplicationIF::GetSourceImageExtraString(int32_t image_id) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return {};
  const ScopedLocalFrame frame(env);
  return StringFromJava(env, JavaObject(env, native_core_)
                                 .Call<jstring>("getSourceImageExtraString", "(JLjava/lang/String;)Ljava/lang/String;",
                                                jlong{image_id}, env->NewStringUTF("source_uri")));
}

std::string AndroidApplicationIF::GetPath(int32_t kind) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return {};
  const ScopedLocalFrame frame(env);
  jstring path = nullptr;
  if (kind == 0) path = Call<jstring>("getRawResourcesPath", "()Ljava/lang/String;");
  if (kind == 1) path = Call<jstring>("getCacheDir", "()Ljava/lang/String;");
  if (!path) LOG(FATAL) << "Path is NULL for type: " << kind;
  return StringFromJava(env, path);
}

jobject AndroidApplicationIF::OpenInputStream(const std::string& uri) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return nullptr;
  ScopedLocalFrame frame(env);
  return frame.Release(
      Call<jobject>("openInputStream", "(Ljava/lang/String;)Ljava/io/InputStream;", env->NewStringUTF(uri.c_str())));
}

int64_t AndroidApplicationIF::GetStreamLength(const std::string& uri) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return 0;
  const ScopedLocalFrame frame(env);
  return Call<jlong>("getStreamLength", "(Ljava/lang/String;)J", env->NewStringUTF(uri.c_str()));
}

void AndroidApplicationIF::OnPreviewProgressChanged(float step, float steps) {
  Call<void>("onPreviewProgressChanged", "(FF)V", step, steps);
}

void AndroidApplicationIF::OnFilterChainProgressChanged(int32_t filter_type, float step, float steps) {
  Call<void>("onFilterChainProgressChanged", "(IFF)V", filter_type, step, steps);
}

bool AndroidApplicationIF::VisitScaledSrcImage(ImageDataVisitor* visitor) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return false;
  const ScopedLocalFrame frame(env);
  const jobject bitmap = Call<jobject>("getScaledSrcImage", "(II)Landroid/graphics/Bitmap;", -1, -1);
  if (!bitmap) return false;
  bool visited = false;
  {
    const ImageDataWrapperAndroidBitmap pixels(env, bitmap);
    if (pixels.data()) {
      visitor->Visit(pixels.data(), pixels.width(), pixels.height(), pixels.stride(), pixels.type());
      visited = true;
    } else {
      LOG(ERROR) << "getScaledSrcImage: " << pixels.failure();
    }
  }
  RecycleBitmap(env, bitmap);
  return visited;
}

AndroidApplicationIF::Image AndroidApplicationIF::LoadParameterBitmap(const filterchain::FilterParameter& parameter) {
  constexpr int32_t kBitmapName = 850;
  if (!parameter.HasKey(kBitmapName)) return nullptr;
  JNIEnv* env = EnvOf(vm_);
  if (!env) return nullptr;
  const ScopedLocalFrame frame(env);
  const jobject bitmap = Call<jobject>("loadBitmap", "(Ljava/lang/String;)Landroid/graphics/Bitmap;",
                                       env->NewStringUTF(parameter.GetParameterString(kBitmapName).c_str()));
  auto image = std::make_unique<ImageDataWrapperAndroidBitmap>(env, bitmap);
  if (!image->data()) return nullptr;
  return image;
}

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
