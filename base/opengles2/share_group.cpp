#include "base/opengles2/share_group.h"

#include <atomic>

namespace brisel_mobile_tamm::base::opengles2 {
namespace {
std::atomic<int> last_number{0};
}

ShareGroup::ShareGroup()
    : text_("// share group " + std::to_string(++last_number)), mark_(glCreateShader(GL_VERTEX_SHADER)) {
  const char* text = text_.c_str();
  glShaderSource(mark_, 1, &text, nullptr);
}

bool ShareGroup::HasCurrent() const {
  char text[32] = "";
  if (glIsShader(mark_)) glGetShaderSource(mark_, sizeof text, nullptr, text);
  return text == text_;
}

}  // namespace brisel_mobile_tamm::base::opengles2
