#include "base/image/copy_rect.h"

#include <cstring>

namespace brisel_mobile_tamm::base::image {

bool CopyRect(const ImageDataWrapper& source, const PixelRect& rect, int x, int y, ImageDataWrapper* destination) {
  if (!source.data() || !destination->data() || source.type() != destination->type()) return false;
  if (!IsInside(rect, source.width(), source.height())) return false;
  if (!IsInside({x, y, rect.width, rect.height}, destination->width(), destination->height())) return false;
  const size_t size = size_t{1} * rect.width * BytesPerPixel(source.type());
  for (int row = 0; row < rect.height; ++row) {
    std::memcpy(destination->PixelPointer(x, y + row), source.PixelPointer(rect.x, rect.y + row), size);
  }
  return true;
}

bool CopyIntoRegion(const ImageDataWrapper& source, int x, int y, ImageDataWrapper* destination) {
  return CopyRect(source, {0, 0, source.width(), source.height()}, x, y, destination);
}

void FillChannel(const PixelRect& rect, int channel, uint8_t value, ImageDataWrapper* image) {
  const int step = BytesPerPixel(image->type());
  for (int y = rect.y; y < rect.y + rect.height; ++y) {
    uint8_t* byte = image->PixelPointer(rect.x, y) + channel;
    for (int x = 0; x < rect.width; ++x, byte += step) *byte = value;
  }
}

}  // namespace brisel_mobile_tamm::base::image
