#include <gtest/gtest.h>

#include "filtering/filter/filter_testing.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using CropFilter = FilterTest;

enum Key { kLeft = 43, kRight = 44 };

TEST_F(CropFilter, CutsImagesInMemory) {
  const auto filter = Create(FilterType::kCrop);
  const auto parameter = DefaultsOf(FilterType::kCrop);
  const auto cropped = [&](float left, float right) {
    parameter->SetParameterFloat(kLeft, left);
    parameter->SetParameterFloat(kRight, right);
    filter->PrepareOffscreen(*parameter, ContextOf(kWidth, kHeight));
    base::image::ImageDataWrapper image(kWidth, kHeight);
    const bool is_cropped = filter->ApplyToImage(&image);
    return std::pair(is_cropped, image.width());
  };
  EXPECT_EQ(cropped(0, 1), std::pair(true, kWidth));
  EXPECT_EQ(cropped(0.5f, 0.75f), std::pair(true, 75));
  EXPECT_EQ(cropped(0.5f, 0.51f), std::pair(true, 32));        // at least that
  EXPECT_EQ(cropped(0.95f, 0.96f), std::pair(false, kWidth));  // no room for it
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
