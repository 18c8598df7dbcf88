/*
 * Checks that the mask tells texture from flat areas, and which picture sizes are accepted.
 */
#include "editing/auto_enhance/halide/fixed_size_structure_mask.h"

#include <gtest/gtest.h>

#include <cmath>

#include "pipelines/picture_testing.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

TEST(FixedSizeStructureMask, ShowsWhereThereIsTexture) {
  constexpr int kWidth = 1000, kHeight = 700;
  Picture<uint8_t> photo(kWidth, kHeight, 3), mask(kWidth, kHeight);
  for (int c = 0; c < 3; ++c) {
    for (int y = 0; y < kHeight; ++y) {
      // The right half is a wave of about 12.6 pixels between 68 and 188, the left half is flat.
      // The points tested lie 300 pixels from the border between them.
      for (int x = 0; x < kWidth; ++x) photo(x, y, c) = x < kWidth / 2 ? 128 : 128 + 60 * std::sin(x * 0.5f);
    }
  }
  ASSERT_TRUE(FixedSizeStructureMask(&photo, &mask));
  EXPECT_LT(mask(200, 350), 5);
  EXPECT_GT(mask(800, 350), 200);
}

TEST(FixedSizeStructureMask, TakesStripsButNoEmptyPictures) {
  // Scaled to a long side of 400, the short sides come to 0.67 and 2.67, about the lower limit of
  // 2.
  for (const auto& [width, height] : {std::pair(1200, 2), std::pair(8, 1200)}) {
    Picture<uint8_t> photo(width, height, 3), mask(width, height);
    EXPECT_TRUE(FixedSizeStructureMask(&photo, &mask)) << width;
  }
  Picture<uint8_t> empty(0, 10, 3), mask(0, 10);
  EXPECT_FALSE(FixedSizeStructureMask(&empty, &mask));
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
