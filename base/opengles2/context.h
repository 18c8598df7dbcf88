#pragma once

#include <memory>

namespace brisel_mobile_tamm::base::opengles2 {

// A GL context. Each platform has an implementation of its own, such as context_egl.cpp.
class Context {
 public:
  // A context of our own that shares textures with the one that is current, if any. It is current afterwards, with
  // blending, tests and dithering off and tightly packed pixel rows. Check IsValid: failures are only logged.
  static std::unique_ptr<Context> Create();

  // A view of the context that is current now; it owns nothing.
  static std::unique_ptr<Context> GetCurrent();

  virtual ~Context() = default;
  virtual bool MakeCurrent() = 0;
  virtual void ReleaseCurrent() = 0;  // does nothing unless it is current
  virtual bool IsCurrent() const = 0;
  virtual bool IsValid() const = 0;
};

// How an implementation makes what Context::Create and Context::GetCurrent answer. It registers itself when the library
// is loaded; the last one counts.
using ContextMaker = std::unique_ptr<Context> (*)();
bool RegisterContextImplementation(const char* name, ContextMaker creator, ContextMaker getter);

// Puts the caller's context back at the end of a scope that makes others current.
class ScopedContextRestorer {
 public:
  ScopedContextRestorer() : context_(Context::GetCurrent()) {}
  ~ScopedContextRestorer() {
    if (context_->IsValid()) {
      context_->MakeCurrent();
    } else {
      Context::GetCurrent()->ReleaseCurrent();
    }
  }
  ScopedContextRestorer(const ScopedContextRestorer&) = delete;
  ScopedContextRestorer& operator=(const ScopedContextRestorer&) = delete;

 private:
  const std::unique_ptr<Context> context_;
};

}  // namespace brisel_mobile_tamm::base::opengles2
