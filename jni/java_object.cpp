#include "jni/java_object.h"

#include "base/port/logging.h"
#include "base/strings/string_printf.h"

namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {

void CheckJavaException(JNIEnv* env, std::string_view context) {
  if (env->ExceptionCheck()) LOG(FATAL) << DescribeJavaException(env) << " " << context;
}

std::string DescribeJavaException(JNIEnv* env) {
  const jthrowable exception = env->ExceptionOccurred();
  env->ExceptionClear();
  const jmethodID to_string = env->GetMethodID(env->GetObjectClass(exception), "toString", "()Ljava/lang/String;");
  return StringFromJava(env, static_cast<jstring>(env->CallObjectMethod(exception, to_string)));
}

std::string StringFromJava(JNIEnv* env, jstring text) {
  if (!text) return {};
  const char* characters = env->GetStringUTFChars(text, nullptr);
  std::string copy = characters;
  env->ReleaseStringUTFChars(text, characters);
  return copy;
}

JNIEnv* EnvOf(JavaVM* vm) {
  void* env = nullptr;
  const jint result = vm->GetEnv(&env, JNI_VERSION_1_6);
  if (result != JNI_OK) LOG(ERROR) << base::StringPrintf("%s GetEnv returned:(%d)", "getEnv", result);
  return result == JNI_OK ? static_cast<JNIEnv*>(env) : nullptr;
}

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
