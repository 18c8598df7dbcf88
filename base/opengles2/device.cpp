#include "base/opengles2/device.h"

#include <algorithm>
#include <cctype>
#include <string>

#include "base/opengles2/gl.h"

namespace brisel_mobile_tamm::base::opengles2 {
namespace {
int gpu_vendor = -1;
int max_texture_size = -1;
}  // namespace

GpuVendor GpuVendorOfRenderer(const char* renderer) {
  std::string name = renderer ? renderer : "";
  std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
  if (name.find("adreno") != std::string::npos) return kGpuAdreno;
  if (name.find("mali") != std::string::npos) return kGpuMali;
  if (name.find("powervr") != std::string::npos) return kGpuPowerVR;
  return kGpuOther;
}

GpuVendor GetGpuVendor() {
  if (gpu_vendor < 0) gpu_vendor = GpuVendorOfRenderer(reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
  return static_cast<GpuVendor>(gpu_vendor);
}

int GetMaxTextureSize() {
  if (max_texture_size < 0) glGetIntegerv(GL_MAX_TEXTURE_SIZE, &max_texture_size);
  return max_texture_size;
}

void SetMaxTextureSizeForTesting(int size) {
  max_texture_size = size;
}
void SetGpuVendorForTesting(int vendor) {
  gpu_vendor = vendor;
}

}  // namespace brisel_mobile_tamm::base::opengles2
