#include <iterator>
#include <string>

#include "base/port/logging.h"
#include "filtering/filter/filter_registry.h"
#include "jni/handle.h"
#include "jni/java_object.h"
#include "jni/native_name.h"

// The natives of the Java class NativeFilterParameter. A handle of 0 stands for no parameter set: reading it answers
// nothing, changing it does nothing.
namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {
namespace {

using filter::FilterRegistry;
using filterchain::FilterParameter;

FilterParameter* Get(jlong handle) { return FromHandle<FilterParameter>(handle); }

template <class Map>
jintArray KeysOf(JNIEnv* env, const Map& map) {
  std::vector<jint> keys;
  for (const auto& entry : map) keys.push_back(entry.first);
  const jintArray array = env->NewIntArray(static_cast<jsize>(keys.size()));
  env->SetIntArrayRegion(array, 0, static_cast<jsize>(keys.size()), keys.data());
  return array;
}

jint GetFilterType(JNIEnv*, jclass, jlong handle) { return handle ? Get(handle)->GetFilterType() : 0; }

jint GetActiveKey(JNIEnv*, jclass, jlong handle) { return handle ? Get(handle)->GetActiveKey() : 0; }

void SetActiveKey(JNIEnv*, jclass, jlong handle, jint key) {
  if (handle) Get(handle)->SetActiveKey(key);
}

void Dispose(JNIEnv*, jclass, jlong handle) {
  if (handle && Get(handle)->IsSubParameter()) {
    LOG(ERROR) << "nativeDispose: the parameter set is part of another, which goes on using it";
    return;
  }
  delete Get(handle);
}

jlong CreateDefault(JNIEnv*, jclass, jint type) {
  const auto* descriptor = FilterRegistry::GetInstance().GetDescriptor(type);
  return ToHandle(
      (descriptor ? descriptor->CreateDefaultParameter() : std::make_unique<FilterParameter>(type)).release());
}

jfloat GetParameterFloat(JNIEnv*, jclass, jlong handle, jint key) {
  return handle ? Get(handle)->GetParameterFloat(key) : 0;
}

jboolean SetParameterFloat(JNIEnv*, jclass, jlong handle, jint key, jfloat value) {
  if (!handle || (Get(handle)->HasFloatKey(key) && Get(handle)->GetParameterFloat(key) == value)) return false;
  Get(handle)->SetParameterFloat(key, value);
  return true;
}

jbyteArray GetParameterBuffer(JNIEnv* env, jclass, jlong handle, jint key) {
  if (!handle) return nullptr;
  const FilterParameter::Buffer& buffer = Get(handle)->GetParameterBuffer(key);
  const jbyteArray array = env->NewByteArray(static_cast<jsize>(buffer.size()));
  env->SetByteArrayRegion(array, 0, static_cast<jsize>(buffer.size()), reinterpret_cast<const jbyte*>(buffer.data()));
  return array;
}

jboolean SetParameterBuffer(JNIEnv* env, jclass, jlong handle, jint key, jbyteArray array) {
  if (!handle || !array) return false;
  std::vector<jbyte> bytes(env->GetArrayLength(array));
  env->GetByteArrayRegion(array, 0, static_cast<jsize>(bytes.size()), bytes.data());
  Get(handle)->SetParameterBuffer(key, bytes.data(), bytes.size());
  return true;
}

void AppendPointToParameterBuffer(JNIEnv*, jclass, jlong handle, jint key, jfloat x, jfloat y) {
  const float point[] = {x, y};
  if (handle) Get(handle)->AppendToParameterBuffer(key, point, sizeof point);
}

jstring GetParameterString(JNIEnv* env, jclass, jlong handle, jint key) {
  return env->NewStringUTF(handle ? Get(handle)->GetParameterString(key).c_str() : "");
}

jboolean SetParameterString(JNIEnv* env, jclass, jlong handle, jint key, jstring text) {
  if (!handle || !text) return false;
  const std::string value = StringFromJava(env, text);
  if (Get(handle)->HasStringKey(key) && Get(handle)->GetParameterString(key) == value) return false;
  Get(handle)->SetParameterString(key, value);
  return true;
}

void AddSubParameter(JNIEnv*, jclass, jlong handle, jlong sub) {
  if (!handle || !sub) return;
  // Two owners, or a set inside itself, would end in deleting it twice.
  if (Get(sub)->IsSubParameter() || Get(sub)->Contains(Get(handle))) {
    LOG(ERROR) << "nativeAddSubParameter: the parameter set is already part of one";
    return;
  }
  Get(handle)->AddSubParameter(std::unique_ptr<FilterParameter>(Get(sub)));
}

jintArray GetFloatParameterKeys(JNIEnv* env, jclass, jlong handle) {
  return handle ? KeysOf(env, Get(handle)->GetFloatMap()) : nullptr;
}

jintArray GetBufferParameterKeys(JNIEnv* env, jclass, jlong handle) {
  return handle ? KeysOf(env, Get(handle)->GetBufferMap()) : nullptr;
}

jintArray GetStringParameterKeys(JNIEnv* env, jclass, jlong handle) {
  return handle ? KeysOf(env, Get(handle)->GetStringMap()) : nullptr;
}

jboolean HasFloatKey(JNIEnv*, jclass, jlong handle, jint key) { return handle && Get(handle)->HasFloatKey(key); }

jboolean HasStringKey(JNIEnv*, jclass, jlong handle, jint key) { return handle && Get(handle)->HasStringKey(key); }

jboolean HasBufferKey(JNIEnv*, jclass, jlong handle, jint key) { return handle && Get(handle)->HasBufferKey(key); }

void ActivatePreset(JNIEnv*, jclass, jlong handle, jint key, jint preset) {
  if (handle) FilterRegistry::GetInstance().ActivatePreset(Get(handle)->GetFilterType(), Get(handle), key, preset);
}

void ReleaseSubParameter(JNIEnv*, jclass, jlong handle, jlong sub) {
  if (handle && sub) Get(handle)->ReleaseSubParameter(Get(sub)).release();
}

jlongArray GetSubParameters(JNIEnv* env, jclass, jlong handle) {
  std::vector<FilterParameter*> subs;
  if (handle) {
    for (const auto& sub : Get(handle)->GetSubParameters()) subs.push_back(sub.get());
  }
  return ToHandles(env, subs);
}

const JNINativeMethod kNatives[] = {
    REGISTERED_NATIVE(GetFilterType, "(J)I"),
    REGISTERED_NATIVE(GetActiveKey, "(J)I"),
    REGISTERED_NATIVE(SetActiveKey, "(JI)V"),
    REGISTERED_NATIVE(Dispose, "(J)V"),
    REGISTERED_NATIVE(CreateDefault, "(I)J"),
    REGISTERED_NATIVE(GetParameterFloat, "(JI)F"),
    REGISTERED_NATIVE(SetParameterFloat, "(JIF)Z"),
    REGISTERED_NATIVE(GetParameterBuffer, "(JI)[B"),
    REGISTERED_NATIVE(SetParameterBuffer, "(JI[B)Z"),
    REGISTERED_NATIVE(AppendPointToParameterBuffer, "(JIFF)V"),
    REGISTERED_NATIVE(GetParameterString, "(JI)Ljava/lang/String;"),
    REGISTERED_NATIVE(SetParameterString, "(JILjava/lang/String;)Z"),
    REGISTERED_NATIVE(AddSubParameter, "(JJ)V"),
    REGISTERED_NATIVE(GetFloatParameterKeys, "(J)[I"),
    REGISTERED_NATIVE(GetBufferParameterKeys, "(J)[I"),
    REGISTERED_NATIVE(GetStringParameterKeys, "(J)[I"),
    REGISTERED_NATIVE(HasFloatKey, "(JI)Z"),
    REGISTERED_NATIVE(HasStringKey, "(JI)Z"),
    REGISTERED_NATIVE(HasBufferKey, "(JI)Z"),
    REGISTERED_NATIVE(ActivatePreset, "(JII)V"),
    REGISTERED_NATIVE(ReleaseSubParameter, "(JJ)V"),
    REGISTERED_NATIVE(GetSubParameters, "(J)[J"),
};

}  // namespace

QUILLMARK_NATIVE(jint, NativeFilterParameter, nativeInitClass)(JNIEnv* env, jclass type) {
  if (env->RegisterNatives(type, kNatives, std::size(kNatives)) < 0) {
    LOG(FATAL) << "Registration Error: " << __FILE__;
  }
  return 1;
}

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
