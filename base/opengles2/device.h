#pragma once

namespace brisel_mobile_tamm::base::opengles2 {

// The longest side of a texture. The driver is asked once; a context must be current then.
int GetMaxTextureSize();

// For what only very large pictures would show; -1 asks the driver again.
void SetMaxTextureSizeForTesting(int size);

}  // namespace brisel_mobile_tamm::base::opengles2
