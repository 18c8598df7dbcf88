#include <HalideRuntime.h>
#include <jni.h>

#include "base/port/logging.h"
#include "editing/auto_enhance/halide/auto_enhance.h"

using brisel_editing_auto_enhance_halide::AutoEnhance;

extern "C" JNIEXPORT jint JNI_OnLoad(JavaVM*, void*) {
  // All else works without it.
  if (!AutoEnhance::StaticInitialize()) LOG(ERROR) << "AutoEnhance::StaticInitialize failed";
  return JNI_VERSION_1_6;
}

extern "C" JNIEXPORT void JNI_OnUnload(JavaVM*, void*) {
  halide_shutdown_thread_pool();  // its threads would outlive their code
  AutoEnhance::StaticFinalize();
}
