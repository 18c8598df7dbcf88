/*
 * Runs SkinSoftenerAllFaces on a drawn portrait and on synthetic pictures and compares pixels
 * before and after. The fixture holds the portrait, its face and an output of the same size; tests
 * change the face, call Soften and then ask RoughnessLeft how much texture remains. Larger
 * pictures check the joints between tiles and the choice of faces.
 */
#include "editing/auto_enhance/halide/auto_enhance_skin_softener.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>

#include "editing/auto_enhance/halide/drawn_portrait_testing.h"
#include "editing/filters/halide/face_skin_color_util.h"
#include "pipelines/picture_testing.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using brisel_editing_auto_enhance::SkinColorAnalysisResults;
using brisel_editing_core::CompactFaceParams;

class SkinSoftener : public testing::Test {
 protected:
  SkinSoftener() : portrait_(450, 500, 220, 260, 150) {
    softened_.InitFromBuffer(portrait_.buffer());
    *faces_.Add() = portrait_.FaceParams();
  }

  // Computes the statistics anew each time, since tests change the face between calls.
  bool Soften(float strength) {
    EXPECT_TRUE(ComputeFaceSkinColor(portrait_.buffer(), faces_, &skin_));
    return SkinSoftenerAllFaces(portrait_.buffer(), faces_, skin_, strength, softened_.buffer());
  }

  // How much neighbouring pixels around a place in the face still differ, compared with before.
  float RoughnessLeft(float x, float y) {
    // Sums the steps between horizontal neighbours in a square of 16 by 16 pixels, in channel 1
    // only. A ratio of 1 means as rough as before, less means smoother. The place needs some
    // texture, or the division would be by 0.
    const auto roughness = [&](const buffer_t& image) {
      constexpr int kHalf = 8;
      const int column = portrait_.Column(x), row = portrait_.Row(y);
      float sum = 0;
      for (int i = column - kHalf; i < column + kHalf; ++i) {
        for (int j = row - kHalf; j < row + kHalf; ++j) {
          sum += std::abs(PixelAt(image, i, j, 1) - PixelAt(image, i + 1, j, 1));
        }
      }
      return sum;
    };
    return roughness(*softened_.buffer()) / roughness(*portrait_.buffer());
  }

  DrawnPortrait portrait_;
  AlignedImageBuffer softened_;
  Faces faces_;
  SkinColorAnalysisResults skin_;
};

// A square one without anything drawn.
void AddFace(int left, int top, int size, Faces* faces) {
  // Takes fractions of the face's side, so 0.3 and 0.4 in a face of 100 at the origin is the point
  // 30, 40.
  const auto set = [=](float x, float y, CompactFaceParams::Point* point) {
    point->set_x(left + x * size);
    point->set_y(top + y * size);
  };
  CompactFaceParams* face = faces->Add();
  set(0, 0, face->mutable_bounding_box()->mutable_top_left());
  set(1, 1, face->mutable_bounding_box()->mutable_bottom_right());
  for (const auto eye : {CompactFaceParams::LEFT_EYE, CompactFaceParams::RIGHT_EYE}) {
    auto* landmark = face->add_landmarks();
    landmark->set_type(eye);
    set(eye == CompactFaceParams::LEFT_EYE ? 0.3f : 0.7f, 0.4f, landmark->mutable_position());
  }
}

TEST_F(SkinSoftener, SmoothsSkinAndNothingElse) {
  ASSERT_TRUE(Soften(0.5f));
  EXPECT_LT(RoughnessLeft(0.5f, 0.3f), 0.8f) << "a cheek";
  EXPECT_LT(RoughnessLeft(0, -0.7f), 0.8f) << "the forehead";
  EXPECT_GT(RoughnessLeft(portrait_.kEyeX, portrait_.kEyeY), 0.95f) << "an eye";
  EXPECT_GT(RoughnessLeft(0, -1.5f), 0.98f) << "hair";
  EXPECT_EQ(RoughnessLeft(1.4f, -1.4f), 1) << "the wall";
}

// Leaving a face alone is a success with unchanged pixels; only the missing eye at the end makes
// the call fail.
TEST_F(SkinSoftener, LeavesSomeFacesAlone) {
  const struct {
    const char* name;
    std::function<void(CompactFaceParams*)> change;
  } cases[] = {
      {"a child", [](auto* face) { face->set_age(13); }},
      {"a full beard", [](auto* face) { face->set_beard(1); }},
      {"a face ten columns wide",
       [](auto* face) {
         auto* box = face->mutable_bounding_box();
         box->mutable_top_left()->set_x(200);
         box->mutable_bottom_right()->set_x(210);
       }},
      {"both eyes in one place",
       [](auto* face) { *face->mutable_landmarks(0)->mutable_position() = face->landmarks(1).position(); }},
  };
  // No case can hide behind the one before: the face is reset, and each call starts by copying the
  // portrait over the output.
  for (const auto& [name, change] : cases) {
    faces_[0] = portrait_.FaceParams();
    change(&faces_[0]);
    ASSERT_TRUE(Soften(0.5f)) << name;
    EXPECT_EQ(RoughnessLeft(0.5f, 0.3f), 1) << name;
  }
  faces_[0] = portrait_.FaceParams();
  ASSERT_TRUE(SkinSoftenerAllFaces(portrait_.buffer(), faces_, {}, 0.5f, softened_.buffer()));
  EXPECT_EQ(RoughnessLeft(0.5f, 0.3f), 1) << "a face without statistics";

  // The same age that was left alone at 0.5. At 1 the child's extra factor is 2 * 0.5 = 1 and
  // takes nothing away.
  faces_[0].set_age(13);
  ASSERT_TRUE(Soften(1));
  EXPECT_LT(RoughnessLeft(0.5f, 0.3f), 0.9f) << "a child at full strength";

  // Changing the type leaves the face with only one eye landmark.
  faces_[0].mutable_landmarks(1)->set_type(CompactFaceParams::NOSE_TIP);
  EXPECT_FALSE(Soften(1)) << "a missing eye";
}

TEST_F(SkinSoftener, LeavesNoSeamsInALargeFace) {
  // Skin that grows brighter from top to bottom stays as it is.
  constexpr int kSize = 2100;
  // The rows add at most 2099 / 50 = 41, so the brightest value is 221 and nothing wraps around.
  constexpr uint8_t kTop[] = {180, 130, 100};
  Picture<uint8_t> skin(kSize, kSize, 3), softened(kSize, kSize, 3);
  for (int c = 0; c < 3; ++c) {
    for (int y = 0; y < kSize; ++y) std::fill_n(&skin(0, y, c), kSize, kTop[c] + y / 50);
  }
  faces_.Clear();
  // The box alone has 1210000 pixels, more than the million above which a region is divided into
  // tiles.
  AddFace(500, 500, 1100, &faces_);
  ASSERT_TRUE(ComputeFaceSkinColor(&skin, faces_, &skin_));
  ASSERT_TRUE(SkinSoftenerAllFaces(&skin, faces_, skin_, 1, &softened));
  // One column and one row through the middle cross the joints in both directions. A tile that saw
  // softened neighbours could show up as a step there.
  for (int i = 0; i < kSize; ++i) {
    ASSERT_NEAR(softened(kSize / 2, i), skin(kSize / 2, i), 1) << i;
    ASSERT_NEAR(softened(i, kSize / 2), skin(i, kSize / 2), 1) << i;
  }
}

TEST_F(SkinSoftener, ChoosesThreeFaces) {
  // Four of the same size in a picture of uneven skin; the least female one is left out.
  constexpr int kSize = 400, kFace = 100;
  Picture<uint8_t> skin(kSize, kSize, 3), softened(kSize, kSize, 3);
  // A checkerboard of two colors 6 apart, so any two neighbours differ by exactly 6 until they are
  // softened.
  constexpr uint8_t kColors[2][3] = {{200, 150, 120}, {206, 156, 126}};
  for (int y = 0; y < kSize; ++y) {
    for (int x = 0; x < kSize; ++x) {
      for (int c = 0; c < 3; ++c) skin(x, y, c) = kColors[(x + y) % 2][c];
    }
  }
  const int corners[][2] = {{0, 0}, {kSize - kFace, 0}, {0, kSize - kFace}, {kSize - kFace, kSize - kFace}};
  // All four boxes have the same visible area and no age, so this alone ranks them: the factors
  // are 1, 0.625, 0.25 and 0.775, and the third face comes last.
  const float female[] = {1, 0.5f, 0, 0.7f};
  faces_.Clear();
  for (int i = 0; i < 4; ++i) {
    AddFace(corners[i][0], corners[i][1], kFace, &faces_);
    faces_[i].set_female(female[i]);
  }
  ASSERT_TRUE(ComputeFaceSkinColor(&skin, faces_, &skin_));
  ASSERT_TRUE(SkinSoftenerAllFaces(&skin, faces_, skin_, 0.5f, &softened));
  for (int i = 0; i < 4; ++i) {
    const int x = corners[i][0] + kFace / 2, y = corners[i][1] + kFace / 2;
    const int contrast = std::abs(softened(x, y) - softened(x + 1, y));
    if (i == 2) {
      EXPECT_EQ(contrast, 6);
    } else {
      EXPECT_LT(contrast, 6) << i;
    }
  }
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
