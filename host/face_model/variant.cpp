/*
 * Chooses how a training face is lit and draws it that way into a larger square picture.
 * SetAnyLight fills the light, gamma, exposure and sharpening of a variant and leaves its geometry
 * alone; Enlarged then applies both to the patch.
 */
#include "host/face_model/variant.h"

#include <algorithm>
#include <cmath>

#include "host/face_model/opencv.h"

namespace face_model {

void Variant::SetAnyLight(const eim_ByteImage& patch, std::mt19937* random) {
  light_x = Within(0.3f, random);
  light_y = Within(0.2f, random);
  // Gamma is solved from lightness ^ gamma = skin, with skin drawn between 0.2 and 0.7. A patch of
  // mean 0.6 that is to be 0.3 gets log(0.3) / log(0.6) = 2.36. The limits keep extreme patches
  // from losing their contrast.
  const double lightness = cv::mean(Wrapped(patch))[0] / 255, skin = 0.45f + Within(0.25f, random);
  gamma = float(std::clamp(std::log(skin) / std::log(lightness), 0.67, 3.0));
  exposure = std::exp(Within(0.5f, random));
  sharpening = 0.6f + Within(0.6f, random);
}

float Within(float limit, std::mt19937* random) {
  return std::uniform_real_distribution<float>(-limit, limit)(*random);
}

eim_ByteImage Enlarged(const eim_ByteImage& patch, const Variant& variant, int side, int margin) {
  const int total = side + 2 * margin;
  const int from = patch.width();
  const float scale = float(side) / float(from) * variant.size, middle = float(total) / 2;
  const float cosine = std::cos(variant.roll) / scale, sine = std::sin(variant.roll) / scale;
  const float flip = (variant.mirrored ? -1 : 1) / variant.width;
  // From the centre of a pixel in the picture to that in the patch.
  const float shift = 0.5f - middle;
  // Goes from the picture to the patch, as WARP_INVERSE_MAP expects. The middle of the picture
  // meets the middle of the patch, less dx and dy, so a positive dx moves an unmirrored face to
  // the right.
  const cv::Matx23f to_patch(flip * cosine, flip * sine,
                             float(from) / 2 - 0.5f + flip * (shift * (cosine + sine) - variant.dx),  //
                             -sine, cosine, float(from) / 2 - 0.5f + shift * (cosine - sine) - variant.dy);
  cv::Mat picture;
  cv::warpAffine(Wrapped(patch), picture, to_patch, {total, total}, cv::INTER_CUBIC | cv::WARP_INVERSE_MAP,
                 cv::BORDER_REPLICATE);

  cv::Mat blurred;
  cv::GaussianBlur(picture, blurred, {}, 0.8 * scale);
  cv::addWeighted(picture, 1 + variant.sharpening, blurred, -variant.sharpening, 0, picture);

  eim_ByteImage result(total, total);
  for (int y = 0; y < total; ++y) {
    for (int x = 0; x < total; ++x) {
      const float light = 1 + variant.light_x * (x / middle - 1) + variant.light_y * (y / middle - 1);
      const float value = 255 * std::pow(picture.at<uint8_t>(y, x) / 255.0f, variant.gamma) * light * variant.exposure;
      result.row(y)[x] = uint8_t(std::lround(std::clamp(value, 0.0f, 255.0f)));
    }
  }
  return result;
}

}  // namespace face_model
