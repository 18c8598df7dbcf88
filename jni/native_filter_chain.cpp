#include <iterator>

#include "base/port/logging.h"
#include "filtering/filterchain/filter_chain.h"
#include "jni/handle.h"
#include "jni/native_name.h"

// The natives of the Java class NativeFilterChain. The parameter sets stay Java's: the chain only borrows them.
namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {
namespace {

using filterchain::FilterChain;
using filterchain::FilterParameter;

jlong CreateFilterChain(JNIEnv* env, jclass, jlongArray handles) {
  auto* chain = new FilterChain;
  if (!handles) return ToHandle(chain);
  std::vector<jlong> parameters(env->GetArrayLength(handles));
  env->GetLongArrayRegion(handles, 0, static_cast<jsize>(parameters.size()), parameters.data());
  for (jlong handle : parameters) {
    if (handle) chain->AddFilterParameter(std::unique_ptr<FilterParameter>(FromHandle<FilterParameter>(handle)));
  }
  return ToHandle(chain);
}

jlongArray GetFilterList(JNIEnv* env, jclass, jlong handle) {
  std::vector<FilterParameter*> parameters;
  if (auto* chain = FromHandle<FilterChain>(handle)) {
    for (size_t i = 0; i < chain->size(); ++i) parameters.push_back(chain->node(i).parameter.get());
  }
  return ToHandles(env, parameters);
}

void Dispose(JNIEnv*, jclass, jlong handle) {
  auto* chain = FromHandle<FilterChain>(handle);
  if (!chain) return;
  for (size_t i = 0; i < chain->size(); ++i) chain->node(i).parameter.release();
  delete chain;
}

const JNINativeMethod kNatives[] = {
    REGISTERED_NATIVE(CreateFilterChain, "([J)J"),
    REGISTERED_NATIVE(GetFilterList, "(J)[J"),
    REGISTERED_NATIVE(Dispose, "(J)V"),
};

}  // namespace

QUILLMARK_NATIVE(jint, NativeFilterChain, nativeInitClass)(JNIEnv* env, jclass type) {
  if (env->RegisterNatives(type, kNatives, std::size(kNatives)) < 0) {
    LOG(FATAL) << "Registration Error: " << __FILE__;
  }
  return 1;
}

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
