#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace brisel_editing_auto_enhance_halide::redeye {

struct Point {
  int x = 0, y = 0;

  bool operator==(const Point& other) const { return x == other.x && y == other.y; }
};

struct Color {
  uint8_t red = 0, green = 0, blue = 0;

  bool operator==(const Color& other) const { return red == other.red && green == other.green && blue == other.blue; }
};

// One value a pixel, packed row by row. Eye tiles and all that is computed from them have this form.
template <class Value>
struct PixelMap {
  PixelMap(int width, int height, Value value = Value())
      : width(width), height(height), pixels(static_cast<size_t>(width) * height, value) {}

  bool Contains(Point point) const { return point.x >= 0 && point.x < width && point.y >= 0 && point.y < height; }
  Value& operator[](Point point) { return pixels[static_cast<size_t>(point.y) * width + point.x]; }
  const Value& operator[](Point point) const { return pixels[static_cast<size_t>(point.y) * width + point.x]; }

  int width, height;
  std::vector<Value> pixels;
};

using ColorImage = PixelMap<Color>;
using FloatMap = PixelMap<float>;
using Mask = PixelMap<uint8_t>;  // 0 or kMarked

constexpr uint8_t kMarked = 255;

}  // namespace brisel_editing_auto_enhance_halide::redeye
