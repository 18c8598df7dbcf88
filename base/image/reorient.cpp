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
void CopyRow(const uint8_t* in, ptrdiff_t step, int count, Pixel* out) {
  auto* pixel = reinterpret_cast<const Pixel*>(in);
  if (step == sizeof(Pixel)) {
    std::copy(pixel, pixel + count, out);
  } else if (step == -ptrdiff_t{sizeof(Pixel)}) {
    std::reverse_copy(pixel + 1 - count, pixel + 1, out);
  } else {
    for (int x = 0; x < count; ++x, in += step) out[x] = *reinterpret_cast<const Pixel*>(in);
  }
}

template <class Pixel>
void Copy(const Walk& walk, ImageDataWrapper* target) {
  // Where rows become columns, blocks of both images stay in the cache.
  constexpr int kBlock = 64;
  const int width = target->width(), height = target->height();
  const int block_width = std::abs(walk.column) == sizeof(Pixel) ? width : kBlock;
  for (int top = 0; top < height; top += kBlock) {
    const int bottom = std::min(top + kBlock, height);
    for (int left = 0; left < width; left += block_width) {
      const int count = std::min(block_width, width - left);
      for (int y = top; y < bottom; ++y) {
        CopyRow(walk.origin + walk.row * y + walk.column * left, walk.column, count,
                reinterpret_cast<Pixel*>(target->PixelPointer(left, y)));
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

void ReorientImageInPlace(Orientation orientation, ImageDataWrapper* image) {
  if (orientation.code() != 0) ReorientImage(*image, orientation)->MoveTo(image);
}

std::unique_ptr<ImageDataWrapper> RotateImage90(const ImageDataWrapper& image, bool clockwise) {
  return ReorientImage(image, Orientation(clockwise ? 1 : 3));
}

}  // namespace brisel_mobile_tamm::base::image
