#include "base/image/imgproc/stretch.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "base/image/imgproc/imgproc_testing.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

TEST(StretchToBytes, SpreadsWhatLiesBetweenTwoFractions) {
  std::vector<float> values(100);
  for (int i = 0; i < 100; ++i) values[i] = i / 10.0f - 3;
  PixelStorage source, output(100, 1, 1, ElementType::kUint8);
  source.Init(100, 1, 1, ElementType::kFloat, values.data());
  StretchJob job{&source};
  ASSERT_TRUE(StretchToBytes(&job, &output));
  EXPECT_EQ(Bytes(output)[0], 0);
  EXPECT_EQ(Bytes(output)[50], 128);
  EXPECT_EQ(Bytes(output)[99], 255);

  StretchJob robust{&source, nullptr, 0.095f, 0.895f};  // of the values, the lowest counts for none
  ASSERT_TRUE(StretchToBytes(&robust, &output));
  EXPECT_EQ(Bytes(output)[9], 0);
  EXPECT_NEAR(Bytes(output)[50], 127, 2);
  EXPECT_EQ(Bytes(output)[91], 255);

  float others[] = {-3, 17};
  PixelStorage counted;
  counted.Init(2, 1, 1, ElementType::kFloat, others);
  StretchJob like_others{&source, nullptr, 0, 1, &counted};
  ASSERT_TRUE(StretchToBytes(&like_others, &output));
  EXPECT_EQ(Bytes(output)[0], 0);
  EXPECT_EQ(Bytes(output)[99], 126);  // 9.9 / 20

  output.Allocate(2, 1, 1, ElementType::kUint8);
  for (float most = 1; most < 100; ++most) {
    float ends[] = {0, most};
    source.Init(2, 1, 1, ElementType::kFloat, ends);
    StretchJob whole{&source};
    ASSERT_TRUE(StretchToBytes(&whole, &output));
    EXPECT_THAT(Bytes(output), ElementsAre(0, 255)) << most;
  }
}

TEST(StretchToBytes, StaysNearTheReference) {
  float values[] = {0, 60, 200, 255};
  uint8_t levels[] = {0, 10, 250, 255};
  PixelStorage source, reference, output(4, 1, 1, ElementType::kUint8);
  source.Init(4, 1, 1, ElementType::kFloat, values);
  reference.Init(4, 1, 1, ElementType::kUint8, levels);
  StretchJob job{&source, &reference};
  ASSERT_TRUE(StretchToBytes(&job, &output));
  EXPECT_THAT(Bytes(output), ElementsAre(0, 45, 240, 255));

  std::fill_n(values, 4, 0.3f);
  StretchJob flat{&source, &reference};
  ASSERT_TRUE(StretchToBytes(&flat, &output));
  EXPECT_THAT(Bytes(output), ElementsAreArray(levels));
  StretchJob misfit{&source, &reference};
  EXPECT_FALSE(StretchToBytes(&misfit, &source));
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image::imgproc
