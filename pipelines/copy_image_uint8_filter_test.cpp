#include "pipelines/copy_image_uint8_filter.h"

#include <gtest/gtest.h>

#include <numeric>

#include "pipelines/picture_testing.h"

namespace {

enum Layout { kPlanar, kPixels, kRows, kTurnedRound };

Picture<uint8_t> Make(Layout layout, int width, int height, int channels) {
  Picture<uint8_t> picture(width, height, channels);
  int* stride = picture.stride;
  if (layout == kPixels) stride[0] = channels, stride[1] = width * channels, stride[2] = 1;
  if (layout == kRows) stride[1] = width * channels, stride[2] = width;
  if (layout == kTurnedRound) {
    picture.host += picture.elements.size() - 1;
    for (int d = 0; d < 4; ++d) stride[d] = -stride[d];
  }
  return picture;
}

TEST(CopyImageUint8Filter, AnyLayoutIntoAnyOther) {
  const int sizes[][2] = {{67, 45}, {16, 5}, {15, 40}, {40, 4}, {1, 1}};
  for (const auto& [width, height] : sizes) {
    for (const Layout from_layout : {kPlanar, kPixels, kRows, kTurnedRound}) {
      for (const Layout to_layout : {kPlanar, kPixels, kRows, kTurnedRound}) {
        for (const auto& [from_channels, to_channels] : {std::pair(4, 3), {3, 4}, {1, 1}}) {
          auto from = Make(from_layout, width, height, from_channels), to = Make(to_layout, width, height, to_channels);
          std::iota(from.elements.begin(), from.elements.end(), 0);
          ASSERT_EQ(copy_image_uint8_filter(&from, &to), 0);
          int wrong = 0;
          for (int c = 0; c < to_channels; ++c) {
            for (int y = 0; y < height; ++y) {
              for (int x = 0; x < width; ++x) wrong += to(x, y, c) != (c < from_channels ? from(x, y, c) : 255);
            }
          }
          EXPECT_EQ(wrong, 0) << width << " x " << height << ", from " << from_layout << " to " << to_layout;
        }
      }
    }
  }
}

TEST(CopyImageUint8Filter, WhatTheInputDoesNotCoverIs255) {
  Picture<uint8_t> from(50, 30), to(80, 60);
  from.min[0] = from.min[1] = 10;
  ASSERT_EQ(copy_image_uint8_filter(&from, &to), 0);
  for (int y = 0; y < 60; ++y) {
    for (int x = 0; x < 80; ++x) ASSERT_EQ(to(x, y), x >= 10 && x < 60 && y >= 10 && y < 40 ? 0 : 255) << x << " " << y;
  }
}

TEST(CopyImageUint8Filter, LeavesTheEndsOfRowsAlone) {
  Picture<uint8_t> from(40, 20), to(64, 20);
  to.extent[0] = 40;
  std::fill(to.elements.begin(), to.elements.end(), 9);
  ASSERT_EQ(copy_image_uint8_filter(&from, &to), 0);
  EXPECT_EQ(to(39, 7), 0);
  EXPECT_EQ(to(40, 7), 9);
}

TEST(CopyImageUint8Filter, RefusesAnEmptyInput) {
  Picture<uint8_t> from(40, 20), to(40, 20);
  from.extent[3] = 0;
  EXPECT_EQ(copy_image_uint8_filter(&from, &to), -4);
}

}  // namespace
