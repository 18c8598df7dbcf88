#include "base/image/crop.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>

#include "base/image/pixel_vector.h"
#include "base/port/logging.h"
#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::base::image {
namespace {

bool IsInside(const PixelRect& rect, const ImageDataWrapper& image) {
  return image.data() && rect.x >= 0 && rect.y >= 0 && rect.width >= 1 && rect.height >= 1 &&
         rect.width <= image.width() - rect.x && rect.height <= image.height() - rect.y;
}

// A place between four pixels of the source.
struct Sample {
  Sample(const ImageDataWrapper& image, float x, float y) {
    x = std::clamp(x, 0.0f, static_cast<float>(image.width() - 1));
    y = std::clamp(y, 0.0f, static_cast<float>(image.height() - 1));
    const int column = static_cast<int>(x), row = static_cast<int>(y);
    const int pixel = BytesPerPixel(image.type());
    top_left = image.data() + size_t{1} * image.stride() * row + size_t{1} * pixel * column;
    right = column + 1 < image.width() ? pixel : 0;
    down = row + 1 < image.height() ? image.stride() : 0;
    weight_x = x - column;
    weight_y = y - row;
  }

  template <class Value, class Load>
  Value Blend(Load load) const {
    const Value left = load(top_left) * (1 - weight_y) + load(top_left + down) * weight_y;
    const Value next = load(top_left + right) * (1 - weight_y) + load(top_left + right + down) * weight_y;
    return left * (1 - weight_x) + next * weight_x + 0.5f;
  }

  const uint8_t* top_left;
  ptrdiff_t right, down;
  float weight_x, weight_y;
};

// How the rectangle of a turned image lies on the image itself.
class Turn {
 public:
  Turn(const ImageDataWrapper& image, float degrees, const PixelRect& rect)
      : image_(image),
        cosine_(std::cos(-degrees * 0.017453294f)),
        sine_(std::sin(-degrees * 0.017453294f)),
        centre_x_(image.width() * 0.5f),
        centre_y_(image.height() * 0.5f),
        rect_(rect) {}

  void FillRow(int y, uint8_t* out) const {
    const float row = rect_.y + y - centre_y_;
    const float row_x = centre_x_ - sine_ * row, row_y = centre_y_ + cosine_ * row;
    // Each place from its own column: sums along the row would drift.
    for (int x = 0; x < rect_.width; ++x) {
      const float column = rect_.x + x - centre_x_;
      const Sample sample(image_, row_x + cosine_ * column, row_y + sine_ * column);
      if (image_.type() == ImageDataType_RGBA8) {
        StoreOpaquePixel(sample.Blend<PixelVector>(LoadPixel), out + 4 * x);
      } else {
        out[x] = static_cast<uint8_t>(sample.Blend<float>([](const uint8_t* byte) { return float{1} * *byte; }));
      }
    }
  }

 private:
  const ImageDataWrapper& image_;
  const float cosine_, sine_, centre_x_, centre_y_;
  const PixelRect rect_;
};

}  // namespace

std::unique_ptr<ImageDataWrapper> CropImage(const ImageDataWrapper& image, const PixelRect& rect) {
  if (!IsInside(rect, image)) return nullptr;
  auto* data = const_cast<uint8_t*>(image.PixelPointer(rect.x, rect.y));
  return ImageDataWrapper(data, rect.width, rect.height, image.stride(), image.type(), false).Clone();
}

void CropImageInPlace(const PixelRect& rect, ImageDataWrapper* image) {
  if (!IsInside(rect, *image)) {
    LOG(FATAL) << "Crop rect (" << rect.x << ", " << rect.y << ", " << rect.width << ", " << rect.height
               << ") is invalid for image size: (" << image->width() << ", " << image->height() << ").";
  }
  const int stride = rect.width * BytesPerPixel(image->type());
  uint8_t* packed = image->data();
  for (int y = 0; y < rect.height; ++y) {
    std::memmove(packed + size_t{1} * stride * y, image->PixelPointer(rect.x, rect.y + y), stride);
  }
  image->SetPacked(rect.width, rect.height);
}

std::unique_ptr<ImageDataWrapper> StraightenImage(const ImageDataWrapper& image, float degrees, const PixelRect& rect,
                                                  thread::WorkerThreadPool* pool) {
  auto straight = std::make_unique<ImageDataWrapper>(rect.width, rect.height, image.type());
  const Turn turn(image, degrees, rect);
  pool->RunBands(rect.height, [&](int first, int end) {
    for (int y = first; y < end; ++y) turn.FillRow(y, straight->RowPointer(y));
  });
  return straight;
}

void StraightenImageInPlace(float degrees, const PixelRect& rect, thread::WorkerThreadPool* pool,
                            ImageDataWrapper* image) {
  if (std::abs(degrees) < 0.01f && IsInside(rect, *image)) {
    CropImageInPlace(rect, image);
  } else {
    StraightenImage(*image, degrees, rect, pool)->MoveTo(image);
  }
}

}  // namespace brisel_mobile_tamm::base::image
