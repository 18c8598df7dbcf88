#pragma once

namespace brisel_mobile_tamm::base::opengles2 {

// The longest side of a texture. The driver is asked once; a context must be current then.
int GetMaxTextureSize();

// Pictures that exceed a texture are cut; tests do so with small ones. 0 asks the driver again.
void SetMaxTextureSizeForTesting(int size);

enum class GpuVendor { kOther = 0, kAdreno = 1, kMali = 2, kPowerVr = 3 };

// By the name that a driver gives its renderer.
GpuVendor GpuVendorOf(const char* renderer);

// Of this device; asked once, too.
GpuVendor GetGpuVendor();

// Shaders differ by vendor; tests draw with all.
void SetGpuVendorForTesting(GpuVendor vendor);

}  // namespace brisel_mobile_tamm::base::opengles2
