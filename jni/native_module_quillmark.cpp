#include <HalideRuntime.h>
#include <jni.h>

extern "C" JNIEXPORT jint JNI_OnLoad(JavaVM*, void*) { return JNI_VERSION_1_6; }

// The pipelines start threads, which would outlive their code.
extern "C" JNIEXPORT void JNI_OnUnload(JavaVM*, void*) { halide_shutdown_thread_pool(); }
