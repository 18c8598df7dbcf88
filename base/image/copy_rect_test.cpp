#include "base/image/copy_rect.h"

#include <gtest/gtest.h>

#include "base/image/image_testing.h"

namespace brisel_mobile_tamm::base::image {
namespace {

TEST(CopyRect, CopiesOnlyWhatLiesInsideBothImages) {
  const Image source = MakeImage(6, 5, Noise), blank = MakeImage(4, 4, [](int, int) { return 7; });
  const struct {
    PixelRect rect;
    int x, y;
    bool fits;
  } cases[] = {{{1, 2, 3, 2}, 1, 2, true},  {{1, 2, 3, 2}, 2, 2, false},  {{1, 2, 3, 2}, 1, -1, false},
               {{4, 2, 3, 2}, 0, 0, false}, {{-1, 0, 2, 2}, 0, 0, false}, {{0, 0, 0, 2}, 0, 0, false}};
  for (const auto& c : cases) {
    const Image target = blank->Clone();
    EXPECT_EQ(CopyRect(*source, c.rect, c.x, c.y, target.get()), c.fits) << c.rect.x << " to " << c.x;
    ExpectPixels(*target, 4, 4, [&](int x, int y) {
      return c.fits && x >= c.x && y >= c.y ? Noise(x - c.x + c.rect.x, y - c.y + c.rect.y) : 7;
    });
  }
  EXPECT_FALSE(CopyIntoRegion(*source, 0, 0, blank.get()));
  EXPECT_FALSE(CopyRect(ImageDataWrapper(4, 4, ImageDataType_Red8), {0, 0, 1, 1}, 0, 0, blank.get()));

  FillChannel({1, 1, 3, 2}, 2, 9, blank.get());
  ExpectPixels(*blank, 4, 4, [](int x, int y) { return x >= 1 && (y == 1 || y == 2) ? 0x90007 : 7; });
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image
