#pragma once

namespace brisel_mobile_tamm::base::opengles2 {

// The longest side of a texture. The driver is asked once; a context must be current then.
int GetMaxTextureSize();

}  // namespace brisel_mobile_tamm::base::opengles2
