#include "filtering/filter/curves.h"

#include <algorithm>

#include "base/math/trunc_to_int.h"
#include "base/port/logging.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

std::unique_ptr<base::image::ImageDataWrapper> Load(ApplicationIF* application, const std::string& name, int width) {
  auto image = application->LoadBitmapResource(name, base::image::ImageDataType_RGBA8);
  if (image && image->width() >= width && image->height() >= 1) return image;
  LOG(ERROR) << "The curves " << name << " are missing or less than " << width << " wide";
  return nullptr;
}

}  // namespace

CurvePicture::CurvePicture(ApplicationIF* application, const std::string& name, int width)
    : image_(Load(application, name, width)), pixels_per_level_(width / 256) {}

std::array<uint8_t, 3> CurvePicture::Rgb(int row, int level) const {
  if (!image_) return {static_cast<uint8_t>(level), static_cast<uint8_t>(level), static_cast<uint8_t>(level)};
  const uint8_t* pixel = image_->PixelPointer(level * pixels_per_level_, std::clamp(row, 0, height() - 1));
  return {pixel[0], pixel[1], pixel[2]};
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

}  // namespace brisel_mobile_tamm::filtering::filter
