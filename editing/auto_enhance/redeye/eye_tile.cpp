#include "editing/auto_enhance/redeye/eye_tile.h"

#include <algorithm>
#include <cmath>

#include "base/math/trunc_to_int.h"
#include "editing/auto_enhance/redeye/colors.h"
#include "editing/auto_enhance/redeye/copy_region.h"
#include "pipelines/resize_image_bilinear.h"

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

using brisel_mobile_tamm::base::TruncToInt;

constexpr int kTileSize = 192;

struct PhotoPixel {
  PhotoPixel(const buffer_t& photo, int x, int y)
      : red(photo.host + int64_t{x} * photo.stride[0] + int64_t{y} * photo.stride[1]),
        green(red + photo.stride[2]),
        blue(green + photo.stride[2]) {}

  uint8_t *red, *green, *blue;
};

ColorImage CropInclusive(const buffer_t& photo, const EyeBox& box) {
  ColorImage crop(box.x1 - box.x0 + 1, box.y1 - box.y0 + 1);
  for (int y = 0; y < crop.height; ++y) {
    for (int x = 0; x < crop.width; ++x) {
      const PhotoPixel pixel(photo, std::clamp(box.x0 + x, 0, photo.extent[0] - 1),
                             std::clamp(box.y0 + y, 0, photo.extent[1] - 1));
      crop[{x, y}] = {*pixel.red, *pixel.green, *pixel.blue};
    }
  }
  return crop;
}

buffer_t Describe(ColorImage* image) {
  static_assert(sizeof(Color) == 3);
  return {0, &image->pixels[0].red, {image->width, image->height, 3}, {3, 3 * image->width, 1}, {}, 1, false, false};
}

std::optional<ColorImage> ScaleToEyeTile(ColorImage crop) {
  const int longer = std::max(crop.width, crop.height);
  const int width = int64_t{kTileSize} * crop.width / longer;
  const int height = int64_t{kTileSize} * crop.height / longer;
  if (width == 0 || height == 0) return std::nullopt;
  if (longer == kTileSize) return crop;

  ColorImage tile(width, height);
  buffer_t from = Describe(&crop), to = Describe(&tile);
  if (resize_image_bilinear(&from, crop.width, crop.height, 3, width, height, 3, &to) != 0) return std::nullopt;
  return tile;
}

}  // namespace

std::optional<ColorImage> CutEyeTile(const buffer_t& photo, const EyeBox& box) {
  if (box.x1 < box.x0 || box.y1 < box.y0) return std::nullopt;
  return ScaleToEyeTile(CropInclusive(photo, box));
}

void BlendEyeTile(const ColorImage& before, const ColorImage& after, const EyeBox& box, buffer_t* photo) {
  const int tile_steps = before.width - 1;
  const int box_steps = std::max(1, box.x1 - box.x0);  // one scale serves both directions
  const Rect visible =
      IntersectRects({box.x0, box.y0, box.x1 + 1, box.y1 + 1}, {0, 0, photo->extent[0], photo->extent[1]});
  for (int y = visible.y0; y < visible.y1; ++y) {
    for (int x = visible.x0; x < visible.x1; ++x) {
      const int tile_x = std::min(before.width - 2, tile_steps * (x - box.x0) / box_steps);
      const int tile_y = std::min(before.height - 2, tile_steps * (y - box.y0) / box_steps);
      const Point nearest[] = {{tile_x, tile_y}, {tile_x + 1, tile_y + 1}, {tile_x + 1, tile_y}, {tile_x, tile_y + 1}};
      const auto unchanged = [&](Point point) { return before[point] == after[point]; };
      if (std::all_of(std::begin(nearest), std::end(nearest), unchanged)) continue;

      const PhotoPixel pixel(*photo, x, y);
      const Color color = {*pixel.red, *pixel.green, *pixel.blue};
      float red = 0, green = 0, blue = 0, weights = 0;
      for (const Point point : nearest) {
        const Color from = before[point], to = after[point];
        const float weight = 1 / std::sqrt(ColorDistanceSquared(color, from) + 1e-12);
        red += (to.red - from.red) * weight;
        green += (to.green - from.green) * weight;
        blue += (to.blue - from.blue) * weight;
        weights += weight;
      }
      *pixel.red = TruncToInt<uint8_t>(color.red + red / weights + 0.5f);
      *pixel.green = TruncToInt<uint8_t>(color.green + green / weights + 0.5f);
      *pixel.blue = TruncToInt<uint8_t>(color.blue + blue / weights + 0.5f);
    }
  }
}

}  // namespace brisel_editing_auto_enhance_halide::redeye
