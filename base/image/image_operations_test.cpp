/*
 * Builds small images from formulas, runs pixel operations on them and compares the results with a
 * second formula that says which source pixel belongs where. MakeImage writes the input and
 * ExpectPixels reads the result back through At, mostly with Noise as the pattern, since its
 * scattered values give away a pixel taken from a wrong place. Pixels are handled as 32-bit words
 * with red in the lowest byte, which holds on little-endian machines. The straightening tests also
 * hand in a worker pool, and one changes the core count to see that the split of the work leaves
 * no trace.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <numeric>

#include "base/image/convert.h"
#include "base/image/copy_rect.h"
#include "base/image/crop.h"
#include "base/image/histogram.h"
#include "base/image/reorient.h"
#include "base/image/scale.h"
#include "base/port/system.h"
#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::base::image {
namespace {

using Image = std::unique_ptr<ImageDataWrapper>;
using Formula = std::function<uint32_t(int x, int y)>;

// Stores four bytes for each pixel, which fits because the image is made with the default type
// RGBA8.
Image MakeImage(int width, int height, const Formula& pixel) {
  auto image = std::make_unique<ImageDataWrapper>(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) *reinterpret_cast<uint32_t*>(image->PixelPointer(x, y)) = pixel(x, y);
  }
  return image;
}

// The unsigned factors turn the arithmetic unsigned, so overflow wraps modulo 2^32 and the result
// is the same on each run. The last step sets the top byte, so alpha is 255 everywhere and
// operations that make pixels opaque still match.
uint32_t Noise(int x, int y) { return (x * 2654435761u ^ y * 40503u) * 2246822519u | 0xFF000000; }

uint32_t At(const ImageDataWrapper& image, int x, int y) {
  return *reinterpret_cast<const uint32_t*>(image.PixelPointer(x, y));
}

// The sizes come first, because reading past the last row would end the process instead of failing
// the test. A failed ASSERT leaves only this helper, at the first wrong pixel; the calling test
// goes on.
void ExpectPixels(const ImageDataWrapper& image, int width, int height, const Formula& pixel) {
  ASSERT_EQ(image.width(), width);
  ASSERT_EQ(image.height(), height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) ASSERT_EQ(At(image, x, y), pixel(x, y)) << x << ", " << y;
  }
}

// For 65536 rows the limit is 0x1FFFFFFE / 65536 = 8191 columns, so a square of 65536 is refused.
// -2 and -3 have a harmless product of 6, which is why the signs are checked on their own.
TEST(ImageDataWrapper, GuardsItsSizeAndRows) {
  ImageDataWrapper image(3, 2);
  EXPECT_DEATH(image.RowPointer(2), "Check failed: y < height ");
  EXPECT_DEATH(ImageDataWrapper(65536, 65536), "Check failed: SizeIsSafe\\(inWidth, inHeight, 4 \\) ");
  EXPECT_FALSE(SizeIsSafe(-2, -3));
  EXPECT_TRUE(SizeIsSafe(0x1FFFFFFE, 1));
  EXPECT_FALSE(SizeIsSafe(0x1FFFFFFF, 1));
}

// The source is destroyed at the end of the inner block, before the pixels are compared. Had it
// kept ownership, it would have freed the memory that the target now reads.
TEST(ImageDataWrapper, MovesItsPixelsOnce) {
  ImageDataWrapper target(1, 1);
  {
    const Image source = MakeImage(5, 4, Noise);
    source->MoveTo(&target);
    EXPECT_FALSE(source->owns());
  }
  ExpectPixels(target, 5, 4, Noise);
}

// The third row and column of the 3 x 3 image have no partner and drop out, which leaves one
// pixel. Alpha is 1 in the source but 255 in the result, so it is set rather than averaged.
TEST(ScaleImage, HalvesByRoundedMeans) {
  const uint32_t pixels[2][2] = {{0x01FF0001, 0x01FF0002}, {0x01FE0003, 0x01FF0000}};
  const Image half = HalveImage(*MakeImage(3, 3, [&](int x, int y) { return pixels[y % 2][x % 2]; }));
  // (1 + 2 + 3 + 0) / 4 = 1.5 and (255 + 255 + 254 + 255) / 4 = 254.75, rounded up
  ExpectPixels(*half, 1, 1, [](int, int) { return 0xFFFF0002; });
}

TEST(ScaleImage, ResizesWithoutAnOffset) {
  // A ramp stays a ramp: 4 columns to 3 lie at 0, 4/3 and 8/3.
  const Image ramp = MakeImage(4, 2, [](int x, int) { return x * 30; });
  // Had pixel centres been lined up instead, column 0 would lie at 0.5 * 4/3 - 0.5 = 1/6 and give
  // 5, not 0. The ramp has alpha 0, and the result is opaque.
  const Image resized = ResizeBilinear(*ramp, 3, 2);
  for (int x = 0; x < 3; ++x) EXPECT_EQ(At(*resized, x, 1), 0xFF000000 + 40 * x);
}

// A request that is wider than the image or has no width gives null. The image's own size is still
// allowed and must keep the pixel as it is, down to its alpha of 0.
TEST(ScaleImage, ScalesDownOnly) {
  const Image image = MakeImage(1000, 800, [](int x, int y) { return x / 4 + (y / 8 << 8); });
  EXPECT_EQ(ScaleImageDown(*image, 1001, 10), nullptr);
  EXPECT_EQ(ScaleImageDown(*image, 0, 10), nullptr);
  EXPECT_EQ(At(*ScaleImageDown(*image, 1000, 800), 999, 0), At(*image, 999, 0));
  const Image small = ScaleImageDown(*image, 200, 100);
  EXPECT_EQ(small->width(), 200);
  // Column 100 of 200 comes from around column 500 of 1000, where red is 500 / 4 = 125. The
  // tolerance leaves room for averaging over neighbours.
  EXPECT_NEAR(At(*small, 100, 50) & 0xFF, 125, 1);
  // In proportion the height would be 3 * 512 / 4000 = 0.38, so it has to be held at one row.
  const Image thin = ScaleImageToFit(*MakeImage(4000, 3, Noise), 512);
  EXPECT_EQ(thin->width(), 512);
  EXPECT_EQ(thin->height(), 1);
}

TEST(ReorientImage, TurnsAndMirrors) {
  // In which pixel of a W x H source each pixel of the result lies.
  constexpr int W = 45, H = 67;
  // Codes 0 to 3 are that many clockwise quarter turns; 4 to 7 flip the image top to bottom first
  // and then turn it code - 4 times. For code 5, the flip reads (x, H - 1 - y) and the turn puts
  // (y, H - 1 - x) into it, which gives (y, x). The sides differ, so a mix-up of width and height
  // shows.
  const Formula sources[] = {
      Noise,
      [](int x, int y) { return Noise(y, H - 1 - x); },
      [](int x, int y) { return Noise(W - 1 - x, H - 1 - y); },
      [](int x, int y) { return Noise(W - 1 - y, x); },
      [](int x, int y) { return Noise(x, H - 1 - y); },
      [](int x, int y) { return Noise(y, x); },
      [](int x, int y) { return Noise(W - 1 - x, y); },
      [](int x, int y) { return Noise(W - 1 - y, H - 1 - x); },
  };
  const Image image = MakeImage(W, H, Noise);
  for (int code = 0; code < 8; ++code) {
    const Orientation orientation(code);
    const Image turned = ReorientImage(*image, orientation);
    ExpectPixels(*turned, orientation.SwapsSides() ? H : W, orientation.SwapsSides() ? W : H, sources[code]);
  }
  // An image of one byte per pixel is turned as well. Its values are the low bytes of Noise, and a
  // clockwise turn brings the bottom left pixel to the front.
  const Image red = ConvertPixels(image->data(), W, H, W * 4, ImageDataType_Red8);
  EXPECT_EQ(*ReorientImage(*red, Orientation(1))->PixelPointer(0, 0), Noise(0, H - 1) & 0xFF);
}

TEST(ReorientImage, TurnsInPlace) {
  Image image = MakeImage(5, 3, Noise);
  // With false the turn is counterclockwise: the top right pixel (4, 0) comes to (0, 0). The image
  // itself stays as it was, so the next step starts from the same pixels.
  ExpectPixels(*RotateImage90(*image, false), 3, 5, [](int x, int y) { return Noise(4 - y, x); });
  ReorientImageInPlace(Orientation(1), image.get());
  ExpectPixels(*image, 3, 5, [](int x, int y) { return Noise(y, 2 - x); });
}

// The source has 6 x 5 pixels and the target 4 x 4. The first case just fits, reaching column 1 +
// 3 = 4 and row 2 + 2 = 4; the others go one too far, begin before 0 or have no width. A refused
// copy must leave the target untouched, not partly written.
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
      // Two lower bounds are enough, because the one rectangle that fits ends at the target's last
      // column and row.
      return c.fits && x >= c.x && y >= c.y ? Noise(x - c.x + c.rect.x, y - c.y + c.rect.y) : 7;
    });
  }
  // Refused because 6 x 5 pixels don't go into 4 x 4; the next call because the two images differ
  // in type. The fill below relies on both leaving the blank image at 7.
  EXPECT_FALSE(CopyIntoRegion(*source, 0, 0, blank.get()));
  EXPECT_FALSE(CopyRect(ImageDataWrapper(4, 4, ImageDataType_Red8), {0, 0, 1, 1}, 0, 0, blank.get()));

  // Channel 2 is the third byte of a pixel, so 9 appears as 0x90000 above the 7 that stays in red.
  FillChannel({1, 1, 3, 2}, 2, 9, blank.get());
  ExpectPixels(*blank, 4, 4, [](int x, int y) { return x >= 1 && (y == 1 || y == 2) ? 0x90007 : 7; });
}

// A rectangle that ends outside, here at column 2 + 6 = 8 of 7, or is empty gives null from
// CropImage, while CropImageInPlace ends the process. A crop of whole rows points into the
// source's memory, so it must not outlive the source.
TEST(CropImage, CopiesOrShrinksToTheRectangle) {
  const Formula cropped = [](int x, int y) { return Noise(x + 2, y + 1); };
  Image image = MakeImage(7, 6, Noise);
  ExpectPixels(*CropImage(*image, {2, 1, 4, 5}), 4, 5, cropped);
  EXPECT_EQ(CropImage(*image, {0, 1, 7, 5})->data(), image->RowPointer(1));  // whole rows need no copy
  EXPECT_EQ(CropImage(*image, {2, 1, 6, 5}), nullptr);
  EXPECT_EQ(CropImage(*image, {0, 0, 0, 5}), nullptr);
  EXPECT_DEATH(CropImageInPlace({2, 1, 6, 5}, image.get()),
               "Crop rect \\(2, 1, 6, 5\\) is invalid for image size: \\(7, 6\\)\\.");
  CropImageInPlace({2, 1, 4, 5}, image.get());
  ExpectPixels(*image, 4, 5, cropped);
}

TEST(StraightenImage, GivesTheSamePixelsForAnyNumberOfCores) {
  thread::WorkerThreadPool pool(nullptr);
  const Image image = MakeImage(301, 200, Noise);
  // Without a turn no blending may creep in, so the noise has to come back exactly.
  ExpectPixels(*StraightenImage(*image, 0, {0, 0, 301, 200}, &pool), 301, 200, Noise);

  const PixelRect rect = {20, 10, 250, 177};
  // The reference is made before a core count is set. Noise has no smooth parts that could hide a
  // seam, and 177 rows don't divide evenly among 2 or 8 cores.
  const Image alone = StraightenImage(*image, 7, rect, &pool);
  for (int cores : {1, 2, 3, 8}) {
    SetCpuCountForTesting(cores);
    const Image shared = StraightenImage(*image, 7, rect, &pool);
    ExpectPixels(*shared, 250, 177, [&](int x, int y) { return At(*alone, x, y); });
  }
  SetCpuCountForTesting(0);
}

TEST(StraightenImage, TurnsAboutTheCentreAndRepeatsTheEdge) {
  // Turning by 180 degrees maps position p to W - p, so column x shows column W - x; 0 lies one beyond the edge.
  const Image image = MakeImage(9, 5, Noise);
  thread::WorkerThreadPool pool(nullptr);
  const Image turned = StraightenImage(*image, 180, {0, 0, 9, 5}, &pool);
  // Column 4 shows 9 - 4 = 5 and row 2 shows 5 - 2 = 3. In the next line column 0 would show
  // column 9, so the last one, 8, is repeated.
  EXPECT_EQ(At(*turned, 4, 2), Noise(5, 3));
  EXPECT_EQ(At(*turned, 0, 1), Noise(8, 4));

  // In a plain colour the weights of a blend must add up to exactly one, or the colour would
  // drift. The crop is a single row, the least that can be shared out.
  Image one_row = MakeImage(50, 40, [](int, int) { return 0xFF102030; });
  StraightenImageInPlace(5, {3, 3, 40, 1}, &pool, one_row.get());
  ExpectPixels(*one_row, 40, 1, [](int, int) { return 0xFF102030; });
}

// Blending between neighbours is exact on a slope, so only rounding remains, hence 0.51. The
// heights reach 2 * (59 + 49) = 216 and fit into a byte. They are kept in green, byte 1, and again
// in an image of one channel that must give equal values.
TEST(StraightenImage, BlendsThePixelsAroundEachPlace) {
  // On a slope that gives the height at the place itself, here 30 degrees about the centre (30, 25).
  const auto height = [](float x, float y) { return 2 * (x + y); };
  const Image slope = MakeImage(60, 50, [&](int x, int y) { return static_cast<uint32_t>(height(x, y)) << 8; });
  const Image one_channel = std::make_unique<ImageDataWrapper>(60, 50, ImageDataType_Red8);
  for (int y = 0; y < 50; ++y) {
    for (int x = 0; x < 60; ++x) *one_channel->PixelPointer(x, y) = static_cast<uint8_t>(height(x, y));
  }
  thread::WorkerThreadPool pool(nullptr);
  // Small enough that the turned places stay inside the source, about columns 10 to 49 and rows 9
  // to 40. Otherwise repeated edge pixels would bend the slope.
  const PixelRect rect = {12, 17, 37, 16};
  const Image turned = StraightenImage(*slope, 30, rect, &pool);
  const Image turned_channel = StraightenImage(*one_channel, 30, rect, &pool);
  for (int y = 0; y < rect.height; ++y) {
    for (int x = 0; x < rect.width; ++x) {
      const float right = rect.x + x - 30, down = rect.y + y - 25;
      // Turns the offset from the centre back into the source, with cos 30 = 0.866 and sin 30 =
      // 0.5. Pixel (18, 8) of the result is the centre itself and has the height 2 * (30 + 25) =
      // 110.
      const float expected = height(30 + 0.8660254f * right + 0.5f * down, 25 - 0.5f * right + 0.8660254f * down);
      ASSERT_NEAR(turned->PixelPointer(x, y)[1], expected, 0.51) << x << ", " << y;
      ASSERT_EQ(*turned_channel->PixelPointer(x, y), turned->PixelPointer(x, y)[1]);
    }
  }
}

TEST(StraightenImage, TurnsStraightensAndCrops) {
  thread::WorkerThreadPool pool(nullptr);
  const Image source = MakeImage(100, 60, Noise);
  const struct {
    CropGeometryState state;
    bool succeeds;
    int width, height;
    Formula pixel;
  } cases[] = {
      {{}, true, 100, 60, Noise},
      {{Orientation(1)}, true, 60, 100, [](int x, int y) { return Noise(y, 59 - x); }},
      {{Orientation(6)}, true, 100, 60, Noise},  // mirrors nothing
      {{{}, 180, {0.5f, 0.5f, 0.1f, 0.1f}}, true, 10, 6, [](int x, int y) { return Noise(50 - x, 30 - y); }},
      {{{}, 0, {0.5f, 0, 0.01f, 1}, 32}, true, 32, 60, [](int x, int y) { return Noise(x + 50, y); }},
      {{{}, 0, {0.9f, 0, 0.1f, 1}, 32}, false, 100, 60, Noise},
  };
  // In the last two cases the 32 is a least side length. A width of 0.01 * 100 = 1 grows to 32 and
  // still fits at column 50, but at column 90 it would end at 122, so the call fails and leaves
  // the image alone.
  for (const auto& c : cases) {
    const Image image = source->Clone();
    EXPECT_EQ(ApplyCropStraightenToImage(c.state, &pool, image.get()), c.succeeds);
    ExpectPixels(*image, c.width, c.height, c.pixel);
  }
  ImageDataWrapper red(40, 40, ImageDataType_Red8);
  EXPECT_FALSE(ApplyCropStraightenToImage({}, &pool, &red));
}

// Four red columns and a white one, of 3 rows each, give counts of 12 and 3. Pure red has the luma
// (306 * 255 + 512) >> 10 = 76.
TEST(ImageHistogram, CountsEveryChannel) {
  const ImageHistogram histogram = ComputeImageHistogram(*MakeImage(5, 3, [](int x, int) {
    return x == 4 ? 0xFFFFFFFF : 0xFF0000FF;  // red but for a white column
  }));
  EXPECT_EQ(histogram.red[255], 15u);
  EXPECT_EQ(histogram.green[0], 12u);
  EXPECT_EQ(histogram.blue[255], 3u);
  EXPECT_EQ(histogram.luma[(306 * 255 + 512) >> 10], 12u);
  EXPECT_EQ(histogram.luma[255], 3u);

  ImageHistogram other = histogram;
  // The comparison passes over luma and width, so changing them makes no difference; a change in
  // blue does.
  other.luma[3] = other.width = 1;
  EXPECT_TRUE(HistogramsEqual(histogram, other));
  other.blue[3] = 1;
  EXPECT_FALSE(HistogramsEqual(histogram, other));
}

// The 8 in one bin has to reach bin 4 without being rounded away, yet empty stretches must stay 0.
// An even histogram keeps its 7 at the edge too, where neighbours are missing on one side.
TEST(ImageHistogram, SmoothsRoundingUp) {
  ImageHistogram histogram;
  histogram.red[0] = 8;
  histogram.blue.fill(7);
  SmoothImageHistogram(&histogram);
  for (int i = 0; i < 5; ++i) EXPECT_GT(histogram.red[i], 0u);
  EXPECT_EQ(histogram.red[200], 0u);
  EXPECT_EQ(histogram.green[0], 0u);
  EXPECT_EQ(histogram.blue[0], 7u);
}

}  // namespace
}  // namespace brisel_mobile_tamm::base::image
