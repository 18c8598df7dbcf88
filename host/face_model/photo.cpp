/*
 * Reads a picture file, or a part of it, as packed RGB whose longer side is 800 pixels, and hands
 * the result to the vision library. CarrierOf wraps the pixels of a photo that ReadPhoto made, and
 * Grey takes the library's byte image out of such a carrier.
 */
#include "host/face_model/photo.h"

#include <algorithm>
#include <stdexcept>

#include "host/face_model/files.h"
#include "host/face_model/opencv.h"
#include "pipelines/resize_image_bilinear.h"

namespace face_model {

Photo ReadPhoto(const std::string& file, const ets_IntRect* part) {
  constexpr int kLongSide = 800;
  cv::Mat picture = cv::imread(file, cv::IMREAD_COLOR);
  if (picture.empty()) throw std::runtime_error("can't read " + file);
  Photo photo;
  if (part) {
    const ets_IntRect frame = part->intersect({0, 0, picture.cols, picture.rows});
    // The clone packs the rows of the part, which otherwise keep the stride of the whole picture,
    // while PixelBuffer is told 3 * cols below.
    picture = picture(cv::Rect(frame.vecMin.x, frame.vecMin.y, frame.width(), frame.height())).clone();
    photo.corner = {float(frame.vecMin.x), float(frame.vecMin.y)};
  }
  cv::cvtColor(picture, picture, cv::COLOR_BGR2RGB);
  const int longer = std::max(picture.cols, picture.rows);
  photo.name = NameOf(file);
  photo.scale = float(kLongSide) / float(longer);
  // 4000 x 3000 becomes 800 x 600. The product is taken in 64 bits, and a side that rounds down to
  // 0 becomes 1.
  photo.width = std::max(1, int(int64_t(picture.cols) * kLongSide / longer));
  photo.height = std::max(1, int(int64_t(picture.rows) * kLongSide / longer));
  photo.pixels.resize(size_t(photo.width) * photo.height * 3);
  buffer_t from = PixelBuffer(picture.data, picture.cols, picture.rows, 3, 3 * picture.cols);
  buffer_t to = PixelBuffer(photo.pixels.data(), photo.width, photo.height, 3, 3 * photo.width);
  if (resize_image_bilinear(&from, picture.cols, picture.rows, 3, photo.width, photo.height, 3, &to) != 0) {
    throw std::runtime_error("can't resize " + file);
  }
  return photo;
}

vtk_DCR CarrierOf(const Photo& photo) {
  vtk_DCR carrier;
  if (!carrier.putImage(photo.pixels.data(), photo.width, photo.height, vtk_RGB_BYTE)) {
    throw std::runtime_error("the vision library refuses " + photo.name);
  }
  return carrier;
}

eim_ByteImage Grey(const Photo& photo) { return CarrierOf(photo).carrier().record<eim_ByteImage>(epi_MAIN_BYTE_IMAGE); }

}  // namespace face_model
