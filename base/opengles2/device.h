#pragma once

namespace brisel_mobile_tamm::base::opengles2 {

// The longest side of a texture. The driver is asked once; a context must be current then.
int GetMaxTextureSize();

// Pictures that exceed a texture are cut; tests do so with small ones. 0 asks the driver again.
void SetMaxTextureSizeForTesting(int size);

}  // namespace brisel_mobile_tamm::base::opengles2
