#pragma once

#include <jni.h>

// The native of a Java class of the editor, exported under the name that the Java VM looks for.
#define QUILLMARK_NATIVE(type, java_class, method) \
  extern "C" JNIEXPORT type JNICALL Java_com_vendra_android_libraries_quillmark_core_##java_class##_##method

// An entry of RegisterNatives: the Java method has the function's name behind "native".
#define REGISTERED_NATIVE(name, signature) \
  { const_cast<char*>("native" #name), const_cast<char*>(signature), reinterpret_cast<void*>(&name) }
