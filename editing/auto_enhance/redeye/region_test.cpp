/*
 * Small masks, some drawn as text, pin down the area operations: how far growing reaches, what
 * closing fills, which pixels connect and in what order they are listed. The order matters as much
 * as the contents, because callers settle ties by it.
 */
#include "editing/auto_enhance/redeye/region.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <string>

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

using testing::ElementsAre;
using testing::SizeIs;

Mask Draw(const std::vector<std::string>& rows) {
  Mask mask(rows[0].size(), rows.size());
  for (int y = 0; y < mask.height; ++y) {
    for (int x = 0; x < mask.width; ++x) mask[{x, y}] = rows[y][x] == '#' ? kMarked : 0;
  }
  return mask;
}

TEST(Region, DilationReachesEveryPixelWithinRowsAndColumns) {
  Mask mask(40, 23);
  // Two seeds lie in opposite corners, and the other three are close enough for their squares to
  // overlap.
  const Region seeds = {{0, 0}, {17, 9}, {19, 9}, {18, 14}, {39, 22}};
  for (const Point seed : seeds) mask[seed] = kMarked;
  DilateLabel(&mask, kMarked, 3);
  for (int y = 0; y < mask.height; ++y) {
    for (int x = 0; x < mask.width; ++x) {
      bool near = false;
      for (const Point seed : seeds) near |= std::abs(seed.x - x) <= 3 && std::abs(seed.y - y) <= 3;
      EXPECT_EQ((mask[{x, y}]), near ? kMarked : 0) << x << ", " << y;
    }
  }
}

TEST(Region, ClosingFillsGapsAndKeepsOutlines) {
  Mask mask(30, 30);
  for (int y = 8; y < 22; ++y) {
    // A slit of two columns splits a square of 14. Closing must fill it without moving the
    // outline, hence exactly 196 points.
    for (int x = 8; x < 22; ++x) mask[{x, y}] = x == 14 || x == 15 ? 0 : kMarked;
  }
  Close(&mask, 4);
  EXPECT_THAT(CollectNonZero(mask), SizeIs(14 * 14));
}

TEST(Region, AreasConnectBySidesOnly) {
  const std::vector<Region> regions = ConnectedRegions(Draw({
      "##..#",
      "#..#.",
      "..##.",
  }));
  // The pixel at 4, 0 touches the next area only by a corner and stays alone. Within an area,
  // neighbours are listed left, up, right, down, which fixes the order expected here.
  ASSERT_THAT(regions, SizeIs(3));
  EXPECT_THAT(regions[0], ElementsAre(Point{0, 0}, Point{1, 0}, Point{0, 1}));
  EXPECT_THAT(regions[1], ElementsAre(Point{4, 0}));
  EXPECT_THAT(regions[2], ElementsAre(Point{3, 1}, Point{3, 2}, Point{2, 2}));
}

TEST(Region, GrowsFromASeedThatDoesNotPassItself) {
  // The seed is taken without being asked about, so even a test that accepts nothing yields one
  // point.
  const auto nothing = [](Point) { return false; };
  EXPECT_THAT(GrowRegion(5, 5, {2, 2}, nothing), ElementsAre(Point{2, 2}));
}

TEST(Region, IsEnclosedOnlyWithAllNeighboursInside) {
  const Mask mask = Draw({
      "#####",
      "#####",
      "###.#",
      "#####",
  });
  EXPECT_TRUE(IsRegionEnclosed({{1, 1}, {2, 1}, {1, 2}}, mask));
  EXPECT_FALSE(IsRegionEnclosed({{1, 1}, {3, 1}}, mask));  // above the hole
  EXPECT_FALSE(IsRegionEnclosed({{0, 1}}, mask));          // on the picture's edge
}

TEST(Region, FitsInAnEyeBoxUpTo90Pixels) {
  // Columns 10 to 99 are 90 pixels but 89 steps, the most that fits.
  EXPECT_TRUE(FitsInEyeBox(RegionBounds({{10, 10}, {99, 99}})));
  EXPECT_FALSE(FitsInEyeBox(RegionBounds({{10, 10}, {100, 10}})));
  EXPECT_FALSE(FitsInEyeBox(RegionBounds({{10, 10}, {10, 100}})));
}

TEST(Region, RingsFallOffAroundAnArea) {
  FloatMap map(20, 20);
  map[{10, 10}] = 1;
  SpreadRings(&map, 3);
  // The row above the marked pixel is read. Corners count as touching, so columns 10 and 11 both
  // lie in the first ring, 13 gets 0.25 and 14 stays 0.
  for (int x = 10; x < 20; ++x) EXPECT_NEAR((map[{x, 9}]), x < 11 ? 0.75 : x < 14 ? (14 - x) / 4.0 : 0, 1e-6) << x;
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide::redeye
