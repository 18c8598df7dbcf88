/*
 * Lets the native editor call its host, a Java object, for pictures, resources, streams and
 * progress. Calls get the JNIEnv of the current thread from the stored VM, build the Java
 * arguments with ToJava and go through JavaObject. Methods with plain results share Call; those
 * that answer a bitmap share UseBitmap, which shows the pixels to a function and then recycles the
 * bitmap, and CallForImage turns them into an image of the wanted type. Without a JNIEnv the
 * methods answer an empty value, such as false, 0 or null.
 */
#include "jni/editor_application_interface.h"

#include "base/image/convert.h"
#include "base/port/logging.h"
#include "filtering/filterchain/filter_parameter.h"
#include "jni/imagedata_wrapper_android_bitmap.h"
#include "jni/java_object.h"

// Pasted into signatures by the compiler: "(II)" BITMAP becomes "(II)Landroid/graphics/Bitmap;".
#define BITMAP "Landroid/graphics/Bitmap;"

namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {

namespace {

using base::image::ImageDataWrapperAndroidBitmap;

// Overloads for each kind of argument, so that Call and UseBitmap can convert a whole pack by one
// name. Numbers pass unchanged, and text becomes a new local reference.
jstring ToJava(JNIEnv* env, const std::string& text) { return env->NewStringUTF(text.c_str()); }
int32_t ToJava(JNIEnv*, int32_t number) { return number; }
float ToJava(JNIEnv*, float number) { return number; }

}  // namespace

void RecycleBitmap(JNIEnv* env, jobject native_core, jobject bitmap) {
  JavaObject(env, native_core).Call<jboolean>("recycleBitmap", "(" BITMAP ")Z", bitmap);
}

AndroidApplicationIF::AndroidApplicationIF(JNIEnv* env, jobject native_core)
    : native_core_(env->NewGlobalRef(native_core)) {
  // The VM is kept and not the JNIEnv, which belongs to one thread, while these methods may be
  // called on others.
  env->GetJavaVM(&vm_);
}

AndroidApplicationIF::~AndroidApplicationIF() {
  if (JNIEnv* env = EnvOf(vm_)) env->DeleteGlobalRef(native_core_);
}

// A method of the host's object, and what the log says beside an exception that it throws.
struct AndroidApplicationIF::Method {
  const char* name;
  const char* signature;
  // Methods that have nothing to add leave this empty.
  std::string context = "";
};

// For methods that answer plain values.
template <class Result, class... Arguments>
Result AndroidApplicationIF::Call(const Method& method, const Arguments&... arguments) {
  JNIEnv* env = EnvOf(vm_);
  // Result() is false or 0, and for void it is simply nothing.
  if (!env) return Result();
  // Declared before the call, so it outlives the Java strings that ToJava makes for the arguments.
  const LocalRefCollector refs(env);
  return JavaObject(env, native_core_, method.context)
      .Call<Result>(method.name, method.signature, ToJava(env, arguments)...);
}

// Shows the pixels of the bitmap that the method answers to a function, and recycles it. False when there are none.
template <class Function, class... Arguments>
bool AndroidApplicationIF::UseBitmap(const Function& use, const Method& method, const Arguments&... arguments) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return false;
  const LocalRefCollector refs(env);
  const auto bitmap = JavaObject(env, native_core_, method.context)
                          .Call<jobject>(method.name, method.signature, ToJava(env, arguments)...);
  if (!bitmap) return false;
  // Stands outside the block because the wrapper has to be gone before the bitmap is recycled,
  // while the answer is needed after it.
  bool has_pixels = false;
  {
    const ImageDataWrapperAndroidBitmap pixels(env, bitmap);
    has_pixels = pixels.data() != nullptr;
    if (has_pixels) {
      // The pixels are valid only during this call; whoever wants them longer has to copy them.
      use(pixels);
    } else {
      LOG(ERROR) << "createImageDataFromAndroidBitmap " << pixels.Failure("%s failed :(%d)");
    }
  }
  // Also reached when the pixels couldn't be had, so that the bitmap is given back in either case.
  RecycleBitmap(env, native_core_, bitmap);
  return has_pixels;
}

template <class... Arguments>
AndroidApplicationIF::Image AndroidApplicationIF::CallForImage(int32_t type, const Method& method,
                                                               const Arguments&... arguments) {
  Image image;
  UseBitmap(
      [&](const base::image::ImageDataWrapper& pixels) {
        // Converts while the bitmap still exists. If UseBitmap never gets this far, the image
        // stays null, and that is what the caller receives.
        image = base::image::ConvertPixels(pixels.data(), pixels.width(), pixels.height(), pixels.stride(), type);
      },
      method, arguments...);
  return image;
}

AndroidApplicationIF::Image AndroidApplicationIF::LoadBitmapResource(const std::string& name, int32_t type) {
  return CallForImage(type, {"loadBitmapResource", "(Ljava/lang/String;)" BITMAP, "filename: " + name}, name);
}

AndroidApplicationIF::Image AndroidApplicationIF::GetScaledSrcImage(int width, int height, int32_t type) {
  return CallForImage(type, {"getScaledSrcImage", "(II)" BITMAP}, width, height);
}

AndroidApplicationIF::Image AndroidApplicationIF::GetPreviewSrcImage(int width, int height, int32_t type) {
  return CallForImage(type, {"getPreviewSrcImage", "(II)" BITMAP}, width, height);
}

AndroidApplicationIF::Image AndroidApplicationIF::CreateAutorotatedTexture(const std::string& name, int32_t type,
                                                                           int32_t size, float aspect_ratio) {
  return CallForImage(type, {"createAutorotatedTexture", "(Ljava/lang/String;IF)" BITMAP}, name, size, aspect_ratio);
}

bool AndroidApplicationIF::LoadRawResource(const std::string& name, std::vector<uint8_t>* bytes) {
  LOG(INFO) << "AndroidApplicationIF: loadRawResource begin";
  if (!bytes) {
    LOG(ERROR) << "*** AndroidApplicationIF::loadRawResource result==NULL";
    return false;
  }
  JNIEnv* env = EnvOf(vm_);
  if (!env) {
    LOG(ERROR) << "*** AndroidApplicationIF::loadRawResource env==NULL";
    return false;
  }
  const LocalRefCollector refs(env);
  const auto contents = JavaObject(env, native_core_, "filename: " + name)
                            .Call<jbyteArray>("loadRawResource", "(Ljava/lang/String;)[B", ToJava(env, name));
  // A null array means failure, unlike an empty one further down, which counts as loaded.
  if (!contents) {
    LOG(ERROR) << "*** AndroidApplicationIF::loadRawResource contents null";
    return false;
  }
  const jsize size = env->GetArrayLength(contents);
  bytes->resize(size);
  // The vector is empty already and there is nothing to copy. The log notes it, but the answer is
  // still true.
  if (size == 0) {
    LOG(ERROR) << "*** AndroidApplicationIF content size 0";
    return true;
  }
  env->GetByteArrayRegion(contents, 0, size, reinterpret_cast<jbyte*>(bytes->data()));
  LOG(INFO) << "AndroidApplicationIF: loadRawResource end";
  return true;
}

bool AndroidApplicationIF::GetCompare() { return Call<jboolean>({"getCompare", "()Z"}); }

void AndroidApplicationIF::RequestRerender() { Call<void>({"requestRerender", "()V"}); }

std::unique_ptr<base::image::ImageHistogram> AndroidApplicationIF::GetPreviewHistogram() {
  // Four channels of 8 bits are asked for, since the histogram is computed straight from this
  // image. Without a preview there is no histogram either.
  const Image preview = GetPreviewSrcImage(-1, -1, base::image::ImageDataType_RGBA8);
  if (!preview) return nullptr;
  return std::make_unique<base::image::ImageHistogram>(base::image::ComputeImageHistogram(*preview));
}

std::string AndroidApplicationIF::GetSourceImageExtraString(int32_t image_id) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return {};
  const LocalRefCollector refs(env);
  return StringFromJava(env, JavaObject(env, native_core_, "source_uri: ")
                                 .Call<jstring>("getSourceImageExtraString", "(JLjava/lang/String;)Ljava/lang/String;",
                                                jlong{image_id}, ToJava(env, "source_uri")));
}

std::string AndroidApplicationIF::GetPath(int32_t kind) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return {};
  const LocalRefCollector refs(env);
  const JavaObject host(env, native_core_, "path: ");
  jstring path = nullptr;
  // Kind 0 is the path of the raw resources, kind 1 the cache directory. Any other kind leaves the
  // path null, as does a host that answers null, and LOG(FATAL) then ends the process.
  if (kind == 0) path = host.Call<jstring>("getRawResourcesPath", "()Ljava/lang/String;");
  if (kind == 1) path = host.Call<jstring>("getCacheDir", "()Ljava/lang/String;");
  if (!path) LOG(FATAL) << "Path is NULL for type: " << kind;
  return StringFromJava(env, path);
}

jobject AndroidApplicationIF::OpenInputStream(const std::string& uri) {
  JNIEnv* env = EnvOf(vm_);
  if (!env) return nullptr;
  // Not const as elsewhere, because the stream is released from it: the caller gets a local
  // reference that is still valid and has to be used on this thread.
  LocalRefCollector refs(env);
  const auto stream =
      JavaObject(env, native_core_, "imageUri: " + uri)
          .Call<jobject>("openInputStream", "(Ljava/lang/String;)Ljava/io/InputStream;", ToJava(env, uri));
  return refs.Release(stream);  // after JavaObject has freed its own reference
}

int64_t AndroidApplicationIF::GetStreamLength(const std::string& uri) {
  // The third text goes to the log if Java throws, so it names the uri that failed.
  return Call<jlong>({"getStreamLength", "(Ljava/lang/String;)J", "Failed on getStreamLength for imageUri: " + uri},
                     uri);
}

void AndroidApplicationIF::OnPreviewProgressChanged(float step, float steps) {
  Call<void>({"onPreviewProgressChanged", "(FF)V"}, step, steps);
}

void AndroidApplicationIF::OnFilterChainProgressChanged(int32_t filter_type, float step, float steps) {
  Call<void>({"onFilterChainProgressChanged", "(IFF)V"}, filter_type, step, steps);
}

bool AndroidApplicationIF::VisitScaledSrcImage(ImageDataVisitor* visitor) {
  // The visitor sees the bitmap's own pixels, with its stride and type and without conversion, and
  // must not keep the pointer. False means that it wasn't called.
  return UseBitmap(
      [visitor](const base::image::ImageDataWrapper& pixels) {
        visitor->Visit(pixels.data(), pixels.width(), pixels.height(), pixels.stride(), pixels.type());
      },
      {"getScaledSrcImage", "(II)" BITMAP}, -1, -1);
}

AndroidApplicationIF::Image AndroidApplicationIF::LoadParameterBitmap(const filterchain::FilterParameter& parameter) {
  constexpr int32_t kBitmapName = 850;
  // Without this key there is nothing to load, and Java isn't called at all.
  if (!parameter.HasKey(kBitmapName)) return nullptr;
  JNIEnv* env = EnvOf(vm_);
  if (!env) return nullptr;
  const LocalRefCollector refs(env);
  const auto bitmap = JavaObject(env, native_core_)
                          .Call<jobject>("loadBitmap", "(Ljava/lang/String;)" BITMAP,
                                         ToJava(env, parameter.GetParameterString(kBitmapName)));
  if (!bitmap) return nullptr;
  // Unlike in UseBitmap, the wrapper itself is returned, so the pixels are neither converted nor
  // recycled here and last as long as the image does.
  auto image = std::make_unique<ImageDataWrapperAndroidBitmap>(env, bitmap);
  // When the pixels can't be had, the wrapper is destroyed on return and the caller gets null, the
  // same as for a missing bitmap.
  if (image->data()) return image;
  LOG(ERROR) << "loadBitmap: " << image->Failure();
  return nullptr;
}

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
