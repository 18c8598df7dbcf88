#include "filtering/rendering/ant_blur.h"

#include <algorithm>
#include <cmath>

#include "base/image/pixel_vector.h"
#include "base/math/trunc_to_int.h"
#include "filtering/rendering/sweep.h"

namespace brisel_mobile_tamm::filtering::rendering {
namespace {

using base::TruncToInt;
using base::image::ImageDataWrapper;
using base::image::LoadPixel;
using base::image::LoadPixelIntegers;
using base::image::PixelIntegers;
using base::image::PixelVector;
using base::image::StorePixel;
using base::image::StorePixelIntegers;
using base::thread::WorkerThreadPool;

constexpr double kPi = 3.14159265358979323846;

// coefficient_at( x, y ) is how much of itself a pixel keeps.
template <class CoefficientAt>
void SweepFloat(ImageDataWrapper* image, WorkerThreadPool* pool, const CoefficientAt& coefficient_at) {
  uint8_t* const pixels = image->data();
  const int width = image->width();
  const auto at = [=](int x, int y) { return pixels + (size_t{1} * width * y + x) * 4; };
  for (Direction direction : kAllDirections) {
    Sweep(
        direction, width, image->height(), pool, [=](int x, int y) { return LoadPixel(at(x, y)); },
        [=](int x, int y, PixelVector* state) {
          uint8_t* const pixel = at(x, y);
          const uint8_t alpha = pixel[3];
          const float coefficient = coefficient_at(x, y);
          *state = LoadPixel(pixel) * coefficient + *state * (1 - coefficient);
          StorePixel(*state + 0.5f, pixel);
          pixel[3] = alpha;
        });
  }
}

void SweepConstant(ImageDataWrapper* image, float coefficient, WorkerThreadPool* pool) {
  SweepFloat(image, pool, [coefficient](int, int) { return coefficient; });
}

// A picture's distances in units of that from the centre to the farthest corner, as 15-bit fractions.
class FixedDistances {
 public:
  FixedDistances(const ImageDataWrapper& image, UnitCentre centre) {
    const int x = TruncToInt(image.width() * centre.x), y = TruncToInt(image.height() * centre.y);
    const float dx = x < image.width() / 2 ? image.width() - x : x;
    const float dy = y < image.height() / 2 ? image.height() - y : y;
    farthest_ = std::max(std::sqrt(dx * dx + dy * dy), 1.0f);
    step_ = TruncToInt(32767 / farthest_);
    start_x_ = TruncToInt(x / farthest_ * 32767);
    start_y_ = TruncToInt(y / farthest_ * 32767);
  }

  float farthest() const { return farthest_; }  // in pixels
  int X(int column) const { return start_x_ - column * step_; }
  int Y(int row) const { return start_y_ - row * step_; }

 private:
  float farthest_;
  int step_, start_x_, start_y_;
};

int Square(int x, int y, int shift) {
  return static_cast<int>(std::min<int64_t>((int64_t{x} * x + int64_t{y} * y) >> shift, 4095));
}

using Weights = std::vector<uint16_t>;  // 15-bit fractions, one a pixel

template <class Weight>
Weights ComputeWeights(const ImageDataWrapper& image, const FixedDistances& distances, WorkerThreadPool* pool,
                       const Weight& weight) {
  Weights weights(size_t{1} * image.width() * image.height());
  pool->RunBands(image.height(), [&](int first, int end) {
    for (int y = first; y < end; ++y) {
      uint16_t* const row = &weights[size_t{1} * image.width() * y];
      for (int x = 0; x < image.width(); ++x) row[x] = weight(distances.X(x), distances.Y(y));
    }
  });
  return weights;
}

// In integers, with the state in 7-bit fractions. Nothing is rounded, so each pass may darken a pixel by one level.
Picture SweepWeighted(const ImageDataWrapper& image, const Weights& weights, WorkerThreadPool* pool) {
  Picture blurred = image.Clone();
  uint8_t* const pixels = blurred->data();
  const uint16_t* const all_weights = weights.data();
  const int width = image.width();
  for (Direction direction : kAllDirections) {
    Sweep(
        direction, width, image.height(), pool,
        [=](int x, int y) { return LoadPixelIntegers(pixels + (size_t{1} * width * y + x) * 4) << 7; },
        [=](int x, int y, PixelIntegers* state) {
          const size_t index = size_t{1} * width * y + x;
          uint8_t* const pixel = pixels + index * 4;
          const uint8_t alpha = pixel[3];
          const int weight = all_weights[index];
          *state = (*state * (32767 - weight) + (LoadPixelIntegers(pixel) << 7) * weight) >> 15;
          StorePixelIntegers(*state >> 7, pixel);
          pixel[3] = alpha;
        });
  }
  return blurred;
}

using Table = std::vector<int16_t>;

template <class Entry>
Table MakeTable(int size, const Entry& entry) {
  Table table(size);
  for (int i = 0; i < size; ++i) table[i] = TruncToInt<int16_t>(entry(i));
  return table;
}

const Table& RootTable() {
  static const Table& table = *new Table(MakeTable(4096, [](int i) { return 32767 * std::sqrt(i / 4096.0f); }));
  return table;
}

// A turn is 4096.
const Table& SineTable() {
  static const Table& table = *new Table(MakeTable(4096, [](int i) { return 32767 * std::sin(2 * kPi * i / 4096); }));
  return table;
}

// The direction of a point, a turn in 65536 parts.
int PolarAngle(int dx, int dy) {
  if (dx == 0 && dy == 0) return 0;
  int x = dx, y = dy, base = 0;
  if (dy < 0) x = -dx, y = -dy, base = 32768;
  if (x < 0) {
    const int turned = -x;
    x = y, y = turned, base += 16384;
  }
  if (y > x) {
    const int turned = y - x;
    x += y, y = turned, base |= 8192;
  }
  if (2 * y > x) {
    const int turned = 2 * y - x;
    x = 2 * x + y, y = turned, base += 4836;
  }
  return static_cast<int>(int64_t{9672} * y / x) + base;
}

float Mean(const uint8_t* pixel) { return (pixel[0] + pixel[1] + pixel[2]) * 0.33333334f; }

// Follows the brightness from above or below.
class Envelope {
 public:
  enum Side { kUpper, kLower };

  Envelope(const ImageDataWrapper& image, WorkerThreadPool* pool, Side side, float rate)
      : image_(image), pool_(pool), side_(side), rate_(rate), map_(size_t{1} * image.width() * image.height()) {}

  std::vector<uint8_t> Compute() {
    ForEachPixel([&](size_t i, const uint8_t* pixel) { map_[i] = Mean(pixel); });
    constexpr float kRates[] = {1, 1.25f, 1.75f, 2.125f};
    for (int i = 0; i < 4; ++i) Follow(kAllDirections[i], rate_ * kRates[i]);

    // What follows the brightness closely needs no smoothing.
    std::vector<uint8_t> difference(map_.size());
    ForEachPixel([map = map_.data(), out = difference.data()](size_t i, const uint8_t* pixel) {
      out[i] = TruncToInt<uint8_t>(std::abs(map[i] + 0.5f - Mean(pixel)));
    });
    for (Direction direction : kAllDirections) Smooth(direction, difference);
    return Dithered();
  }

 private:
  template <class Function>
  void ForEachPixel(const Function& function) const {
    pool_->RunBands(image_.height(), [&](int first, int end) {
      const Function own_function = function;
      const int width = image_.width();
      size_t i = size_t{1} * width * first;
      for (int y = first; y < end; ++y) {
        const uint8_t* pixel = image_.RowPointer(y);
        for (int x = 0; x < width; ++x, pixel += 4) own_function(i++, pixel);
      }
    });
  }

  template <class Step>
  void Run(Direction direction, const Step& step) {
    const int width = image_.width();
    const auto index = [width](int x, int y) { return size_t{1} * width * y + x; };
    Sweep(
        direction, width, image_.height(), pool_, [&](int x, int y) { return map_[index(x, y)]; },
        [=](int x, int y, float* state) { step(index(x, y), state); });
  }

  void Follow(Direction direction, float rate) {
    Run(direction, [rate, side = side_, map = map_.data()](size_t i, float* state) {
      const float value = map[i];
      const float k = std::abs(*state - value) * 0.0125f * rate;
      const float followed = k * value + (1 - k) * *state;
      *state = side == kUpper ? std::max(followed, value) : std::min(followed, value);
      map[i] = *state;
    });
  }

  void Smooth(Direction direction, const std::vector<uint8_t>& difference) {
    Run(direction, [differences = difference.data(), map = map_.data()](size_t i, float* state) {
      const float k = 0.2f - differences[i] * 0.0007843137f;
      map[i] = *state = k * map[i] + (1 - k) * *state;
    });
  }

  // The same on every call: a map must not flicker when it is computed again. The random numbers are the powers of
  // 48271, so each band finds its first by itself.
  std::vector<uint8_t> Dithered() const {
    std::vector<uint8_t> bytes(map_.size());
    const size_t width = image_.width();
    pool_->RunBands(image_.height(), [width, map = map_.data(), out = bytes.data()](int first, int end) {
      const size_t behind = width * end;
      uint64_t random = Power(48271, width * first);
      for (size_t i = width * first; i < behind; ++i) {
        random = random * 48271 % kModulus;
        out[i] = static_cast<uint8_t>(std::min(map[i] + random / 2147483646.0f, 255.0f));
      }
    });
    return bytes;
  }

  static constexpr uint64_t kModulus = 0x7FFFFFFF;

  static uint64_t Power(uint64_t base, size_t exponent) {
    uint64_t power = 1;
    for (; exponent > 0; exponent /= 2, base = base * base % kModulus) {
      if (exponent % 2 == 1) power = power * base % kModulus;
    }
    return power;
  }

  const ImageDataWrapper& image_;
  WorkerThreadPool* const pool_;
  const Side side_;
  const float rate_;
  std::vector<float> map_;
};

}  // namespace

Picture AntBlurConstantAnt(const ImageDataWrapper& image, float coefficient, WorkerThreadPool* pool) {
  Picture blurred = image.Clone();
  SweepConstant(blurred.get(), coefficient, pool);
  return blurred;
}

Picture AntBlurTuneImageFilter(const ImageDataWrapper& image, WorkerThreadPool* pool) {
  Picture planes = image.Clone();
  for (int round = 0; round < 2; ++round) SweepConstant(planes.get(), 0.1f, pool);
  pool->RunBands(image.height(), [&](int first, int end) {
    for (int y = first; y < end; ++y) {
      const uint8_t* source = image.RowPointer(y);
      uint8_t* pixel = planes->RowPointer(y);
      for (int x = 0; x < image.width(); ++x, source += 4, pixel += 4) {
        if (Mean(pixel) < Mean(source)) {
          for (int c = 0; c < 3; ++c) {
            const float level = source[c] * 0.003921569f, difference = 2 * (pixel[c] - source[c]) * 0.003921569f;
            pixel[c] = TruncToInt<uint8_t>(0.5f + (level + std::atan(difference) * 0.36363637f) * 255);
          }
        }
        for (int c = 0; c < 3; ++c) pixel[c] = 255 - pixel[c];
        const int bright = TruncToInt(0.5f + (pixel[0] + pixel[1] + pixel[2]) * 0.6666667f);
        int below[3];
        for (int c = 0; c < 3; ++c) below[c] = std::clamp(bright - pixel[c], 0, 255);
        const int mean = TruncToInt(0.5f + (below[0] + below[1] + below[2]) * 0.33333334f);
        for (int c = 0; c < 3; ++c) pixel[c] = (below[c] + 1 + mean) / 2;
        pixel[3] = 255 - mean;
      }
    }
  });
  return planes;
}

Picture AntBlurFixedPoint(const ImageDataWrapper& image, UnitCentre centre, float size, float strength,
                          WorkerThreadPool* pool) {
  const FixedDistances distances(image, centre);
  const float sharp = size * 0.5f * std::min(image.width(), image.height()) / distances.farthest();
  const int sharp_part = TruncToInt<uint16_t>(sharp * 4095);
  const Table nearness = MakeTable(4096, [](int i) { return 4095 * (1 - std::sqrt(i / 4095.0)); });
  const Table power = MakeTable(4096, [&](int i) { return std::pow(i / 4096.0, strength) * 32767; });
  const Weights weights = ComputeWeights(image, distances, pool, [&](int dx, int dy) {
    const int near = std::min(nearness[Square(dx, dy, 18)] + sharp_part, 4095);
    return std::max<int>(power[near], 1310);
  });
  return SweepWeighted(image, weights, pool);
}

Picture AntBlur(const ImageDataWrapper& image, UnitCentre centre, float size, float strength, WorkerThreadPool* pool) {
  const int width = image.width(), height = image.height();
  const int centre_x = TruncToInt(width * centre.x), centre_y = TruncToInt(height * centre.y);
  const float farthest = FixedDistances(image, centre).farthest();
  const float sharp = size * 0.5f * std::min(width, height);
  std::vector<float> coefficients(size_t{1} * width * height);
  pool->RunBands(height, [&](int first, int end) {
    for (int y = first; y < end; ++y) {
      for (int x = 0; x < width; ++x) {
        const float distance = std::hypot(centre_x - x, centre_y - y);
        const float near = std::max(1 - std::max(distance - sharp, 0.0f) / farthest, 0.0f);
        coefficients[size_t{1} * width * y + x] = std::clamp(std::pow(near, strength), 0.04f, 1.0f);
      }
    }
  });
  Picture blurred = image.Clone();
  SweepFloat(blurred.get(), pool, [&](int x, int y) { return coefficients[size_t{1} * width * y + x]; });
  return blurred;
}

Picture AntBlurEllipticalFixedPoint(const ImageDataWrapper& image, const Ellipse& ellipse, WorkerThreadPool* pool) {
  const FixedDistances distances(image, ellipse.centre);
  const double reach = 0.95 + ellipse.reach * 0.4;
  const int scale_x = TruncToInt(32767 / (reach * (ellipse.radius_x + 0.55)));
  const int scale_y = TruncToInt(32767 / (reach * (ellipse.radius_y + 0.55)));
  const int offset = -(TruncToInt(6553.4 / distances.farthest()) >> 1);
  const int turn = TruncToInt(std::fmod(ellipse.angle * 651.8986469044033, 4096));
  const Table &root = RootTable(), &sine = SineTable();
  const Weights weights = ComputeWeights(image, distances, pool, [&](int dx, int dy) {
    const int angle = (PolarAngle(dx, dy) >> 4) - turn;
    const int distance = root[Square(dx, dy, 18)];
    const int u = scale_x * (offset - ((sine[(angle + 1024) & 4095] * distance) >> 16)) >> 15;
    const int v = scale_y * (offset - ((sine[angle & 4095] * distance) >> 16)) >> 15;
    const int near = 32767 - root[Square(u, v, 17)];
    return std::max((near * near) >> 15, 3276);
  });
  return SweepWeighted(image, weights, pool);
}

std::unique_ptr<DramaEnvelopes> AntBlurDrama(const ImageDataWrapper& image, WorkerThreadPool* pool) {
  constexpr float kFine = 0.02f, kCoarse = 0.06f;
  return std::make_unique<DramaEnvelopes>(DramaEnvelopes{image.width(), image.height(),
                                                         Envelope(image, pool, Envelope::kUpper, kFine).Compute(),
                                                         Envelope(image, pool, Envelope::kLower, kFine).Compute(),
                                                         Envelope(image, pool, Envelope::kUpper, kCoarse).Compute(),
                                                         Envelope(image, pool, Envelope::kLower, kCoarse).Compute()});
}

}  // namespace brisel_mobile_tamm::filtering::rendering
