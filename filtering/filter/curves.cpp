#include "filtering/filter/curves.h"

#include <algorithm>

#include "base/math/trunc_to_int.h"
#include "base/port/logging.h"

namespace brisel_mobile_tamm::filtering::filter {

CurvePicture::CurvePicture(ApplicationIF* application, const std::string& name, int width)
    : image_(application->LoadBitmapResource(name, base::image::ImageDataType_RGBA8)),
      width_(image_ ? image_->width() : width),
      pixels_per_level_(width / 256) {
  if (image_ && width_ >= width && image_->height() >= 1) return;
  LOG(ERROR) << "The curves " << name << " are missing or less than " << width << " wide";
  image_ = nullptr;
}

std::array<float, 3> CurvePicture::Rgb(int row, int level) const {
  if (!image_) return {float(level), float(level), float(level)};
  const uint8_t* pixel = image_->PixelPointer(level * pixels_per_level_, std::clamp(row, 0, height() - 1));
  return {float(pixel[0]), float(pixel[1]), float(pixel[2])};
}

int CurvePicture::RowOfSlider(int value) const {
  return std::clamp(base::TruncToInt((1 - (value + 100) * 0.005f) * height()), 0, height() - 1);
}

int CurvePicture::NearestRowOfSlider(int value) const {
  return std::clamp(base::TruncToInt((1 - (value + 100) * 0.005f) * height() + 0.5f), 0, height() - 1);
}

void UploadCurve(const std::function<std::array<float, 3>(int level)>& curve, base::opengles2::Texture* texture) {
  uint8_t texels[512][4];
  std::array<float, 3> value = curve(0);
  for (int level = 0; level < 256; ++level) {
    const std::array<float, 3> next = curve(std::min(level + 1, 255));
    for (int c = 0; c < 3; ++c) {
      texels[2 * level][c] = base::TruncToInt<uint8_t>(value[c] + 0.5f);
      texels[2 * level + 1][c] = base::TruncToInt<uint8_t>((value[c] + next[c]) * 0.5f + 0.5f);
    }
    texels[2 * level][3] = texels[2 * level + 1][3] = 255;
    value = next;
  }
  texture->Upload(512, 1, texels);
}

void UploadGreyCurve(const std::function<float(int level)>& curve, base::opengles2::Texture* texture) {
  UploadCurve(
      [&](int level) {
        const float grey = curve(level);
        return std::array<float, 3>{grey, grey, grey};
      },
      texture);
}

float SampleByteTableLinear(const uint8_t* table, float x, int count) {
  x = std::clamp(x, 0.0f, count - 1.0f);
  const int low = static_cast<int>(x);
  const float from = table[4 * low], to = table[4 * std::min(low + 1, count - 1)];
  return from + (to - from) * (x - low);
}

}  // namespace brisel_mobile_tamm::filtering::filter
