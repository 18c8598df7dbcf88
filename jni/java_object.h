#pragma once

#include <jni.h>

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {

// Nothing is thrown back to Java: a pending exception ends the process with its text, followed by the context.
void CheckJavaException(JNIEnv* env, std::string_view context = "");

// The text of the exception that is pending; none is afterwards.
std::string DescribeJavaException(JNIEnv* env);

std::string StringFromJava(JNIEnv* env, jstring text);

// The calling thread's environment; none, and one log line, on a thread that is not attached.
JNIEnv* EnvOf(JavaVM* vm);

// Frees the local references that are made while it lives: on worker threads, attached for life, nobody else would.
class LocalRefCollector {
 public:
  explicit LocalRefCollector(JNIEnv* env) : env_(env) { env_->PushLocalFrame(16); }
  ~LocalRefCollector() {
    if (env_) env_->PopLocalFrame(nullptr);
  }
  LocalRefCollector(const LocalRefCollector&) = delete;
  LocalRefCollector& operator=(const LocalRefCollector&) = delete;

  // Frees all but one, which it hands out.
  template <class Reference>
  Reference Release(Reference reference) {
    JNIEnv* env = env_;
    env_ = nullptr;
    return static_cast<Reference>(env->PopLocalFrame(reference));
  }

 private:
  JNIEnv* env_;
};

// Calls an object's methods by name and signature, and checks for exceptions.
class JavaObject {
 public:
  // The context stands in the log behind the text of an exception; without one the method's name does.
  JavaObject(JNIEnv* env, jobject object, std::string context = "")
      : env_(env), object_(object), class_(env->GetObjectClass(object)), context_(std::move(context)) {}
  ~JavaObject() { env_->DeleteLocalRef(class_); }
  JavaObject(const JavaObject&) = delete;
  JavaObject& operator=(const JavaObject&) = delete;

  template <class Result, class... Arguments>
  Result Call(const char* name, const char* signature, Arguments... arguments) const {
    const jmethodID method = env_->GetMethodID(class_, name, signature);
    CheckJavaException(env_);
    if constexpr (std::is_void_v<Result>) {
      env_->CallVoidMethod(object_, method, arguments...);
      Check(name);
    } else {
      const Result result = CallFor<Result>(method, arguments...);
      Check(name);
      return result;
    }
  }

  jint Int(const char* getter) const { return Call<jint>(getter, "()I"); }
  jfloat Float(const char* getter) const { return Call<jfloat>(getter, "()F"); }

 private:
  void Check(const char* method) const {
    CheckJavaException(env_, context_.empty() ? std::string_view(method) : context_);
  }

  template <class Result, class... Arguments>
  Result CallFor(jmethodID method, Arguments... arguments) const {
    if constexpr (std::is_same_v<Result, jint>) {
      return env_->CallIntMethod(object_, method, arguments...);
    } else if constexpr (std::is_same_v<Result, jlong>) {
      return env_->CallLongMethod(object_, method, arguments...);
    } else if constexpr (std::is_same_v<Result, jfloat>) {
      return env_->CallFloatMethod(object_, method, arguments...);
    } else if constexpr (std::is_same_v<Result, jboolean>) {
      return env_->CallBooleanMethod(object_, method, arguments...);
    } else {
      return static_cast<Result>(env_->CallObjectMethod(object_, method, arguments...));
    }
  }

  JNIEnv* const env_;
  const jobject object_;
  const jclass class_;
  const std::string context_;
};

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
