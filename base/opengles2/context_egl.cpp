#include <EGL/egl.h>

#include "base/opengles2/context.h"
#include "base/opengles2/gl.h"
#include "base/port/logging.h"
#include "base/strings/string_printf.h"

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

void LogFailure(const char* call) { LOG(ERROR) << StringPrintf("Context_EGL::%s failed (%d)", call, eglGetError()); }

class Context_EGL : public Context {
 public:
  Context_EGL(EGLDisplay display, EGLSurface surface, EGLContext context, bool wraps_current)
      : display_(display), surface_(surface), context_(context), wraps_current_(wraps_current) {}

  ~Context_EGL() override {
    if (wraps_current_) return;
    Context_EGL::ReleaseCurrent();
    if (surface_ != EGL_NO_SURFACE) eglDestroySurface(display_, surface_);
    if (context_ != EGL_NO_CONTEXT) eglDestroyContext(display_, context_);
  }

  bool MakeCurrent() override {
    if (eglMakeCurrent(display_, surface_, surface_, context_) == EGL_TRUE) return true;
    LogFailure("eglMakeCurrent");
    return false;
  }

  void ReleaseCurrent() override {
    if (IsValid() && IsCurrent()) eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
  }

  bool IsCurrent() const override { return context_ == eglGetCurrentContext(); }
  bool IsValid() const override { return context_ != EGL_NO_CONTEXT; }

 private:
  const EGLDisplay display_;
  const EGLSurface surface_;
  const EGLContext context_;
  const bool wraps_current_;
};

EGLDisplay InitializedDisplay() {
  EGLDisplay display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
  if (display == EGL_NO_DISPLAY) LOG(ERROR) << "Context_EGL::eglGetDisplay failed (EGL_NO_DISPLAY)";
  if (eglInitialize(display, nullptr, nullptr) != EGL_TRUE) LogFailure("eglInitialize");
  return display;
}

EGLConfig ChooseConfig(EGLDisplay display) {
  const EGLint attributes[] = {EGL_SURFACE_TYPE,
                               EGL_PBUFFER_BIT,
                               EGL_RED_SIZE,
                               8,
                               EGL_GREEN_SIZE,
                               8,
                               EGL_BLUE_SIZE,
                               8,
                               EGL_ALPHA_SIZE,
                               8,
                               EGL_DEPTH_SIZE,
                               0,
                               EGL_STENCIL_SIZE,
                               0,
                               EGL_RENDERABLE_TYPE,
                               EGL_OPENGL_ES2_BIT,
                               EGL_NONE};
  EGLConfig config = nullptr;
  EGLint count = 0;
  if (eglChooseConfig(display, attributes, &config, 1, &count) != EGL_TRUE || count < 1) {
    LOG(ERROR) << StringPrintf("Context_EGL::eglChooseConfig failed (%d num_config:%d)", eglGetError(), count);
  }
  return config;
}

void SetDefaultState() {
  for (GLenum capability : {GL_CULL_FACE, GL_BLEND, GL_DITHER, GL_STENCIL_TEST, GL_DEPTH_TEST, GL_SCISSOR_TEST}) {
    glDisable(capability);
  }
  glClearColor(0, 0, 0, 1);
  glDepthMask(GL_FALSE);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

std::unique_ptr<Context> CreateContext() {
  const EGLContext shared = eglGetCurrentContext();
  const EGLDisplay display = InitializedDisplay();
  const EGLConfig config = ChooseConfig(display);

  // Nothing is drawn into it: all drawing goes to framebuffers.
  const EGLint surface_attributes[] = {EGL_WIDTH, 64, EGL_HEIGHT, 64, EGL_NONE};
  const EGLSurface surface = eglCreatePbufferSurface(display, config, surface_attributes);
  if (surface == EGL_NO_SURFACE) LogFailure("eglGetCurrentSurface");  // the text that people search for

  const EGLint context_attributes[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
  const EGLContext context = eglCreateContext(display, config, shared, context_attributes);
  if (context == EGL_NO_CONTEXT) LogFailure("eglCreateContext");

  auto created = std::make_unique<Context_EGL>(display, surface, context, false);
  if (created->IsValid() && created->MakeCurrent()) SetDefaultState();
  return created;
}

std::unique_ptr<Context> GetCurrentContext() {
  return std::make_unique<Context_EGL>(eglGetCurrentDisplay(), eglGetCurrentSurface(EGL_DRAW), eglGetCurrentContext(),
                                       true);
}

[[maybe_unused]] const bool is_registered =
    RegisterContextImplementation("Context_EGL", CreateContext, GetCurrentContext);

}  // namespace

}  // namespace brisel_mobile_tamm::base::opengles2
