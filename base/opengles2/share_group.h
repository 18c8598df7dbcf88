#pragma once

#include <string>

#include "base/opengles2/gl.h"

namespace brisel_mobile_tamm::base::opengles2 {

// The contexts in which names of textures and programs stand for the same things as in the one that is current when
// this is made. The handle of a context can't tell that: EGL gives those of dead contexts out again.
class ShareGroup {
 public:
  ShareGroup();
  ~ShareGroup() { glDeleteShader(mark_); }
  ShareGroup(const ShareGroup&) = delete;
  ShareGroup& operator=(const ShareGroup&) = delete;

  // Whether the current context is one of them.
  bool HasCurrent() const;

 private:
  const std::string text_;
  const GLuint mark_;  // a shader that has this text: no other has, and GL gives it back
};

}  // namespace brisel_mobile_tamm::base::opengles2
