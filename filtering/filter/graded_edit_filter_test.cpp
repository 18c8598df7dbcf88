#include <gtest/gtest.h>

#include <cmath>

#include "base/opengles2/device.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/filter_testing.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::Pixels;

class GradedEdit : public testing::Test {
 protected:
  GradedEdit() {
    for (int i = 0; i < kWidth * kHeight; ++i) {
      const double x = i % kWidth, y = i / kWidth;
      const uint8_t level = std::lround(128 + 70 * std::sin(x * 0.05) + 50 * std::cos(y * 0.07));
      photo_.insert(photo_.end(), {level, level, level, 255});
    }
  }

  std::unique_ptr<ApplicationIF> MakeHost() {
    return std::make_unique<HostWithPictures>(
        std::make_unique<base::image::ImageDataWrapper>(photo_.data(), kWidth, kHeight, 4 * kWidth, 0, false));
  }

  Pixels DrawPhoto(EmptyFilter* filter, int black_point = 50) {
    const auto parameter = FilterRegistry::GetInstance().GetDescriptor(100)->CreateDefaultParameter();
    parameter->SetParameterInt(652, black_point);
    return Draw(filter, *parameter, photo_, kWidth, kHeight);
  }

  // By a filter and a host that have drawn nothing yet.
  Pixels DrawAfresh(int black_point = 50) {
    const auto host = MakeHost();
    return DrawPhoto(FilterRegistry::GetInstance().CreateOffscreenFilter(100, host.get()).get(), black_point);
  }

  static constexpr int kWidth = 100, kHeight = 90;
  base::opengles2::GlForTesting gl_;
  Pixels photo_;
};

TEST_F(GradedEdit, CutsToneMapsThatNoTextureHolds) {
  const Pixels whole = DrawAfresh();
  EXPECT_NE(whole, photo_);
  for (const int size : {95, 60}) {  // two textures, four textures
    base::opengles2::SetMaxTextureSizeForTesting(size);
    EXPECT_LE(base::opengles2::LargestDifference(DrawAfresh(), whole), 2) << size;
  }
  base::opengles2::SetMaxTextureSizeForTesting(0);
}

TEST_F(GradedEdit, PreviewsFollowTheSliders) {
  const Pixels lighter = DrawAfresh(100), darker = DrawAfresh(0);
  EXPECT_NE(lighter, darker);
  for (const int mode : {kRenderScalePreview, kRenderScaleSmall}) {
    SetRenderScaleMode(mode);
    const auto host = MakeHost();
    const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(100, host.get());
    EXPECT_EQ(DrawPhoto(filter.get(), 100), lighter);
    EXPECT_EQ(DrawPhoto(filter.get(), 0), darker);
    EXPECT_EQ(DrawPhoto(filter.get(), 100), lighter);
  }
  ResetRenderScaleMode();
}

TEST_F(GradedEdit, KeepsBlackBlack) {
  for (int i = 0; i < kWidth * kHeight; ++i) {
    if (i % kWidth < 50) std::fill_n(&photo_[4 * i], 3, 2 + i % 3);
  }
  const Pixels drawn = DrawAfresh();
  for (int x = 0; x < 50; ++x) ASSERT_LE(drawn[(45 * kWidth + x) * 4], 8) << x;
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
