#pragma once

namespace brisel_mobile_tamm::base::opengles2 {

enum GpuVendor { kGpuOther = 0, kGpuAdreno = 1, kGpuMali = 2, kGpuPowerVR = 3 };

// Both ask the driver once; a context must be current then.
GpuVendor GetGpuVendor();
int GetMaxTextureSize();

GpuVendor GpuVendorOfRenderer(const char* renderer);

// For what only large pictures or other devices would show; -1 asks the driver again.
void SetMaxTextureSizeForTesting(int size);
void SetGpuVendorForTesting(int vendor);

}  // namespace brisel_mobile_tamm::base::opengles2
