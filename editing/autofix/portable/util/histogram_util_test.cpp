/*
 * Checks the histogram features on small drawn images whose statistics can be worked out by hand.
 * Most tests go through HistogramSet::OfImage and then a feature function; the saturation test
 * compares the raw counts, and the face test lets the rectangles be counted directly.
 */
#include "editing/autofix/portable/util/histogram_util.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "editing/autofix/portable/util/draw_image_testing.h"

namespace brisel_editing_autofix {
namespace {

using ::testing::ElementsAre;

TEST(HistogramUtil, SplitsChannelsIntoEqualBins) {
  // The values sit on both sides of the limits between three bins, 85 | 86 and 170 | 171, so that
  // a shifted limit would move a pixel to another bin.
  const int red[] = {0, 85, 86, 170}, green[] = {171, 255, 255, 255};
  const auto image = DrawImage(4, 1, [&](int x, int) { return Color{red[x], green[x], 128}; });
  EXPECT_THAT(ComputeColorHistogramFeatures(HistogramSet::OfImage(image), 3),
              ElementsAre(0.5f, 0.5f, 0, 0, 0, 1, 0, 1, 0));
}

// Tries each pair of brightest and darkest channel except black, since the table of reciprocals
// must agree with a true division for all of them. Halves matter: brightest 2 and darkest 1 give
// 127.5, which must become 128.
TEST(HistogramUtil, RoundsEverySaturation) {
  for (int brightest = 1; brightest < 256; ++brightest) {
    HistogramSet::Counts expected{};
    for (int darkest = 0; darkest <= brightest; ++darkest) {
      const int saturation = static_cast<int>((brightest - darkest) * 255.0 / brightest + 0.5);
      expected[saturation] += std::min(2 * brightest, 255);
    }
    // Pixel x has x as its darkest channel, so one row covers 0 up to the brightest.
    const auto image = DrawImage(brightest + 1, 1, [&](int x, int) { return Color{x, brightest, x}; });
    ASSERT_EQ(HistogramSet::OfImage(image).saturation, expected) << brightest;
  }
}

TEST(HistogramUtil, MeasuresAnEvenColor) {
  const auto image = DrawImage(5, 5, [](int, int) { return Color{51, 102, 204}; });
  const ImageHistogramFeatures features = ComputeImageHistogramFeatures(HistogramSet::OfImage(image));
  EXPECT_FLOAT_EQ(features.red_low(), 0.2f);
  EXPECT_FLOAT_EQ(features.green_mean(), 0.4f);
  EXPECT_FLOAT_EQ(features.blue_high(), 0.8f);
  // (204 - 51) * 255 / 204 is 191.25.
  EXPECT_FLOAT_EQ(features.saturation_mean(), 191 / 255.0f);
  EXPECT_FLOAT_EQ(features.luminance_low(), 99 / 255.0f);  // 10.8 + 72.9 + 14.7
  EXPECT_FLOAT_EQ(features.luminance_high(), 99 / 255.0f);
}

TEST(HistogramUtil, FindsPercentiles) {
  // Of 200 pixels one is black and three are white.
  const auto image = DrawImage(200, 1, [](int x, int) {
    const int grey = x == 0 ? 0 : x < 4 ? 255 : 100;
    return Color{grey, grey, grey};
  });
  const ImageHistogramFeatures features = ComputeImageHistogramFeatures(HistogramSet::OfImage(image));
  // The black pixel is 0.5 % of the image, too little for the 1 % mark. Up to grey 100 the sum is
  // 98.5 %, so the 99 % mark falls to white.
  EXPECT_FLOAT_EQ(features.red_low(), 100 / 255.0f);
  EXPECT_FLOAT_EQ(features.red_high(), 1);
  // Greys have saturation 0. This differs from the -1 of an empty histogram, because pixels other
  // than black were counted.
  EXPECT_EQ(features.saturation_high(), 0);
}

// The middle column and row of odd sizes count as right and bottom.
TEST(HistogramUtil, WeighsZonesOfQuadrants) {
  const auto image = DrawImage(5, 5, [](int x, int y) {
    const int grey = x < 2 && y < 2 ? 0 : x >= 2 && y >= 2 ? 255 : 127;
    return Color{grey, grey, grey};
  });
  const ImageHistogramFeatures features = ComputeImageHistogramFeatures(HistogramSet::OfImage(image));
  // Bottom right, bottom left, top left, top right.
  const float shadows[] = {0.04153f, 0.8407f, 2.267f, 0.8407f};
  // The grey of 127 is close to the middle, so its quadrants have the largest midtone weight,
  // while black and white share the same smaller one.
  const float midtones[] = {0.4926f, 1.339f, 0.4926f, 1.339f};
  const float highlights[] = {2.267f, 0.8274f, 0.04153f, 0.8274f};
  ASSERT_EQ(features.quadrant_shadows_size(), 4);
  for (int i = 0; i < 4; ++i) {
    EXPECT_NEAR(features.quadrant_shadows(i), shadows[i], 1e-3) << i;
    EXPECT_NEAR(features.quadrant_midtones(i), midtones[i], 1e-3) << i;
    EXPECT_NEAR(features.quadrant_highlights(i), highlights[i], 1e-3) << i;
  }
  // The quadrants hold 9, 6, 4 and 6 pixels, and the two grey ones have equal weights, so the
  // whole is their mean weighted by 9, 12 and 4.
  EXPECT_NEAR(features.shadows(), (9 * shadows[0] + 12 * shadows[1] + 4 * shadows[2]) / 25, 1e-3);
}

TEST(HistogramUtil, MeasuresFacesInsideTheImage) {
  const auto image = DrawImage(10, 10, [](int x, int) { return Color{x < 4 ? 51 : 255, 0, 0}; });
  google::protobuf::RepeatedPtrField<brisel_editing_core::CompactFaceParams> faces;
  const auto add_face = [&](int left, int right, float confidence) {
    auto* face = faces.Add();
    face->set_landmark_confidence(confidence);
    face->mutable_bounding_box()->mutable_top_left()->set_x(left);
    face->mutable_bounding_box()->mutable_top_left()->set_y(-5);
    face->mutable_bounding_box()->mutable_bottom_right()->set_x(right);
    face->mutable_bounding_box()->mutable_bottom_right()->set_y(2);
  };
  ImageHistogramFeatures features;
  // This face lies inside the image but has too little confidence.
  add_face(5, 9, 0.2f);
  // This one has enough, but starts just past the last column, 9.
  add_face(10, 20, 0.9f);
  EXPECT_FALSE(ComputeFaceHistogramFeatures(image, faces, 0.3f, &features));
  // Cut to columns 0 to 3 and rows 0 to 2, where red is 51. The last column counts as part of the
  // face; one more would bring in 255 and raise the mean.
  add_face(-3, 3, 0.9f);
  ASSERT_TRUE(ComputeFaceHistogramFeatures(image, faces, 0.3f, &features));
  EXPECT_FLOAT_EQ(features.red_mean(), 0.2f);
  EXPECT_EQ(features.quadrant_shadows_size(), 0);
}

}  // namespace
}  // namespace brisel_editing_autofix
