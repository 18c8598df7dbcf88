/*
 * Rectangles painted on a grey tile stand in for pupils, skin and cloth, and the sizes of the two
 * regions found are compared with the expected numbers of points. Most cases sit right at a limit
 * of the search.
 */
#include "editing/auto_enhance/redeye/red_region.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

constexpr Color kGrey = {120, 120, 120}, kRed = {200, 40, 40}, kPaleRed = {210, 90, 80};

struct Patch {
  Color color;
  int x, y, width, height;
};

// Later patches cover earlier ones, which puts the speck on top of its cloth.
ColorImage Draw(int width, int height, const std::vector<Patch>& patches) {
  ColorImage tile(width, height, kGrey);
  for (const Patch& patch : patches) {
    for (int y = patch.y; y < patch.y + patch.height; ++y) {
      for (int x = patch.x; x < patch.x + patch.width; ++x) tile[{x, y}] = patch.color;
    }
  }
  return tile;
}

TEST(FindRedRegion, TakesCompactRedAreasWellInside) {
  // The sizes follow from the limits: 9 by 11 is 99 points, one too few; rows 124 to 143 pass the
  // last allowed row, 142; and 91 columns span 90 steps where 89 are allowed. In the last case 72
  // points are enough to win by redness beside 100, and only the eye region grows, to 110.
  const struct {
    const char* name;
    int width, height;
    std::vector<Patch> patches;
    size_t pupil, eye;  // points, 0 for none
  } cases[] = {
      {"a pupil", 192, 192, {{kRed, 80, 90, 20, 15}}, 300, 300},
      {"too small", 192, 192, {{kRed, 80, 90, 9, 11}}, 0, 0},
      {"too near to the left", 192, 192, {{kRed, 49, 90, 20, 20}}, 0, 0},
      {"just far enough", 192, 192, {{kRed, 50, 90, 20, 20}}, 400, 400},
      {"just too far down", 192, 192, {{kRed, 80, 124, 20, 20}}, 0, 0},
      {"a low tile", 192, 99, {{kRed, 80, 40, 20, 20}}, 0, 0},
      {"wider than an eye", 192, 192, {{kRed, 50, 80, 91, 30}}, 0, 0},
      {"a red thread", 192, 192, {{kRed, 60, 90, 80, 2}}, 0, 0},
      {"a speck of cloth like it",
       192,
       192,
       {{{205, 100, 90}, 20, 20, 150, 150}, {{212, 92, 82}, 80, 90, 20, 20}},
       0,
       0},
      {"the redder of two", 192, 192, {{kPaleRed, 60, 60, 20, 20}, {kRed, 100, 100, 18, 15}}, 270, 270},
      {"the larger if the redder is tiny", 192, 192, {{kPaleRed, 60, 60, 20, 20}, {kRed, 100, 100, 10, 10}}, 400, 400},
      {"a small one that grows", 192, 192, {{kPaleRed, 60, 60, 10, 10}, {kRed, 100, 100, 9, 8}}, 72, 110},
  };
  for (const auto& [name, width, height, patches, pupil, eye] : cases) {
    const std::optional<RedRegion> found = FindRedRegion(Draw(width, height, patches));
    EXPECT_EQ(found ? found->pupil.size() : 0, pupil) << name;
    EXPECT_EQ(found ? found->eye.size() : 0, eye) << name;
  }
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide::redeye
