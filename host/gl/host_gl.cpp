/*
 * Gives Java a bare OpenGL ES 2 context without a window, and small tools to draw, read back and
 * provoke errors in it. createContext comes first, as it sets the display and the surface that the
 * other EGL calls share. After that makeCurrent has to run on the thread that is to use GL, since
 * what GL does goes to the current context. Textures, programs and the framebuffer stay bound
 * after the functions that make them, and later calls build on that.
 */
#define EGL_EGLEXT_PROTOTYPES
#define GL_GLEXT_PROTOTYPES
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <jni.h>
#include <stdlib.h>

#include <string>
#include <vector>

#include "platform/linux/log_lines.h"

// The JVM finds native methods by this form of name, so each one has to match a method of the
// class HostGl in the package host.
#define NATIVE(type, method) extern "C" JNIEXPORT type JNICALL Java_host_HostGl_##method

namespace {

// Set by createContext and shared by all contexts; another call replaces the surface.
EGLDisplay display = EGL_NO_DISPLAY;
EGLSurface surface = EGL_NO_SURFACE;

// Leaves the texture bound, which the callers need to fill it. Without mipmaps, ES 2 takes sizes
// that aren't powers of two only with clamping and a plain filter, and external textures have the
// same limits.
GLuint NewTexture(GLenum target) {
  GLuint texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(target, texture);
  glTexParameteri(target, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(target, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(target, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(target, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  return texture;
}

}  // namespace

NATIVE(jlong, createContext)(JNIEnv*, jclass) {
  // Comes before eglGetDisplay, which chooses the platform. The 0 keeps a value that the
  // environment sets already.
  setenv("EGL_PLATFORM", "surfaceless", 0);
  display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
  if (!eglInitialize(display, nullptr, nullptr)) return 0;
  const EGLint attributes[] = {
      EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT, EGL_RED_SIZE, 8, EGL_ALPHA_SIZE, 8,
      EGL_NONE};
  EGLConfig config = nullptr;
  EGLint count = 0;
  eglChooseConfig(display, attributes, &config, 1, &count);
  // The surface only lets the context become current; bindTarget supplies a framebuffer of the
  // wanted size to draw into.
  const EGLint size[] = {EGL_WIDTH, 64, EGL_HEIGHT, 64, EGL_NONE};
  surface = eglCreatePbufferSurface(display, config, size);
  const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
  return reinterpret_cast<jlong>(eglCreateContext(display, config, EGL_NO_CONTEXT, version));
}

NATIVE(jboolean, makeCurrent)(JNIEnv*, jclass, jlong context) {
  // Context 0 releases the current one, and EGL then demands that there be no surfaces either.
  const EGLSurface drawn = context ? surface : EGL_NO_SURFACE;
  return eglMakeCurrent(display, drawn, drawn, reinterpret_cast<EGLContext>(context));
}

NATIVE(jlong, currentContext)(JNIEnv*, jclass) { return reinterpret_cast<jlong>(eglGetCurrentContext()); }

NATIVE(void, destroyContext)(JNIEnv*, jclass, jlong context) {
  eglDestroyContext(display, reinterpret_cast<EGLContext>(context));
}

NATIVE(jint, takeError)(JNIEnv*, jclass) { return glGetError(); }

// GL_NONE can't be enabled, so GL records GL_INVALID_ENUM, which the next takeError returns and
// clears if no error was waiting before.
NATIVE(void, makeError)(JNIEnv*, jclass) { glEnable(GL_NONE); }

NATIVE(void, bindTarget)(JNIEnv*, jclass, jint width, jint height) {
  const GLuint texture = NewTexture(GL_TEXTURE_2D);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  GLuint framebuffer = 0;
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  // The framebuffer stays bound: fillTarget draws into it and readTarget reads from it.
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
}

NATIVE(jbyteArray, readTarget)(JNIEnv* env, jclass, jint width, jint height) {
  std::vector<jbyte> row(width * 4);
  const jbyteArray pixels = env->NewByteArray(width * height * 4);
  for (int y = 0; y < height; ++y) {
    // GL counts rows from the bottom, the array from the top: with height 4, row 0 of the array is
    // row 3 of GL. Rows of four-byte pixels also suit the default pack alignment.
    glReadPixels(0, height - 1 - y, width, 1, GL_RGBA, GL_UNSIGNED_BYTE, row.data());
    env->SetByteArrayRegion(pixels, y * width * 4, width * 4, row.data());
  }
  return pixels;
}

NATIVE(jint, createTexture)(JNIEnv* env, jclass, jint width, jint height, jbyteArray rgba) {
  std::vector<jbyte> pixels(width * height * 4);
  env->GetByteArrayRegion(rgba, 0, static_cast<jsize>(pixels.size()), pixels.data());
  const GLuint texture = NewTexture(GL_TEXTURE_2D);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return texture;
}

NATIVE(jboolean, isTexture)(JNIEnv*, jclass, jint texture) { return glIsTexture(texture); }

NATIVE(jint, createProgram)(JNIEnv*, jclass) {
  const GLuint program = glCreateProgram();
  const auto attach = [program](GLenum type, const char* text) {
    const GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    // An attached shader is only marked here, and goes away with the program.
    glDeleteShader(shader);
  };
  attach(GL_VERTEX_SHADER, "attribute vec2 corner; void main() { gl_Position = vec4(corner, 0, 1); }");
  attach(GL_FRAGMENT_SHADER, "void main() { gl_FragColor = vec4(1, 0, 0, 1); }");
  glLinkProgram(program);
  return program;
}

NATIVE(void, fillTarget)(JNIEnv*, jclass, jint program) {
  // No buffer is used, so GL keeps this address and reads the corners when it draws. They are
  // static because the attribute stays enabled and points here after the return. As a strip, the
  // four corners make two triangles over the whole viewport.
  static const GLfloat corners[] = {-1, -1, 1, -1, -1, 1, 1, 1};
  glUseProgram(program);
  const GLint corner = glGetAttribLocation(program, "corner");
  glEnableVertexAttribArray(corner);
  glVertexAttribPointer(corner, 2, GL_FLOAT, GL_FALSE, 0, corners);
  glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
}

NATIVE(jint, createExternalTexture)(JNIEnv* env, jclass type, jint width, jint height, jbyteArray rgba) {
  const GLuint plain = Java_host_HostGl_createTexture(env, type, width, height, rgba);
  const auto create_image = reinterpret_cast<PFNEGLCREATEIMAGEKHRPROC>(eglGetProcAddress("eglCreateImageKHR"));
  const auto target_image =
      reinterpret_cast<PFNGLEGLIMAGETARGETTEXTURE2DOESPROC>(eglGetProcAddress("glEGLImageTargetTexture2DOES"));
  // The image shares the storage of the plain texture, and the external texture below is bound to
  // that image, so both show the same pixels. The plain texture has to be complete by now, and the
  // context that made it current.
  const EGLImageKHR image = create_image(display, eglGetCurrentContext(), EGL_GL_TEXTURE_2D_KHR,
                                         reinterpret_cast<EGLClientBuffer>(static_cast<uintptr_t>(plain)), nullptr);
  const GLuint texture = NewTexture(GL_TEXTURE_EXTERNAL_OES);
  target_image(GL_TEXTURE_EXTERNAL_OES, image);
  return texture;
}

NATIVE(jobjectArray, takeLog)(JNIEnv* env, jclass) {
  const std::vector<std::string> lines = TakeLogLines();
  const jobjectArray array =
      env->NewObjectArray(static_cast<jsize>(lines.size()), env->FindClass("java/lang/String"), nullptr);
  for (size_t i = 0; i < lines.size(); ++i) {
    const jstring line = env->NewStringUTF(lines[i].c_str());
    env->SetObjectArrayElement(array, static_cast<jsize>(i), line);
    // Dropped at once, so that a long log doesn't fill the table of local references.
    env->DeleteLocalRef(line);
  }
  return array;
}
