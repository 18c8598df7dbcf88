#include "pipelines/normalize_filter.h"

#include <gmock/gmock.h>

#include "pipelines/picture_testing.h"

namespace {

using testing::ElementsAre;

TEST(NormalizeFilter, StretchesEachChannel) {
  Picture<uint8_t> image(3, 1, 3);
  const uint8_t values[] = {10, 130, 250, /**/ 100, 103, 107, /**/ 9, 9, 9};
  std::copy(std::begin(values), std::end(values), image.elements.begin());
  ASSERT_EQ(normalize_filter(&image, &image), 0);  // in place
  // 254, because 255 / 7 is rounded down.
  EXPECT_THAT(image.elements, ElementsAre(0, 127, 255, 0, 109, 254, 0, 0, 0));
}

TEST(NormalizeFilter, APartFollowsTheWholeInput) {
  Picture<uint8_t> input(70, 50), part(1);
  input(0, 49) = 200;
  input(69, 0) = 100;
  part.min[0] = 69;
  ASSERT_EQ(normalize_filter(&input, &part), 0);
  EXPECT_EQ(part.elements[0], 127);
  input.min[0] = 1;
  EXPECT_EQ(normalize_filter(&input, &part), -4);
}

}  // namespace
