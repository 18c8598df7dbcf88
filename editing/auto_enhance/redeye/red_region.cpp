/*
 * A tile's redness is cut at several levels, and the compact areas of all levels are gathered in
 * one mask. The areas of that mask are then connected anew, those near the rim are dropped, and
 * the reddest of the large ones becomes the pupil. Its gaps are closed, and a copy is grown if it
 * has too few points.
 */
#include "editing/auto_enhance/redeye/red_region.h"

#include <algorithm>

#include "editing/auto_enhance/redeye/colors.h"

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

// A pupil that runs into red surroundings at a low level may stand alone at a higher one, so each
// level is tried.
constexpr int kRednessLevels[] = {145, 155, 165, 175, 185, 195};
// In a tile 192 wide, columns 50 to 142 are allowed; a tile of 99 or less has no room at all.
constexpr int kMargin = 49;  // a pupil keeps more than this from every side of its tile
constexpr size_t kLeastPoints = 100;
constexpr int kClosing = 4;

bool LookAlike(Color a, Color b) { return ColorDistanceSquared(a, b) < 33 * 33; }

// Whether what looks like the colour and connects to the point is small. On skin this is asked for thousands of specks:
// going deep first reaches too far within some hundred steps.
bool IsSmallArea(const ColorImage& tile, Point start, Color color) {
  Mask visited(tile.width, tile.height);
  // Points are marked when they are put on the stack, not when taken off, so none is stacked
  // twice.
  visited[start] = kMarked;
  Bounds bounds = RegionBounds({start});
  std::vector<Point> open = {start};
  while (!open.empty()) {
    const Point point = open.back();
    open.pop_back();
    bounds.Include(point);
    if (!FitsInEyeBox(bounds)) return false;
    for (const Point neighbour : NeighboursOf(point)) {
      if (!tile.Contains(neighbour) || visited[neighbour] || !LookAlike(tile[neighbour], color)) continue;
      visited[neighbour] = kMarked;
      open.push_back(neighbour);
    }
  }
  return true;
}

// Whether an area is compact, and stays so when it takes in what looks like it around its middle.
bool IsCompact(const Region& region, const ColorImage& tile) {
  if (!FitsInEyeBox(RegionBounds(region))) return false;
  const Color mean = MeanColor(ColorsAt(tile, region));
  const Point middle = RegionCentroid(region);
  // The middle of a ring or crescent may lie outside it and show another colour. There is nothing
  // to follow from there, and the size of the area alone decides.
  return !LookAlike(tile[middle], mean) || IsSmallArea(tile, middle, mean);
}

Mask FindCandidates(const ColorImage& tile, const PixelMap<uint8_t>& redness) {
  Mask candidates(tile.width, tile.height);
  for (const int level : kRednessLevels) {
    Mask red(tile.width, tile.height);
    std::transform(redness.pixels.begin(), redness.pixels.end(), red.pixels.begin(),
                   [level](uint8_t value) { return value > level ? kMarked : 0; });
    // Shrinking first removes threads up to two pixels wide, while a block of three shrinks to one
    // and grows back. The other order would fill gaps instead.
    DilateLabel(&red, 0, 1);
    DilateLabel(&red, kMarked, 1);
    for (const Region& region : ConnectedRegions(std::move(red))) {
      if (!IsCompact(region, tile)) continue;
      // Levels add up: an area too large at 145 marks nothing, but its core may still be marked at
      // 175.
      for (const Point point : region) candidates[point] = kMarked;
    }
  }
  return candidates;
}

bool IsWellInside(const Region& region, const ColorImage& tile) {
  const Bounds bounds = RegionBounds(region);
  return bounds.min_x > kMargin && bounds.min_y > kMargin && bounds.max_x < tile.width - kMargin &&
         bounds.max_y < tile.height - kMargin;
}

int MeanRedness(const PixelMap<uint8_t>& redness, const Region& region) {
  int sum = 0;
  for (const Point point : region) sum += redness[point];
  return sum / static_cast<int>(region.size());
}

// The reddest of the large ones, the first of equals.
const Region& ChoosePupil(const std::vector<Region>& regions, size_t largest, const PixelMap<uint8_t>& redness) {
  // With areas of 400 and 270 points the limit is about 240 and the smaller may win by its
  // redness; one of 100 points may not.
  const size_t large = static_cast<size_t>(0.6 * largest);
  const Region* reddest = &regions[0];
  int most = 0;
  for (const Region& region : regions) {
    if (region.size() < large) continue;
    const int mean = MeanRedness(redness, region);
    if (mean <= most) continue;
    most = mean;
    reddest = &region;
  }
  return *reddest;
}

Region GrowToLeastSize(const Region& pupil, const ColorImage& tile) {
  Mask mask = RasterizeRegion(pupil, tile.width, tile.height);
  // The pupil must have at least one point, or the mask would never grow and the loop never end. A
  // pupil of 9 by 8 points has 72 and becomes 11 by 10, or 110, in one round.
  for (size_t count = pupil.size(); count < kLeastPoints;
       count = std::count(mask.pixels.begin(), mask.pixels.end(), kMarked)) {
    DilateLabel(&mask, kMarked, 1);
  }
  Close(&mask, kClosing);
  return CollectNonZero(mask);
}

}  // namespace

std::optional<RedRegion> FindRedRegion(const ColorImage& tile) {
  const PixelMap<uint8_t> redness = RednessMap(tile);
  std::vector<Region> regions = ConnectedRegions(FindCandidates(tile, redness));
  // This comes before the largest is sought, so that a big area at the rim cannot raise the limit
  // for the others.
  regions.erase(
      std::remove_if(regions.begin(), regions.end(), [&](const Region& region) { return !IsWellInside(region, tile); }),
      regions.end());
  size_t largest = 0;
  for (const Region& region : regions) largest = std::max(largest, region.size());
  // Also taken when no region is left, which ChoosePupil relies on when it reads the first.
  if (largest < kLeastPoints) return std::nullopt;

  Mask pupil = RasterizeRegion(ChoosePupil(regions, largest, redness), tile.width, tile.height);
  Close(&pupil, kClosing);
  RedRegion found;
  found.pupil = CollectNonZero(pupil);
  found.eye = GrowToLeastSize(found.pupil, tile);
  return found;
}

}  // namespace brisel_editing_auto_enhance_halide::redeye
