#include "base/opengles2/device.h"

#include "base/opengles2/gl.h"

namespace brisel_mobile_tamm::base::opengles2 {

int GetMaxTextureSize() {
  static int size = -1;
  if (size < 0) glGetIntegerv(GL_MAX_TEXTURE_SIZE, &size);
  return size;
}

}  // namespace brisel_mobile_tamm::base::opengles2
