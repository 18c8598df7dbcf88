/*
 * Makes training faces of one common layout: a small patch, the marks in its coordinates and a
 * larger close-up. They come either from stored patches, which are only enlarged, or from photos,
 * where a fit of the marks to the mean face gives the map that Square() resamples with.
 */
#include "host/face_model/faces.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>

#include "egp_GraphFit.h"
#include "host/face_model/files.h"
#include "host/face_model/opencv.h"
#include "host/face_model/variant.h"

namespace face_model {
namespace {

// A square of so many pixels, each of which is the mean of what the picture has there.
eim_ByteImage Square(const eim_ByteImage& picture, const ets_Float2DAlt& to_square, int side) {
  const ets_Float2DMat& mat = to_square.mat;
  const ets_Float2DVec corner = to_square.apply({0.5f, 0.5f});
  // When the picture shrinks, it is first drawn larger and then averaged, so no pixels are
  // skipped. At a scale of 0.25 the zoom is 4, and each pixel is the mean of 4 x 4.
  const int zoom = std::max(1, int(std::lround(1 / std::hypot(mat.xx, mat.yx))));
  // OpenCV puts pixel centres at whole numbers, while the map has them at halves; hence 0.5 goes
  // in and comes off again.
  const cv::Matx23f warp(zoom * mat.xx, zoom * mat.xy, zoom * corner.x - 0.5f,  //
                         zoom * mat.yx, zoom * mat.yy, zoom * corner.y - 0.5f);
  cv::Mat pixels;
  cv::warpAffine(Wrapped(picture), pixels, warp, {zoom * side, zoom * side}, cv::INTER_LINEAR, cv::BORDER_REPLICATE);
  eim_ByteImage square(side, side);
  cv::resize(pixels, Wrapped(square), {side, side}, 0, 0, cv::INTER_AREA);
  return square;
}

}  // namespace

std::vector<eim_ByteImage> ReadPatches(const std::string& file) {
  const std::string bytes = ReadFile(file);
  constexpr size_t kPixels = kFaceSide * kFaceSide, kPatchBytes = kPixels * sizeof(double);
  // Bytes 8 and 9 hold the length of the NumPy header, low byte first: 118 and 0 put the data at
  // 128.
  const size_t header = bytes.size() < 10 ? 0 : 10 + uint8_t(bytes[8]) + 256 * size_t(uint8_t(bytes[9]));
  // A text that isn't found gives npos, which is also greater than the header.
  if (header == 0 || header > bytes.size() || (bytes.size() - header) % kPatchBytes != 0 ||
      bytes.find("'<f8'") > header || bytes.find(", 25, 25)") > header) {
    throw std::runtime_error(file + " holds no patches of 25 x 25 doubles");
  }
  std::vector<eim_ByteImage> patches;
  for (size_t begin = header; begin < bytes.size(); begin += kPatchBytes) {
    double values[kPixels];
    // The doubles are taken as they lie in the file, so the host must be little-endian.
    std::memcpy(values, bytes.data() + begin, kPatchBytes);
    eim_ByteImage& patch = patches.emplace_back(kFaceSide, kFaceSide);
    for (size_t i = 0; i < kPixels; ++i) {
      patch.row(int32(i / kFaceSide))[i % kFaceSide] = uint8_t(std::lround(255 * std::clamp(values[i], 0.0, 1.0)));
    }
  }
  return patches;
}

std::vector<Face> FacesAmong(const std::vector<eim_ByteImage>& patches, const MarkedFaces& marked) {
  Variant sharp;
  sharp.sharpening = 0.6f;
  std::vector<Face> faces;
  for (size_t i = 0; i < patches.size(); ++i) {
    // A patch without marks adds no face.
    for (const Marks& marks : MarksIn(std::to_string(i), marked)) {
      faces.push_back({patches[i], marks, Enlarged(patches[i], sharp, kCloseUpSide / 2, kCloseUpSide / 4)});
    }
  }
  return faces;
}

std::vector<Face> CutOut(const std::string& photo, const std::vector<Marks>& marked,
                         const egp_SpatialGraph& mean_face) {
  const cv::Mat pixels = cv::imread(photo, cv::IMREAD_GRAYSCALE);
  if (pixels.empty()) throw std::runtime_error("can't read " + photo);
  const eim_ByteImage picture(pixels.cols, pixels.rows);
  pixels.copyTo(Wrapped(picture));
  std::vector<Face> faces;
  for (const Marks& marks : marked) {
    // Maps the photo to the patch; picture, close-up and marks all use it, so they stay aligned.
    const ets_Float2DAlt to_patch = egp_alt2D(GraphOf(marks), mean_face, ets_RIGID);
    Face& face = faces.emplace_back(Face{Square(picture, to_patch, kFaceSide), {}, CloseUp(picture, to_patch)});
    for (size_t i = 0; i < marks.size(); ++i) face.marks[i] = to_patch.apply(marks[i]);
  }
  return faces;
}

eim_ByteImage CloseUp(const eim_ByteImage& picture, const ets_Float2DAlt& to_patch) {
  // The zoom is 80 / 25 = 3.2 and the margin 40, so the patch covers pixels 40 to 120 of 160.
  constexpr float kZoom = kCloseUpSide / 2.0f / kFaceSide, kMargin = kCloseUpSide / 4.0f;
  return Square(picture, to_patch.then({{kMargin, kMargin}, {kZoom, 0, 0, kZoom}}), kCloseUpSide);
}

}  // namespace face_model
