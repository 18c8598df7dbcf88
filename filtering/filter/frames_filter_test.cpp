#include <gtest/gtest.h>

#include <cmath>

#include "filtering/filter/filter_testing.h"
#include "filtering/filter/filters.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using FramesFilter = FilterTest;

enum Key {
  kIsToned = 9,
  kShiftX = 103,
  kShiftY = 113,
  kWidthOfBorder = 221,
  kFrame = 223,
  kKeepsItsFormat = 224,
};

TextureForCheck Paper() {
  return Curve([](int level) {
    const auto between = [level](int ink, int paper) { return int(std::lround(ink + (paper - ink) * level / 255.0)); };
    return Rgb{between(15, 252), between(13, 247), between(12, 238)};
  });
}

TEST_F(FramesFilter, ShaderGivesTheseColours) {
  const struct {
    Rgb artwork;
    Rgb plain, plain_inverted, toned, toned_inverted;
  } checks[] = {
      {{0, 0, 255}, {0, 0, 0}, {255, 255, 255}, {15, 13, 12}, {252, 247, 238}},
      {{77, 0, 255}, {77, 77, 77}, {178, 178, 178}, {87, 84, 80}, {180, 176, 170}},
      {{0, 255, 128}, {100, 60, 30}, {227, 187, 157}, {108, 67, 36}, {226, 183, 149}},
      {{0, 255, 255}, {200, 120, 60}, {200, 120, 60}, {200, 120, 60}, {200, 120, 60}},
  };
  for (const auto& c : checks) {
    for (const bool inverted : {false, true}) {
      for (const bool toned : {false, true}) {
        const ShaderCheck check{
            "fixedframes.fsh",
            9,
            9,
            {200, 120, 60},
            {{"frameTextureFlip", {0, 0, 1, 1}},
             {"frameShiftAndScale", {0, 0, 1, 1}},
             {"frameShiftOffsetAndScale", {0, 0, 1, 1}},
             {"frameColorInverter", inverted ? std::vector<float>{1, -1} : std::vector<float>{0, 1}},
             {"styleStrength", {toned ? 1.0f : 0.0f}}},
            {{"frameTexture", Plain(c.artwork[0], c.artwork[1], c.artwork[2])}, {"styleTexture", Paper()}}};
        ExpectNear(toned ? (inverted ? c.toned_inverted : c.toned) : (inverted ? c.plain_inverted : c.plain),
                   check.Middle(), "frame");
      }
    }
  }
}

TEST_F(FramesFilter, FitsThePhoto) {
  // Artwork whose red tells the row.
  application_.pictures["plain_frame_01_large.jpg"] = application_.pictures["hp_frame_09_large.jpg"] = [] {
    Pixels pixels;
    for (int i = 0; i < 100 * 100; ++i) pixels.insert(pixels.end(), {uint8_t(2 * (i / 100)), 0, 0, 255});
    return ImageOf(pixels, 100, 100);
  };
  const auto parameter = DefaultsOf(FilterType::kFrames);
  parameter->SetParameterInt(kWidthOfBorder, 0);
  parameter->SetParameterInt(kIsToned, 0);
  for (int frame : {1, 4}) {
    parameter->SetParameterInt(kFrame, frame);
    const Pixels pixels = DrawPhoto(*parameter);
    // Both ends keep their size: 200 rows of the photo show the first and the last 33 of the artwork.
    EXPECT_NEAR(At(pixels, 10, 15)[0], 2 * 5, 3);
    EXPECT_NEAR(At(pixels, 10, 184)[0], 2 * 94, 3);
  }
  EXPECT_TRUE(FrameShouldShuffle(3));
  EXPECT_FALSE(FrameShouldShuffle(0) || FrameShouldShuffle(-1) || FrameShouldShuffle(23));
}

TEST_F(FramesFilter, MatchesTheTonesOfEarlierEdits) {
  // Edits made light grey darker. Without any the host isn't asked for the photo, which may have to be scaled.
  struct Host : FakeApplicationIF {
    bool HasEarlierEdits() const override { return is_edited; }
    std::unique_ptr<base::image::ImageHistogram> GetPreviewHistogram() override {
      return std::make_unique<base::image::ImageHistogram>(
          base::image::ComputeImageHistogram(*ImageOf(Pixels(4 * kWidth * kHeight, 250), kWidth, kHeight)));
    }
    Image GetPreviewSrcImage(int width, int height, int32_t type) override {
      EXPECT_TRUE(is_edited);
      return FakeApplicationIF::GetPreviewSrcImage(width, height, type);
    }
    bool is_edited = false;
  };
  const Pixels photo(4 * kWidth * kHeight, 240);
  for (const bool is_edited : {false, true}) {
    Host host;
    host.is_edited = is_edited;
    host.source = ImageOf(photo, kWidth, kHeight);
    host.pictures["plain_frame_01_large.jpg"] = [] { return ImageOf({128, 0, 255, 255}, 1, 1); };
    const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(FilterType::kFrames, &host);
    const Pixels pixels = Draw(filter.get(), *DefaultsOf(FilterType::kFrames), photo, kWidth, kHeight);
    EXPECT_NEAR(At(pixels, 1, 1)[0], is_edited ? 240 : 128, 1);
  }
}

TEST_F(FramesFilter, LeavesSomethingOfAPanorama) {
  constexpr int kThin = 20, kMat = 10;
  application_.pictures["plain_frame_01_large.jpg"] = [] {
    Pixels pixels;
    for (int y = 0; y < 100; ++y) {
      for (int x = 0; x < 100; ++x)
        pixels.insert(pixels.end(), {0, uint8_t(y < kMat || y >= 100 - kMat ? 0 : 255), 255, 255});
    }
    return ImageOf(pixels, 100, 100);
  };
  photo_.resize(4 * kWidth * kThin);
  const Pixels pixels =
      Draw(Create(FilterType::kFrames).get(), *DefaultsOf(FilterType::kFrames), photo_, kWidth, kThin);
  EXPECT_EQ(At(pixels, kWidth / 2, kThin / 2), (Rgb{200, 120, 60}));
  EXPECT_EQ(At(pixels, kWidth / 2, 1), (Rgb{0, 0, 0}));
}

TEST_F(FramesFilter, StaysOnThePhotoInItsOwnFormat) {
  const FilterInfo info = FixedFrameFilterInfo();
  const auto parameter = DefaultsOf(FilterType::kFrames);
  using base::image::PixelRect;
  EXPECT_EQ(info.resultRect(*parameter, 4000, 3000), (PixelRect{0, 0, 4000, 3000}));
  parameter->SetParameterInt(kKeepsItsFormat, 1);
  EXPECT_EQ(info.resultRect(*parameter, 4000, 3000), (PixelRect{500, 0, 3000, 3000}));
  for (float shift : {1250.0f, 1e9f, -1e9f}) {
    parameter->SetParameterFloat(kShiftX, shift);
    parameter->SetParameterFloat(kShiftY, shift);
    const PixelRect rect = info.resultRect(*parameter, 4000, 3000);
    EXPECT_EQ(rect.width, 3000);
    EXPECT_TRUE(rect.x >= 0 && rect.x <= 1000 && rect.y == 0) << rect.x;
  }
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
