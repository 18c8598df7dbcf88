#include "base/image/crop.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>

#include "base/port/logging.h"
#include "base/port/processor_clones.h"
#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::base::image {
namespace {

bool IsInside(const PixelRect& rect, const ImageDataWrapper& image) {
  return image.data() && IsInside(rect, image.width(), image.height());
}

// How the rectangle of a turned image lies on the image itself.
template <class Pixel>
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
    for (int x = 0; x < rect_.width; x += kRun) {
      Pixel run[kRun];
      FillRun(x, y, run);
      std::memcpy(out + sizeof(Pixel) * x, run, sizeof(Pixel) * std::min(kRun, rect_.width - x));
    }
  }

 private:
  // Pixels are made in runs, with an array for each of their values: the compiler then computes several at once.
  static constexpr int kRun = 32;

  // For each pixel of a run the four of the source around its place there, and how near the right and lower ones are.
  struct Surroundings {
    Pixel top_left[kRun], top_right[kRun], bottom_left[kRun], bottom_right[kRun];
    float right[kRun], down[kRun];
  };

  PROCESSOR_CLONES void FillRun(int first, int y, Pixel* out) const {
    Surroundings around;
    Find(first, y, &around);
    for (int i = 0; i < kRun; ++i) {
      if constexpr (sizeof(Pixel) == 4) {
        constexpr uint32_t kOpaque = 0xFF000000;
        out[i] = kOpaque | Blend(around, i, 16) << 16 | Blend(around, i, 8) << 8 | Blend(around, i, 0);
      } else {
        out[i] = Blend(around, i, 0);
      }
    }
  }

  PROCESSOR_CLONES void Find(int first, int y, Surroundings* around) const {
    const float row = rect_.y + y - centre_y_;
    const float row_x = centre_x_ - sine_ * row, row_y = centre_y_ + cosine_ * row;
    const int width = image_.width(), height = image_.height();
    const int last_column = std::max(width - 2, 0), last_row = std::max(height - 2, 0);
    int columns[kRun], rows[kRun];
    for (int i = 0; i < kRun; ++i) {
      // Each place from its own column: sums along the row would drift.
      const float column = rect_.x + first + i - centre_x_;
      const float source_x = Clamp(row_x + cosine_ * column, width - 1);
      const float source_y = Clamp(row_y + sine_ * column, height - 1);
      // The last pixel is the right or lower one of its pair.
      columns[i] = std::min(static_cast<int>(source_x), last_column);
      rows[i] = std::min(static_cast<int>(source_y), last_row);
      around->right[i] = source_x - columns[i];
      around->down[i] = source_y - rows[i];
    }
    const int right = width > 1 ? sizeof(Pixel) : 0, down = height > 1 ? image_.stride() : 0;
    for (int i = 0; i < kRun; ++i) {
      const uint8_t* pixel = image_.data() + size_t{1} * image_.stride() * rows[i] + sizeof(Pixel) * columns[i];
      around->top_left[i] = *reinterpret_cast<const Pixel*>(pixel);
      around->top_right[i] = *reinterpret_cast<const Pixel*>(pixel + right);
      around->bottom_left[i] = *reinterpret_cast<const Pixel*>(pixel + down);
      around->bottom_right[i] = *reinterpret_cast<const Pixel*>(pixel + down + right);
    }
  }

  // What is no number becomes 0.
  static float Clamp(float value, float most) {
    value = value > 0 ? value : 0;
    return value < most ? value : most;
  }

  static uint32_t Blend(const Surroundings& around, int i, int shift) {
    const auto channel = [shift](uint32_t pixel) {
      return static_cast<float>(static_cast<int>(pixel >> shift & 0xFF));
    };
    const float right = around.right[i], down = around.down[i];
    const float left_value = channel(around.top_left[i]) * (1 - down) + channel(around.bottom_left[i]) * down;
    const float right_value = channel(around.top_right[i]) * (1 - down) + channel(around.bottom_right[i]) * down;
    return static_cast<int>(left_value * (1 - right) + right_value * right + 0.5f);
  }

  const ImageDataWrapper& image_;
  const float cosine_, sine_, centre_x_, centre_y_;
  const PixelRect rect_;
};

template <class Pixel>
void Straighten(const ImageDataWrapper& image, float degrees, const PixelRect& rect, thread::WorkerThreadPool* pool,
                ImageDataWrapper* straight) {
  const Turn<Pixel> turn(image, degrees, rect);
  pool->RunBands(rect.height, [&](int first, int end) {
    for (int y = first; y < end; ++y) turn.FillRow(y, straight->RowPointer(y));
  });
}

}  // namespace

std::unique_ptr<ImageDataWrapper> CropImage(const ImageDataWrapper& image, const PixelRect& rect) {
  if (!IsInside(rect, image)) return nullptr;
  auto* data = const_cast<uint8_t*>(image.PixelPointer(rect.x, rect.y));
  auto view = std::make_unique<ImageDataWrapper>(data, rect.width, rect.height, image.stride(), image.type(), false);
  return view->IsPacked() ? std::move(view) : view->Clone();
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
  if (image.type() == ImageDataType_RGBA8) {
    Straighten<uint32_t>(image, degrees, rect, pool, straight.get());
  } else {
    Straighten<uint8_t>(image, degrees, rect, pool, straight.get());
  }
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

bool ApplyCropStraightenToImage(const CropGeometryState& state, thread::WorkerThreadPool* pool,
                                ImageDataWrapper* image) {
  if (!image->data() || image->width() < 1 || image->height() < 1 || image->type() != ImageDataType_RGBA8) return false;
  if (state.orientation.code() <= 3) ReorientImageInPlace(state.orientation, image);
  const int least = std::min({image->width(), image->height(), state.minimumSize});
  PixelRect rect = NormalizedRectToPixelRect(state.crop, image->width(), image->height());
  rect.width = std::max(rect.width, least);
  rect.height = std::max(rect.height, least);
  if (!IsInside(rect, *image)) return false;
  StraightenImageInPlace(state.angle, rect, pool, image);
  return true;
}

}  // namespace brisel_mobile_tamm::base::image
