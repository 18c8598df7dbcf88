#include "base/opengles2/device.h"

#include <algorithm>
#include <atomic>
#include <cctype>
#include <optional>
#include <string>

#include "base/opengles2/gl.h"

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

// Of the one GPU, whichever thread asks first.
std::atomic<int> max_texture_size{0};
std::atomic<std::optional<GpuVendor>> gpu_vendor;

}  // namespace

int GetMaxTextureSize() {
  int size = max_texture_size;
  if (size == 0) {
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &size);
    max_texture_size = size;
  }
  return size;
}

void SetMaxTextureSizeForTesting(int size) { max_texture_size = size; }

GpuVendor GpuVendorOf(const char* renderer) {
  std::string name = renderer ? renderer : "";
  std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
  if (name.find("adreno") != std::string::npos) return GpuVendor::kAdreno;
  if (name.find("mali") != std::string::npos) return GpuVendor::kMali;
  if (name.find("powervr") != std::string::npos) return GpuVendor::kPowerVr;
  return GpuVendor::kOther;
}

GpuVendor GetGpuVendor() {
  std::optional<GpuVendor> vendor = gpu_vendor;
  if (!vendor) gpu_vendor = vendor = GpuVendorOf(reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
  return *vendor;
}

void SetGpuVendorForTesting(GpuVendor vendor) { gpu_vendor = vendor; }

}  // namespace brisel_mobile_tamm::base::opengles2
