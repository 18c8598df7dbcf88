#include "host/face_model/pictures.h"

#include <cmath>
#include <cstring>
#include <stdexcept>

#include "host/face_model/files.h"
#include "host/face_model/opencv.h"
#include "pipelines/resize_image_bilinear.h"
#include "vtk_DCR.h"

namespace face_model {
namespace {

cv::Mat ReadPicture(const std::string& file) {
  cv::Mat picture = cv::imread(file, cv::IMREAD_COLOR);
  if (picture.empty()) throw std::runtime_error("can't read " + file);
  cv::cvtColor(picture, picture, cv::COLOR_BGR2RGB);
  return picture;
}

Photo Resized(const std::string& file, const cv::Mat& picture, int long_side) {
  const int longer = std::max(picture.cols, picture.rows);
  Photo photo;
  photo.name = file.substr(file.rfind('/') + 1);
  photo.scale = float(long_side) / float(longer);
  photo.width = std::max(1, int(int64_t(picture.cols) * long_side / longer));
  photo.height = std::max(1, int(int64_t(picture.rows) * long_side / longer));
  photo.pixels.resize(size_t(photo.width) * photo.height * 3);
  buffer_t from = PixelBuffer(picture.data, picture.cols, picture.rows, 3, 3 * picture.cols);
  buffer_t to = PixelBuffer(photo.pixels.data(), photo.width, photo.height, 3, 3 * photo.width);
  if (resize_image_bilinear(&from, picture.cols, picture.rows, 3, photo.width, photo.height, 3, &to) != 0) {
    throw std::runtime_error("can't resize " + file);
  }
  return photo;
}

}  // namespace

Photo ReadPhoto(const std::string& file) { return Resized(file, ReadPicture(file), kLongSide); }

Photo ReadSmallPhoto(const std::string& file) {
  const cv::Mat picture = ReadPicture(file);
  return Resized(file, picture, std::min(kLongSide, std::max(picture.cols, picture.rows)));
}

eim_ByteImage Grey(const Photo& photo) {
  vtk_DCR carrier;
  if (!carrier.putImage(photo.pixels.data(), photo.width, photo.height, vtk_RGB_BYTE)) {
    throw std::runtime_error("the vision library refuses " + photo.name);
  }
  return carrier.carrier().record<eim_ByteImage>(epi_MAIN_BYTE_IMAGE);
}

std::vector<eim_ByteImage> ReadPatches(const std::string& file) {
  const std::string bytes = ReadFile(file);
  constexpr size_t kPixels = kFaceSide * kFaceSide, kPatchBytes = kPixels * sizeof(double);
  const size_t header = bytes.size() < 10 ? 0 : 10 + uint8_t(bytes[8]) + 256 * size_t(uint8_t(bytes[9]));
  if (header == 0 || header > bytes.size() || (bytes.size() - header) % kPatchBytes != 0 ||
      bytes.find("'<f8'") > header || bytes.find(", 25, 25)") > header) {
    throw std::runtime_error(file + " holds no patches of 25 x 25 doubles");
  }
  std::vector<eim_ByteImage> patches;
  for (size_t at = header; at < bytes.size(); at += kPatchBytes) {
    double values[kPixels];
    std::memcpy(values, bytes.data() + at, kPatchBytes);
    eim_ByteImage& patch = patches.emplace_back(kFaceSide, kFaceSide);
    for (size_t i = 0; i < kPixels; ++i) {
      patch.row(int32(i / kFaceSide))[i % kFaceSide] = uint8_t(std::lround(255 * std::clamp(values[i], 0.0, 1.0)));
    }
  }
  return patches;
}

float Within(float limit, std::mt19937* random) {
  return std::uniform_real_distribution<float>(-limit, limit)(*random);
}

Variant InAnyLight(std::mt19937* random) {
  Variant variant;
  variant.light_x = Within(0.3f, random);
  variant.light_y = Within(0.2f, random);
  variant.gamma = std::exp(Within(0.4f, random));
  variant.exposure = std::exp(Within(0.5f, random));
  variant.sharpening = 0.6f + Within(0.6f, random);
  return variant;
}

eim_ByteImage Enlarged(const eim_ByteImage& patch, const Variant& variant, int side, int margin) {
  const int total = side + 2 * margin;
  const float scale = float(side) / kFaceSide * variant.size, middle = float(total) / 2;
  const float cosine = std::cos(variant.roll) / scale, sine = std::sin(variant.roll) / scale;
  const float flip = variant.mirrored ? -1 : 1;
  // From the centre of a pixel in the picture to that in the patch.
  const float shift = 0.5f - middle;
  const cv::Matx23f to_patch(flip * cosine, flip * sine,
                             kFaceSide / 2.0f - 0.5f + flip * (shift * (cosine + sine) - variant.dx),  //
                             -sine, cosine, kFaceSide / 2.0f - 0.5f + shift * (cosine - sine) - variant.dy);
  cv::Mat source(kFaceSide, kFaceSide, CV_8U), picture;
  for (int y = 0; y < kFaceSide; ++y) std::copy_n(patch.row(y), kFaceSide, source.ptr(y));
  cv::warpAffine(source, picture, to_patch, {total, total}, cv::INTER_CUBIC | cv::WARP_INVERSE_MAP,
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
