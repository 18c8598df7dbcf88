#include "editing/filters/halide/face_skin_color_util.h"

#include <gtest/gtest.h>

#include "pipelines/picture_testing.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

constexpr int kWidth = 300, kHeight = 200;

void AddFace(int left, int top, int right, int bottom, Faces* faces) {
  auto* box = faces->Add()->mutable_bounding_box();
  box->mutable_top_left()->set_x(left);
  box->mutable_top_left()->set_y(top);
  box->mutable_bottom_right()->set_x(right);
  box->mutable_bottom_right()->set_y(bottom);
}

TEST(FaceSkinColor, IsThatOfTheFacesMiddle) {
  constexpr uint8_t kMeasured[] = {200, 150, 120}, kElse[] = {220, 180, 160};  // both are skin
  Picture<uint8_t> photo(kWidth, kHeight, 3);
  for (int y = 0; y < kHeight; ++y) {
    for (int x = 0; x < kWidth; ++x) {
      const bool measured = x > 113 && x < 188 && y > 50 && y < 180;
      for (int c = 0; c < 3; ++c) photo(x, y, c) = (measured ? kMeasured : kElse)[c];
    }
  }
  Faces faces;
  AddFace(100, 50, 200, 180, &faces);
  brisel_editing_auto_enhance::SkinColorAnalysisResults results;
  results.add_skin_color_statistics();  // of an earlier run
  ASSERT_TRUE(ComputeFaceSkinColor(&photo, faces, &results));
  ASSERT_EQ(results.skin_color_statistics_size(), 1);
  const auto& skin = results.skin_color_statistics(0);
  EXPECT_TRUE(skin.valid());
  EXPECT_FLOAT_EQ(skin.result_0(), 200 / 255.0f);
  EXPECT_FLOAT_EQ(skin.result_2(), 120 / 255.0f);
  EXPECT_NEAR(skin.hue_mean(), 0.125f, 1e-4f);
  EXPECT_NEAR(skin.saturation_mean(), 0.4f, 1e-4f);
  EXPECT_NEAR(skin.value_mean(), 200 / 255.0f, 1e-4f);
  EXPECT_NEAR(skin.value_standard_deviation(), 0, 1e-4f);
}

TEST(FaceSkinColor, IsUnknownWithoutSkin) {
  Picture<uint8_t> photo(kWidth, kHeight, 3);
  std::fill(photo.elements.begin(), photo.elements.end(), 128);
  constexpr int kFar = 2'000'000'000;
  Faces faces;
  AddFace(100, 50, 200, 180, &faces);
  AddFace(100, 50, 101, 180, &faces);
  AddFace(100, 50, 200, 51, &faces);
  AddFace(200, 180, 100, 50, &faces);
  AddFace(-100, 50, 13, 180, &faces);  // up to column 3
  AddFace(400, 50, 500, 180, &faces);
  AddFace(-kFar, -kFar, kFar, kFar, &faces);
  brisel_editing_auto_enhance::SkinColorAnalysisResults results;
  ASSERT_TRUE(ComputeFaceSkinColor(&photo, faces, &results));
  ASSERT_EQ(results.skin_color_statistics_size(), faces.size());
  for (const auto& skin : results.skin_color_statistics()) {
    EXPECT_FALSE(skin.valid());
    EXPECT_FALSE(skin.has_hue_mean());
  }
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
