#include "base/image/reorient.h"

#include <algorithm>
#include <cstring>

namespace brisel_mobile_tamm::base::image {
namespace {

// How the source is walked: where the result's first pixel lies, and what one column and one row of the result mean in
// bytes there.
struct Walk {
  const uint8_t* origin;
  ptrdiff_t column, row;
};

Walk WalkOf(const ImageDataWrapper& image, Orientation orientation) {
  const ptrdiff_t right = BytesPerPixel(image.type()), down = image.stride();
  const uint8_t* top_left = image.data();
  const uint8_t* top_right = top_left + right * (image.width() - 1);
  const uint8_t* bottom_left = top_left + down * (image.height() - 1);
  const uint8_t* bottom_right = bottom_left + right * (image.width() - 1);
  switch (orientation.code()) {
    case 1:
      return {bottom_left, -down, right};
    case 2:
      return {bottom_right, -right, -down};
    case 3:
      return {top_right, down, -right};
    case 4:
      return {bottom_left, right, -down};
    case 5:
      return {top_left, down, right};
    case 6:
      return {top_right, -right, down};
    case 7:
      return {bottom_right, -down, -right};
    default:
      return {top_left, right, down};
  }
}

template <class Pixel>
void Copy(const Walk& walk, ImageDataWrapper* target) {
  // Blocks whose source and target rows both stay in the cache.
  constexpr int kBlock = 32;
  for (int top = 0; top < target->height(); top += kBlock) {
    const int bottom = std::min(top + kBlock, target->height());
    for (int left = 0; left < target->width(); left += kBlock) {
      const int right = std::min(left + kBlock, target->width());
      for (int y = top; y < bottom; ++y) {
        auto* out = reinterpret_cast<Pixel*>(target->RowPointer(y));
        const uint8_t* in = walk.origin + walk.row * y + walk.column * left;
        for (int x = left; x < right; ++x, in += walk.column) out[x] = *reinterpret_cast<const Pixel*>(in);
      }
    }
  }
}

}  // namespace

std::unique_ptr<ImageDataWrapper> ReorientImage(const ImageDataWrapper& image, Orientation orientation) {
  const int width = orientation.SwapsSides() ? image.height() : image.width();
  const int height = orientation.SwapsSides() ? image.width() : image.height();
  auto target = std::make_unique<ImageDataWrapper>(width, height, image.type());
  if (width == 0 || height == 0) return target;
  const Walk walk = WalkOf(image, orientation);
  if (image.type() == ImageDataType_RGBA8) {
    Copy<uint32_t>(walk, target.get());
  } else {
    Copy<uint8_t>(walk, target.get());
  }
  return target;
}

}  // namespace brisel_mobile_tamm::base::image
