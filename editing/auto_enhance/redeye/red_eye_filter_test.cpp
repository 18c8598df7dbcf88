/*
 * The filter runs on a drawn photo with one eye in each half, and the result is compared pixel by
 * pixel with a second drawing of the same photo. The cases cover the correction itself, in place
 * and between two layouts, then boxes that must change nothing yet succeed, boxes that must fail
 * the whole call, and boxes that stick out of the photo.
 */
#include "editing/auto_enhance/redeye/red_eye_filter.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>
#include <vector>

#include "editing/auto_enhance/halide/aligned_image_buffer.h"
#include "editing/auto_enhance/redeye/drawn_eye_testing.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using brisel_editing_auto_enhance::RedeyeFilterInternalParams;
using redeye::Color;
using redeye::kDarkPupil;
using redeye::kRedPupil;

// The eyes stay apart and inside the photo: columns 35 to 285 and 355 to 605, rows 25 to 275.
constexpr int kWidth = 640, kHeight = 300, kHalfEye = 125;
constexpr int kLeft = 160, kRight = 480, kMiddle = 150;  // where the eyes are

struct Box {
  float x_min, y_min, x_max, y_max;
};
// Corners are fractions of the photo, as the filter takes them. For the left eye x runs from 35 /
// 640 = 0.055 to 285 / 640 = 0.445; x is a float, so the division keeps its fraction.
Box EyeAt(float x) {
  return {(x - kHalfEye) / kWidth, float{kMiddle - kHalfEye} / kHeight, (x + kHalfEye) / kWidth,
          float{kMiddle + kHalfEye} / kHeight};
}
const Box kLeftEye = EyeAt(kLeft), kRightEye = EyeAt(kRight);

RedeyeFilterInternalParams Parameters(const std::vector<Box>& boxes) {
  RedeyeFilterInternalParams parameters;
  for (const Box& box : boxes) {
    auto* eye = parameters.add_parameters_per_redeye();
    eye->set_x_min(box.x_min);
    eye->set_y_min(box.y_min);
    eye->set_x_max(box.x_max);
    eye->set_y_max(box.y_max);
  }
  return parameters;
}

// Drawing depends only on the arguments, so two photos made with the same pupils serve as before
// and after. Pixels are reached through the strides, which lets a planar photo be compared with an
// interleaved one.
class Photo {
 public:
  explicit Photo(Color left_pupil, Color right_pupil, AlignedImageBuffer::Layout layout = AlignedImageBuffer::PLANAR)
      : pixels_(layout) {
    pixels_.InitFromDimensions(kWidth, kHeight, 3, 1, 32);
    for (int y = 0; y < kHeight; ++y) {
      for (int x = 0; x < kWidth; ++x) {
        const bool left = x < kWidth / 2;
        // Distances are scaled to half the size of the eye: column 285 lies at (285 - 160) / 125 =
        // 1 from the left eye's middle.
        const Color color =
            redeye::DrawnEye((x - (left ? kLeft : kRight)) / float{kHalfEye}, (y - kMiddle) / float{kHalfEye},
                             left ? left_pupil : right_pupil, kHalfEye);
        *At(x, y, 0) = color.red;
        *At(x, y, 1) = color.green;
        *At(x, y, 2) = color.blue;
      }
    }
  }

  buffer_t* buffer() { return pixels_.buffer(); }
  Color operator()(int x, int y) const { return {*At(x, y, 0), *At(x, y, 1), *At(x, y, 2)}; }

  int CountChanges(const Photo& other) const {
    int changes = 0;
    for (int y = 0; y < kHeight; ++y) {
      // A pixel counts once, however many of its channels differ.
      for (int x = 0; x < kWidth; ++x) changes += !((*this)(x, y) == other(x, y));
    }
    return changes;
  }

 private:
  uint8_t* At(int x, int y, int channel) const {
    const buffer_t& buffer = *pixels_.buffer();
    return buffer.host + x * buffer.stride[0] + y * buffer.stride[1] + channel * buffer.stride[2];
  }

  AlignedImageBuffer pixels_;
};

TEST(RedEyeFilter, DarkensRedPupilsAndNothingElse) {
  const Photo original(kRedPupil, kRedPupil);
  Photo photo(kRedPupil, kRedPupil);
  ASSERT_TRUE(AutoEnhanceRedEyeFilter(photo.buffer(), Parameters({kLeftEye, kRightEye}), photo.buffer()));
  for (const int eye : {kLeft, kRight}) {
    // This point lies down and to the left of the middle, away from the reflex, which is looked up
    // on the opposite side and has to stay bright.
    const Color pupil = photo(eye - 8, kMiddle + 8);
    EXPECT_LT(pupil.red, 100);
    EXPECT_LT(pupil.red - pupil.green, 15);
    EXPECT_GT(photo(eye + 7, kMiddle - 9).green, 230) << "the reflex";
  }
  for (int y = 0; y < kHeight; ++y) {
    for (int x = 0; x < kWidth; ++x) {
      const float from_pupil = std::hypot(x - (x < kWidth / 2 ? kLeft : kRight), y - kMiddle);
      // Only a circle of 0.4 * 125 = 50 pixels around each pupil may change; beyond it even a
      // difference of one is an error.
      if (from_pupil <= 0.4f * kHalfEye) continue;
      ASSERT_EQ(photo(x, y), original(x, y)) << x << ", " << y;
    }
  }

  // The output starts with dark pupils and another layout than the input. It can equal the
  // in-place result only if the photo is copied over before the blending, and the input must come
  // out untouched.
  Photo input(kRedPupil, kRedPupil, AlignedImageBuffer::INTERLEAVED), output(kDarkPupil, kDarkPupil);
  ASSERT_TRUE(AutoEnhanceRedEyeFilter(input.buffer(), Parameters({kLeftEye, kRightEye}), output.buffer()));
  EXPECT_EQ(output.CountChanges(photo), 0);
  EXPECT_EQ(input.CountChanges(original), 0);
}

TEST(RedEyeFilter, LeavesAFaceAloneUnlessBothEyesAreRed) {
  const float nan = std::numeric_limits<float>::quiet_NaN();
  // These boxes cover 64 by 30 pixels in the corner, far from both pupils. They use up all 16
  // pairs, so the real eyes appended below are not reached.
  const std::vector<Box> sixteen_pairs(32, {0, 0, 0.1f, 0.1f});
  std::vector<Box> seventeen_pairs = sixteen_pairs;
  seventeen_pairs.insert(seventeen_pairs.end(), {kLeftEye, kRightEye});
  // Every case must succeed without a change. A single box makes no pair, since 1 / 2 is 0; NaN
  // and huge corners are skipped before anything is cut. The box of one column starts and ends at
  // column 160, which still is not an empty box.
  const struct {
    const char* name;
    Color right_pupil;
    std::vector<Box> boxes;
  } cases[] = {
      {"no eyes", kRedPupil, {}},
      {"a single eye", kRedPupil, {kLeftEye}},
      {"one dark pupil", kDarkPupil, {kLeftEye, kRightEye}},
      {"a box of no numbers", kRedPupil, {kLeftEye, {nan, 0, 1, 1}}},
      {"a box that is far too large", kRedPupil, {kLeftEye, {-1e9f, -1e9f, 1e9f, 1e9f}}},
      {"a box of one column", kRedPupil, {kLeftEye, {0.25f, 0.4f, 0.25f, 0.6f}}},
      {"the seventeenth face", kRedPupil, seventeen_pairs},
  };
  for (const auto& [name, right_pupil, boxes] : cases) {
    const Photo original(kRedPupil, right_pupil);
    Photo photo(kRedPupil, right_pupil);
    EXPECT_TRUE(AutoEnhanceRedEyeFilter(photo.buffer(), Parameters(boxes), photo.buffer())) << name;
    EXPECT_EQ(photo.CountChanges(original), 0) << name;
  }
}

TEST(RedEyeFilter, FailsAsAWholeOnABoxWithoutPixels) {
  Photo input(kRedPupil, kRedPupil), output(kDarkPupil, kDarkPupil);
  const Photo untouched(kDarkPupil, kDarkPupil);
  // The first face could be corrected, but the third box runs backwards, from column 384 to 256.
  // Failing there must keep the first face from being written as well.
  const RedeyeFilterInternalParams parameters =
      Parameters({kLeftEye, kRightEye, {0.6f, 0.1f, 0.4f, 0.2f}, {0.1f, 0.1f, 0.2f, 0.2f}});
  EXPECT_FALSE(AutoEnhanceRedEyeFilter(input.buffer(), parameters, output.buffer()));
  EXPECT_EQ(output.CountChanges(untouched), 0);
  // A null output is turned down before anything is read from it.
  EXPECT_FALSE(AutoEnhanceRedEyeFilter(input.buffer(), {}, nullptr));
}

TEST(RedEyeFilter, TakesBoxesThatReachPastThePhoto) {
  Photo photo(kRedPupil, kRedPupil);
  Box left = kLeftEye, right = kRightEye;
  // The left box now runs from column -29 to 349 and from row -60 to 360, which is still within
  // one picture of the photo and so counts as plausible.
  for (Box* box : {&left, &right}) *box = {box->x_min - 0.1f, -0.2f, box->x_max + 0.1f, 1.2f};
  ASSERT_TRUE(AutoEnhanceRedEyeFilter(photo.buffer(), Parameters({left, right}), photo.buffer()));
  EXPECT_LT(photo(kLeft - 8, kMiddle + 8).red, 100);
  EXPECT_LT(photo(kRight - 8, kMiddle + 8).red, 100);
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
