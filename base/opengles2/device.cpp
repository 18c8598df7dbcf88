#include "base/opengles2/device.h"

#include "base/opengles2/gl.h"

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

int max_texture_size = 0;

}  // namespace

int GetMaxTextureSize() {
  if (max_texture_size == 0) glGetIntegerv(GL_MAX_TEXTURE_SIZE, &max_texture_size);
  return max_texture_size;
}

void SetMaxTextureSizeForTesting(int size) { max_texture_size = size; }

}  // namespace brisel_mobile_tamm::base::opengles2
