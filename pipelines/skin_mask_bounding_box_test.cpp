/*
 * Checks the box around a face's skin mask against worked values: for level, swapped and upright
 * pairs of eyes, at the image's edges and without an image. Box makes the call and hands back the
 * numbers written.
 */
#include "pipelines/skin_mask_bounding_box.h"

#include <gmock/gmock.h>

#include "pipelines/picture_testing.h"

namespace {

using testing::ElementsAre;

struct Face {
  float x1, x2, y1, y2, left_eye_x, left_eye_y, right_eye_x, right_eye_y;
};

std::vector<int16_t> Box(int width, int height, const Face& face, int count = 4) {
  buffer_t image;
  image.extent[0] = width, image.extent[1] = height;
  Picture<int16_t> box(count);
  EXPECT_EQ(skin_mask_bounding_box(&image, face.x1, face.x2, face.y1, face.y2, face.left_eye_x, face.left_eye_y,
                                   face.right_eye_x, face.right_eye_y, &box),
            0);
  return box.elements;
}

TEST(SkinMaskBoundingBox, EnclosesTheEllipse) {
  const Face level = {100, 200, 100, 200, 120, 140, 180, 140};
  // The half axes are 106.1 across and 141.4 down. Rounded up and with a pixel added, they give
  // 150 - 107 - 1 = 42 and 150 - 142 - 1 = 7.
  EXPECT_THAT(Box(1000, 1000, level), ElementsAre(42, 258, 7, 293));
  // Entries past the fourth repeat it.
  EXPECT_THAT(Box(1000, 1000, level, 6), ElementsAre(42, 258, 7, 293, 293, 293));
  EXPECT_THAT(Box(1000, 1000, {100, 200, 100, 200, 180, 140, 120, 140}), ElementsAre(42, 258, 7, 293));
  EXPECT_THAT(Box(1000, 1000, {100, 200, 100, 200, 150, 180, 150, 120}), ElementsAre(7, 293, 42, 258));
}

TEST(SkinMaskBoundingBox, StaysInsideTheImage) {
  EXPECT_THAT(Box(1000, 1000, {0, 100, 0, 100, 20, 40, 80, 40}), ElementsAre(0, 158, 0, 193));
  // The left edge, 35050 - 108 = 34942, does not fit an int16_t and stops at 32767.
  EXPECT_THAT(Box(40000, 200, {35000, 35100, 50, 150, 35020, 90, 35080, 90}), ElementsAre(32767, 32767, 0, 199));
  EXPECT_THAT(Box(1000, 1000, {100, 200, 100, 200, 150, 140, 150, 140}), ElementsAre(0, 0, 0, 0));  // eyes on one point
}

TEST(SkinMaskBoundingBox, WantsAnImage) {
  Picture<int16_t> box(4);
  EXPECT_EQ(skin_mask_bounding_box(nullptr, 0, 0, 0, 0, 0, 0, 0, 0, &box), -12);
}

}  // namespace
