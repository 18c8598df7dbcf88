#include "base/opengles2/device.h"

#include <gtest/gtest.h>

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

TEST(Device, KnowsTheVendorByTheRenderer) {
  EXPECT_EQ(GpuVendorOf("Adreno (TM) 330"), GpuVendor::kAdreno);
  EXPECT_EQ(GpuVendorOf("ARM MALI-T880"), GpuVendor::kMali);
  EXPECT_EQ(GpuVendorOf("PowerVR Rogue"), GpuVendor::kPowerVr);
  EXPECT_EQ(GpuVendorOf("llvmpipe"), GpuVendor::kOther);
  EXPECT_EQ(GpuVendorOf(nullptr), GpuVendor::kOther);
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::opengles2
