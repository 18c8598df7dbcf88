/*
 * Areas exist in two forms here, as lists of points and as masks, with conversions both ways.
 * Masks are grown, shrunk and split into connected areas; lists are measured and tested. Growing
 * works on lines, first along the rows and then along the columns, which makes the cost
 * independent of the distance.
 */
#include "editing/auto_enhance/redeye/region.h"

#include <algorithm>
#include <cstdint>

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

// Steps, not pixels: 89 steps reach across 90 pixels.
constexpr int kEyeBoxSpan = 89;

// One pass does both directions. Writes go to the current pixel or behind it, so a pixel just
// labelled is never taken for a source. The first value of last lies n + 1 before the line, out of
// reach of pixel 0.
void DilateLine(uint8_t* line, int count, int step, uint8_t label, int n) {
  int last = -n - 1;  // where the label was last found, not written
  for (int i = 0; i < count; ++i) {
    if (line[i * step] == label) {
      // Pixels up to last + n are labelled already. With n = 3 and labels at 0 and 9, pixels 1 to
      // 3 are filled going forward and 6 to 8 from here.
      for (int before = std::max(last + n + 1, i - n); before < i; ++before) line[before * step] = label;
      last = i;
    } else if (i - last <= n) {
      line[i * step] = label;
    }
  }
}

// Pixels that hold 0 and touch one that holds the target, corners included, take the value.
void SpreadRing(FloatMap* map, float target, float value) {
  for (int y = 0; y < map->height; ++y) {
    for (int x = 0; x < map->width; ++x) {
      // Exact comparison works because SpreadRings derives the next target by the same subtraction
      // that gave the value written here.
      if ((*map)[{x, y}] != target) continue;
      for (int near_y = std::max(y - 1, 0); near_y <= std::min(y + 1, map->height - 1); ++near_y) {
        for (int near_x = std::max(x - 1, 0); near_x <= std::min(x + 1, map->width - 1); ++near_x) {
          float& near = (*map)[{near_x, near_y}];
          if (near <= 0) near = value;
        }
      }
    }
  }
}

}  // namespace

void Bounds::Include(Point point) {
  min_x = std::min(min_x, point.x);
  min_y = std::min(min_y, point.y);
  max_x = std::max(max_x, point.x);
  max_y = std::max(max_y, point.y);
}

Bounds RegionBounds(const Region& region) {
  // An empty region gives the same box as the single point 0, 0.
  if (region.empty()) return {};
  // Starting from the default box would pull every minimum down to 0.
  Bounds bounds = {region[0].x, region[0].y, region[0].x, region[0].y};
  for (const Point point : region) bounds.Include(point);
  return bounds;
}

Point RegionCentroid(const Region& region) {
  int sum_x = 0, sum_y = 0;
  for (const Point point : region) {
    sum_x += point.x;
    sum_y += point.y;
  }
  const int count = static_cast<int>(region.size());
  return {sum_x / count, sum_y / count};
}

bool FitsInEyeBox(const Bounds& bounds) { return bounds.FitIn(kEyeBoxSpan); }

bool IsRegionEnclosed(const Region& region, const Mask& mask) {
  return std::all_of(region.begin(), region.end(), [&](Point point) {
    const auto [x, y] = point;
    // The rim is ruled out first, since the neighbours read below would lie outside the mask.
    if (x <= 0 || y <= 0 || x >= mask.width - 1 || y >= mask.height - 1) return false;
    return mask[point] && mask[{x - 1, y}] && mask[{x, y - 1}] && mask[{x + 1, y}] && mask[{x, y + 1}];
  });
}

Stats RegionStats(const FloatMap& map, const Region& region) {
  // The region needs at least one point. As only a greater value replaces the maximum, first_max
  // is the earliest of equals.
  Stats stats = {map[region[0]], map[region[0]], 0, region[0]};
  float sum = 0;
  for (const Point point : region) {
    const float value = map[point];
    sum += value;
    stats.min = std::min(stats.min, value);
    if (value > stats.max) {
      stats.max = value;
      stats.first_max = point;
    }
  }
  stats.mean = sum / region.size();
  return stats;
}

Mask RasterizeRegion(const Region& region, int width, int height) {
  Mask mask(width, height);
  for (const Point point : region) {
    if (mask.Contains(point)) mask[point] = kMarked;
  }
  return mask;
}

Region CollectNonZero(const Mask& mask) {
  Region region;
  // Points come out row by row, whatever order they had before they were drawn into the mask.
  for (int y = 0; y < mask.height; ++y) {
    for (int x = 0; x < mask.width; ++x) {
      if (mask[{x, y}]) region.push_back({x, y});
    }
  }
  return region;
}

std::vector<Region> ConnectedRegions(Mask mask) {
  std::vector<Region> regions;
  for (int y = 0; y < mask.height; ++y) {
    for (int x = 0; x < mask.width; ++x) {
      if (!mask[{x, y}]) continue;
      regions.push_back(GrowRegion(mask.width, mask.height, {x, y}, [&](Point point) { return mask[point] != 0; }));
      // Erasing the area keeps the scan from meeting it again; the mask is a copy, so the caller's
      // stays whole.
      for (const Point point : regions.back()) mask[point] = 0;
    }
  }
  return regions;
}

void DilateLabel(Mask* mask, uint8_t label, int n) {
  uint8_t* pixels = mask->pixels.data();
  // The columns spread what the rows have labelled, so one pixel becomes a square, 7 by 7 for n =
  // 3. Nothing outside the picture counts as a source, and marked areas do not shrink from its
  // edge.
  for (int y = 0; y < mask->height; ++y) DilateLine(pixels + y * mask->width, mask->width, 1, label, n);
  for (int x = 0; x < mask->width; ++x) DilateLine(pixels + x, mask->height, mask->width, label, n);
}

void Close(Mask* mask, int n) {
  // Growing has to come first. With n = 4 a gap of 8 disappears for good, while one of 9 keeps a
  // line of zeros that widens it again.
  DilateLabel(mask, kMarked, n);
  DilateLabel(mask, 0, n);
}

void SpreadRings(FloatMap* map, int rings) {
  // Three rings get 0.75, 0.5 and 0.25; the step is chosen so that the last stays above 0.
  const float step = 1.0f / (rings + 1);
  float value = 1;
  for (int ring = 0; ring < rings; ++ring, value -= step) SpreadRing(map, value, value - step);
}

}  // namespace brisel_editing_auto_enhance_halide::redeye
