#pragma once

#include <jni.h>

#include <cstdint>
#include <vector>

namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {

// Java holds our objects as their addresses, all 64 bits of them; 0 is none.
template <class Object>
Object* FromHandle(jlong handle) {
  return reinterpret_cast<Object*>(static_cast<intptr_t>(handle));
}

inline jlong ToHandle(const void* object) { return reinterpret_cast<intptr_t>(object); }

template <class Object>
jlongArray ToHandles(JNIEnv* env, const std::vector<Object*>& objects) {
  std::vector<jlong> handles;
  for (const Object* object : objects) handles.push_back(ToHandle(object));
  const jlongArray array = env->NewLongArray(static_cast<jsize>(handles.size()));
  env->SetLongArrayRegion(array, 0, static_cast<jsize>(handles.size()), handles.data());
  return array;
}

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
