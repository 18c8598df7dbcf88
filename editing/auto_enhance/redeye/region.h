#pragma once

#include <array>
#include <vector>

#include "editing/auto_enhance/redeye/pixel_map.h"

namespace brisel_editing_auto_enhance_halide::redeye {

// Points in the order in which they were found; the first of equals wins in several decisions.
using Region = std::vector<Point>;

struct Bounds {
  int min_x = 0, min_y = 0, max_x = 0, max_y = 0;

  void Include(Point point);

  // Whether neither side spans more than the given number of steps from pixel to pixel.
  bool FitIn(int span) const { return max_x - min_x <= span && max_y - min_y <= span; }
};

Bounds RegionBounds(const Region& region);

// Of a region that is not empty, both coordinates cut to whole pixels.
Point RegionCentroid(const Region& region);

// Whether an area is no larger than a pupil can be in an eye tile.
bool FitsInEyeBox(const Bounds& bounds);

// Whether the mask holds every point with its four neighbours, and no point lies on the edge of the picture.
bool IsRegionEnclosed(const Region& region, const Mask& mask);

struct Stats {
  float min, max, mean;
  Point first_max;
};
Stats RegionStats(const FloatMap& map, const Region& region);

Mask RasterizeRegion(const Region& region, int width, int height);
Region CollectNonZero(const Mask& mask);

// The marked areas of a mask, each connected by the sides of its pixels, in the order of their first pixels.
std::vector<Region> ConnectedRegions(Mask mask);

// Every pixel at most n rows and n columns away from one that holds the label takes it. With kMarked the marked areas
// grow, with 0 they shrink.
void DilateLabel(Mask* mask, uint8_t label, int n);

// Fills gaps and notches up to twice n wide.
void Close(Mask* mask, int n);

// Surrounds the pixels that hold 1 with rings of falling values, each one pixel wide, over pixels that hold 0.
void SpreadRings(FloatMap* map, int rings);

// Those that share a side with a point; they may lie outside the picture.
inline std::array<Point, 4> NeighboursOf(Point point) {
  const auto [x, y] = point;
  return {{{x - 1, y}, {x, y - 1}, {x + 1, y}, {x, y + 1}}};
}

// The seed, and all that connects to it by the sides of pixels for which accepts( point ) holds.
template <class Accepts>
Region GrowRegion(int width, int height, Point seed, const Accepts& accepts) {
  Mask visited(width, height);
  visited[seed] = kMarked;
  Region region = {seed};
  for (size_t next = 0; next < region.size(); ++next) {
    for (const Point neighbour : NeighboursOf(region[next])) {
      if (!visited.Contains(neighbour) || visited[neighbour] || !accepts(neighbour)) continue;
      visited[neighbour] = kMarked;
      region.push_back(neighbour);
    }
  }
  return region;
}

// The same for pixels that are at least as large as the level.
inline Region GrowRegionFloat(const FloatMap& map, Point seed, float level) {
  return GrowRegion(map.width, map.height, seed, [&](Point point) { return map[point] >= level; });
}

}  // namespace brisel_editing_auto_enhance_halide::redeye
