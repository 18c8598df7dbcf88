#include <gtest/gtest.h>

#include <cmath>

#include "base/opengles2/device.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/filter_testing.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::Pixels;

TEST(GradedEdit, CutsToneMapsThatNoTextureHolds) {
  base::opengles2::GlForTesting gl;
  constexpr int kWidth = 100, kHeight = 90;
  Pixels photo;
  for (int i = 0; i < kWidth * kHeight; ++i) {
    const double x = i % kWidth, y = i / kWidth;
    const uint8_t level = std::lround(128 + 70 * std::sin(x * 0.05) + 50 * std::cos(y * 0.07));
    photo.insert(photo.end(), {level, level, level, 255});
  }
  const auto parameter = FilterRegistry::GetInstance().GetDescriptor(100)->CreateDefaultParameter();
  const auto draw = [&](int max_texture_size) {
    base::opengles2::SetMaxTextureSizeForTesting(max_texture_size);
    HostWithPictures host(
        std::make_unique<base::image::ImageDataWrapper>(photo.data(), kWidth, kHeight, 4 * kWidth, 0, false));
    const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(100, &host);
    const Pixels drawn = Draw(filter.get(), *parameter, photo, kWidth, kHeight);
    base::opengles2::SetMaxTextureSizeForTesting(0);
    return drawn;
  };
  const Pixels whole = draw(0);
  EXPECT_NE(whole, photo);
  for (const int size : {95, 60}) {  // two textures, four textures
    const Pixels cut = draw(size);
    for (size_t i = 0; i < whole.size(); ++i) ASSERT_NEAR(cut[i], whole[i], 2) << size << ": " << i / 4 % kWidth;
  }
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
