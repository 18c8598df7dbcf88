/*
 * Compares the resize with rows worked by hand, with a plain per-pixel calculation and with itself
 * when it computes just a part. Expected() repeats the generator's positions and weights in
 * ordinary integers, so the results must match exactly, without a tolerance. The later tests use
 * whole images as the reference for tiles and single columns, and check which requests are
 * refused.
 */
#include "pipelines/resize_image_bilinear.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "pipelines/picture_testing.h"

namespace {

using testing::ElementsAre;

// The same image with its channels pixel by pixel.
template <class T>
Picture<T> Interleaved(int width, int height, int channels) {
  Picture<T> picture(width, height, channels);
  // Just the strides differ from the planar picture. For 90 x 61 x 3 the next column is 3 elements
  // away, the next row 270 and the next channel 1.
  picture.stride[0] = channels;
  picture.stride[1] = width * channels;
  picture.stride[2] = 1;
  return picture;
}

// The sizes passed on are the extents of from, so it must hold the whole source, while to may be a
// tile. The 0 stands for dst_channels, which the generator never reads.
int Resize(Picture<uint8_t>* from, int width, int height, buffer_t* to) {
  return resize_image_bilinear(from, from->extent[0], from->extent[1], from->extent[2], width, height, 0, to);
}

// One pixel of the result, worked out with fractions in place of fixed-point numbers.
int Expected(Picture<uint8_t>& from, int width, int height, int x, int y, int c) {
  if (c >= from.extent[2]) return 255;
  struct {
    int first, second, weight;
  } at[2];
  const int position[] = {x, y}, size[] = {width, height};
  for (int d = 0; d < 2; ++d) {
    const int64_t steps = std::max(size[d] - 1, 1);
    // From 2 to 3 columns steps is 2 and step 32768. Column 1 then lies at 32768 / 65536, and its
    // weight is 32768 / 257 = 127.
    const int64_t step = (2 * 65536 * int64_t{from.extent[d] - 1} + steps) / (2 * steps);  // to the nearest
    const int whole = position[d] * step / 65536, last = from.extent[d] - 1;
    // The last pixel has no neighbour after it and is blended with itself.
    at[d] = {std::min(whole, last), std::min(whole + 1, last), static_cast<int>(position[d] * step % 65536 / 257)};
  }
  // Divides by 255 to the nearest; the doubling keeps the half in whole numbers. Between 0 and 255
  // with weight 127: (2 * 32385 + 255) / 510 = 127.
  const auto mean = [](int a, int b, int weight) { return (2 * (a * (255 - weight) + b * weight) + 255) / 510; };
  const auto in_row = [&](int y) { return mean(from(at[0].first, y, c), from(at[0].second, y, c), at[0].weight); };
  // The columns are blended first and rounded, then the two rows. The other order could round
  // differently.
  return mean(in_row(at[1].first), in_row(at[1].second), at[1].weight);
}

TEST(ResizeImageBilinear, WorkedRows) {
  const auto resize_row = [](std::vector<uint8_t> row, int width) {
    Picture<uint8_t> from(row.size()), to(width);
    from.elements = row;
    // The assignment may have moved the elements to other memory.
    from.host = from.elements.data();
    EXPECT_EQ(Resize(&from, width, 1, &to), 0);
    return to.elements;
  };
  EXPECT_THAT(resize_row({0, 255}, 3), ElementsAre(0, 127, 255));
  EXPECT_THAT(resize_row({0, 90, 255}, 4), ElementsAre(0, 60, 145, 255));
  EXPECT_THAT(resize_row({10, 20, 30, 40, 50}, 2), ElementsAre(10, 50));
  EXPECT_THAT(resize_row({10, 20, 30}, 1), ElementsAre(10));
  EXPECT_THAT(resize_row({7}, 3), ElementsAre(7, 7, 7));
}

TEST(ResizeImageBilinear, EveryLayoutAndSizeGivesTheSamePixels) {
  // These reach both schedules and their remainders: 33 is one more than a vector, 257 one more
  // than a tile, and 17 and 5 leave one row after strips of 4. The sizes 300 x 3, 5 x 40 and 1 x 1
  // take the schedule for small results.
  const int sizes[][2] = {{33, 17}, {300, 211}, {300, 3}, {5, 40}, {1, 1}, {257, 5}};
  for (const bool from_interleaved : {false, true}) {
    for (const bool to_interleaved : {false, true}) {
      for (const int channels : {3, 4}) {
        for (const auto& [width, height] : sizes) {
          auto from = from_interleaved ? Interleaved<uint8_t>(90, 61, 3) : Picture<uint8_t>(90, 61, 3);
          auto to = to_interleaved ? Interleaved<uint8_t>(width, height, channels)
                                   : Picture<uint8_t>(width, height, channels);
          FillWithNoise(&from);
          ASSERT_EQ(Resize(&from, width, height, &to), 0);
          int wrong = 0;
          for (int c = 0; c < channels; ++c) {
            for (int y = 0; y < height; ++y) {
              for (int x = 0; x < width; ++x) wrong += to(x, y, c) != Expected(from, width, height, x, y, c);
            }
          }
          EXPECT_EQ(wrong, 0) << width << " x " << height << " x " << channels << from_interleaved << to_interleaved;
        }
      }
    }
  }
}

TEST(ResizeImageBilinear, ComputesATileFromThePartThatItNeeds) {
  Picture<uint8_t> photo(400, 300, 3), whole(200, 150, 3), tile(40, 20, 3);
  FillWithNoise(&photo);
  ASSERT_EQ(Resize(&photo, 200, 150, &whole), 0);
  tile.min[0] = 100;
  tile.min[1] = 50;

  // With a null host the call computes no pixels, but fills in the region it would read.
  buffer_t part;
  ASSERT_EQ(resize_image_bilinear(&part, 400, 300, 3, 200, 150, 3, &tile), 0);
  // Source columns are about 2.005 apart. Column 100 starts at 200 and column 139 at 278, which
  // also needs 279: 80 columns in all.
  EXPECT_THAT(part.min, ElementsAre(200, 100, 0, 0));
  EXPECT_THAT(part.extent, ElementsAre(80, 40, 3, 0));
  Picture<uint8_t> needed(part.extent[0], part.extent[1], 3);
  for (int c = 0; c < 3; ++c) {
    for (int y = 0; y < part.extent[1]; ++y) {
      for (int x = 0; x < part.extent[0]; ++x) needed(x, y, c) = photo(x + 200, y + 100, c);
    }
  }
  needed.min[0] = 200;
  needed.min[1] = 100;
  ASSERT_EQ(resize_image_bilinear(&needed, 400, 300, 3, 200, 150, 3, &tile), 0);
  for (int x = 100; x < 140; ++x) EXPECT_EQ(tile(x, 60, 1), whole(x, 60, 1));
  // Now source column 279 is missing, which the last column of the tile needs.
  needed.extent[0] = 79;
  EXPECT_EQ(resize_image_bilinear(&needed, 400, 300, 3, 200, 150, 3, &tile), -4);
}

TEST(ResizeImageBilinear, OneColumnAtEachEdge) {
  Picture<uint8_t> photo(400, 300, 3), whole(200, 150, 3);
  FillWithNoise(&photo);
  ASSERT_EQ(Resize(&photo, 200, 150, &whole), 0);
  // A single column takes the schedule for small results, the whole image the one with vectors.
  // Both must agree, also where the source ends.
  for (const int x : {0, 199}) {
    Picture<uint8_t> column(1, 150, 3);
    column.min[0] = x;
    ASSERT_EQ(Resize(&photo, 200, 150, &column), 0);
    for (int y = 0; y < 150; ++y) EXPECT_EQ(column(x, y, 1), whole(x, y, 1));
  }
}

TEST(ResizeImageBilinear, RefusesFewerRowsThanAStrip) {
  Picture<uint8_t> from(8, 8), to(8, 3);
  // Up to a full height of 4, strips have one row, so 3 rows will do. From 5 on they have 4 rows,
  // and an output of 3 can't hold one.
  EXPECT_EQ(Resize(&from, 8, 4, &to), 0);
  EXPECT_EQ(Resize(&from, 8, 5, &to), -4);
}

}  // namespace
