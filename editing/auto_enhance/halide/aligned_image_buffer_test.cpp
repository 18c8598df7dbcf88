#include "editing/auto_enhance/halide/aligned_image_buffer.h"

#include <gtest/gtest.h>

#include <vector>

namespace brisel_editing_auto_enhance_halide {
namespace {

uint8_t* At(const buffer_t& buffer, int x, int y, int channel) {
  return buffer.host + buffer.elem_size * (x * buffer.stride[0] + y * buffer.stride[1] + channel * buffer.stride[2]);
}

void Fill(buffer_t* buffer) {
  for (int y = 0; y < buffer->extent[1]; ++y) {
    for (int x = 0; x < buffer->extent[0]; ++x) {
      for (int c = 0; c < buffer->extent[2]; ++c) *At(*buffer, x, y, c) = 50 * c + 10 * y + x;
    }
  }
}

TEST(AlignedImageBuffer, LaysOutRowsOnTheAlignment) {
  const struct {
    AlignedImageBuffer::Layout layout;
    int width, height, channels;
    std::vector<int> strides;
  } cases[] = {
      {AlignedImageBuffer::INTERLEAVED, 10, 2, 3, {3, 32, 1, 64}},
      {AlignedImageBuffer::PLANAR, 33, 5, 3, {1, 64, 320, 960}},
      {AlignedImageBuffer::ROW_INTERLEAVED, 33, 5, 3, {1, 192, 64, 960}},
      {AlignedImageBuffer::INTERLEAVED, 33, 5, 1, {1, 64, 320, 320}},
  };
  for (const auto& [layout, width, height, channels, strides] : cases) {
    AlignedImageBuffer image(layout);
    ASSERT_TRUE(image.InitFromDimensions(width, height, channels, 2, 32));
    const buffer_t& buffer = *image.buffer();
    EXPECT_EQ(std::vector<int>(buffer.stride, buffer.stride + 4), strides);
    EXPECT_EQ(reinterpret_cast<uintptr_t>(buffer.host) % 32, 0u);
    *At(buffer, width - 1, height - 1, channels - 1) = 1;  // inside the memory, as the address sanitizer sees
  }
}

TEST(AlignedImageBuffer, RefusesWhatItCannotHoldAndThenHoldsNothing) {
  AlignedImageBuffer image;
  const int refused[][4] = {{0, 1, 1, 1}, {1, 0, 1, 1},         {1, 1, 0, 1},
                            {1, 1, 1, 3}, {65536, 65536, 1, 1}, {30000, 30000, 3, 1}};
  for (const auto& [width, height, channels, element_size] : refused) {
    ASSERT_TRUE(image.InitFromDimensions(4, 4, 1, 1, 32));
    EXPECT_FALSE(image.InitFromDimensions(width, height, channels, element_size, 32));
    EXPECT_EQ(image.buffer()->host, nullptr);
  }
  ASSERT_TRUE(image.InitFromDimensions(4, 4, 1, 1, 32));
  image.Free();
  ASSERT_TRUE(image.InitFromDimensions(4, 4, 1, 1, 32));
  EXPECT_NE(image.buffer()->host, nullptr);
}

TEST(AlignedImageBuffer, CopiesBetweenAllLayouts) {
  const AlignedImageBuffer::Layout layouts[] = {AlignedImageBuffer::INTERLEAVED, AlignedImageBuffer::PLANAR,
                                                AlignedImageBuffer::ROW_INTERLEAVED};
  for (const auto from : layouts) {
    for (const auto to : layouts) {
      AlignedImageBuffer source(from), copy(to);
      ASSERT_TRUE(source.InitFromDimensions(9, 8, 3, 4, 32));
      Fill(source.buffer());
      ASSERT_TRUE(copy.InitFromBuffer(source.buffer()));
      for (int c = 0; c < 3; ++c) EXPECT_EQ(*At(*copy.buffer(), 8, 7, c), 50 * c + 78);
    }
  }
}

TEST(AlignedImageBuffer, ACopyLiesWhereTheImageDoes) {
  AlignedImageBuffer image, copy;
  ASSERT_TRUE(image.InitFromDimensions(9, 8, 3, 1, 32));
  Fill(image.buffer());
  image.buffer()->min[0] = 5;
  image.buffer()->min[1] = 20;
  ASSERT_TRUE(copy.InitFromBuffer(image.buffer()));
  EXPECT_EQ(copy.buffer()->min[1], 20);
  EXPECT_EQ(*At(*copy.buffer(), 8, 7, 2), 178);
  ASSERT_TRUE(copy.InitFromDimensions(9, 8, 3, 1, 32));
  EXPECT_EQ(copy.buffer()->min[1], 0);
}

TEST(AlignedImageBuffer, CopiesWhatBothImagesCover) {
  AlignedImageBuffer source, target;
  ASSERT_TRUE(source.InitFromDimensions(9, 8, 3, 1, 32));
  ASSERT_TRUE(target.InitFromDimensions(6, 20, 1, 1, 32));
  Fill(source.buffer());
  std::fill_n(target.buffer()->host, target.buffer()->stride[3], 255);
  target.buffer()->min[0] = 5;  // columns 5 to 10 of the plane that both lie in
  target.buffer()->min[1] = -2;
  ASSERT_TRUE(CopyBufferContents(source.buffer(), target.buffer()));
  EXPECT_EQ(*At(*target.buffer(), 0, 2, 0), 5);
  EXPECT_EQ(*At(*target.buffer(), 3, 9, 0), 78);
  EXPECT_EQ(*At(*target.buffer(), 4, 9, 0), 255);
  EXPECT_EQ(*At(*target.buffer(), 3, 1, 0), 255);

  AlignedImageBuffer wide;
  ASSERT_TRUE(wide.InitFromDimensions(9, 8, 3, 2, 32));
  EXPECT_FALSE(CopyBufferContents(source.buffer(), wide.buffer()));
  wide.Free();
  EXPECT_FALSE(CopyBufferContents(source.buffer(), wide.buffer()));
}

TEST(AlignedImageBuffer, KnowsPermutations) {
  EXPECT_TRUE(internal::IsPermutation({1, 0}));
  EXPECT_TRUE(internal::IsPermutation(internal::IdentityPermutation(4)));
  EXPECT_FALSE(internal::IsPermutation({0, 0}));
  EXPECT_FALSE(internal::IsPermutation({0, 2}));
  EXPECT_FALSE(internal::IsPermutation({-1, 0}));
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
