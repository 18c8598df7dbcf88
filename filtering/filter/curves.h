#pragma once

#include <array>
#include <functional>
#include <string>

#include "base/application_if.h"
#include "base/opengles2/texture.h"

namespace brisel_mobile_tamm::filtering::filter {

// A picture of the host that holds curves: each row gives every level another one. A picture that is missing or too
// small is logged and leaves every level as it is.
class CurvePicture {
 public:
  // With two pixels a level in pictures 512 wide.
  CurvePicture(ApplicationIF* application, const std::string& name, int width = 256);

  int width() const { return width_; }  // as the host has it
  int height() const { return image_ ? image_->height() : 1; }

  // The level's red, green and blue, as bytes. Rows outside the picture give its first or last.
  std::array<float, 3> Rgb(int row, int level) const;
  uint8_t Level(int row, int level) const { return static_cast<uint8_t>(Rgb(row, level)[0]); }

  // The row of a slider from -100 (the last) to 100 (the first).
  int RowOfSlider(int value) const;
  int NearestRowOfSlider(int value) const;  // rounded, where the other truncates

 private:
  ApplicationIF::Image image_;
  const int width_, pixels_per_level_;
};

// Makes a texture of 512 texels from a curve on 256 levels: level i at texel 2i, halfway values between, so that a
// linear read gives every level exactly. Shaders read value v at (510 v + 0.5) / 512.
void UploadCurve(const std::function<std::array<float, 3>(int level)>& curve, base::opengles2::Texture* texture);
void UploadGreyCurve(const std::function<float(int level)>& curve, base::opengles2::Texture* texture);

// What a table of so many values has at a place between them. Each is the first of four bytes.
float SampleByteTableLinear(const uint8_t* table, float x, int count);

}  // namespace brisel_mobile_tamm::filtering::filter
