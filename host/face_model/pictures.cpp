/*
 * Turns photos, mark files and patch files into training faces of 25 x 25 pixels with close-ups of
 * 160 x 160, and varies such patches. Photos are warped by one map per face, fitted from its marks
 * to the mean face, while patches that come without surroundings are enlarged instead. OpenCV does
 * the work on memory that the library's byte images own. Marks have to be read first, since both
 * ReadPatches and CutOut take them.
 */
#include "host/face_model/pictures.h"

#include <cmath>
#include <cstring>
#include <sstream>
#include <stdexcept>

#include "egp_GraphFit.h"
#include "ets_Float2DAlt.h"
#include "host/face_model/files.h"
#include "host/face_model/opencv.h"
#include "pipelines/resize_image_bilinear.h"
#include "vtk_DCR.h"

namespace face_model {
namespace {

// Shares the pixels instead of copying them, so the picture has to outlive the result, and writing
// to the result changes the picture. No stride is passed: the rows have to follow each other
// without gaps.
cv::Mat Wrapped(const eim_ByteImage& picture) {
  return cv::Mat(picture.height(), picture.width(), CV_8U, const_cast<uint8_t*>(picture.row(0)));
}

// A square of so many pixels, each of which is the mean of what the picture has there.
eim_ByteImage Square(const cv::Mat& picture, const ets_Float2DAlt& to_square, int side) {
  const ets_Float2DMat& mat = to_square.mat;
  const ets_Float2DVec corner = to_square.apply({0.5f, 0.5f});
  // The length of the first column of the matrix is the scale of the map. A face that shrinks to a
  // quarter gives zoom 4, so it is sampled at four times the side and then averaged over blocks of
  // 4 x 4, where sampling at the final size would skip pixels. Maps that enlarge keep zoom 1.
  const int zoom = std::max(1, int(std::lround(1 / std::hypot(mat.xx, mat.yx))));
  // OpenCV puts the centre of the first pixel at 0, the map puts it at 0.5. That is why the corner
  // is the image of (0.5, 0.5) and 0.5 is taken off after zooming.
  const cv::Matx23f warp(zoom * mat.xx, zoom * mat.xy, zoom * corner.x - 0.5f,  //
                         zoom * mat.yx, zoom * mat.yy, zoom * corner.y - 0.5f);
  cv::Mat pixels;
  cv::warpAffine(picture, pixels, warp, {zoom * side, zoom * side}, cv::INTER_LINEAR, cv::BORDER_REPLICATE);
  eim_ByteImage square(side, side);
  // The target has the right size and type already, so OpenCV keeps its memory and the means land
  // in square itself.
  cv::resize(pixels, Wrapped(square), {side, side}, 0, 0, cv::INTER_AREA);
  return square;
}

eim_ByteImage CloseUp(const cv::Mat& picture, const ets_Float2DAlt& to_patch) {
  // The zoom is 160 / 2 / 25 = 3.2 and the margin 40: the 25 pixels of the patch fill the middle
  // 80, with 40 more from the picture on each side.
  constexpr float kZoom = kCloseUpSide / 2.0f / kFaceSide, kMargin = kCloseUpSide / 4.0f;
  return Square(picture, to_patch.then({{kMargin, kMargin}, {kZoom, 0, 0, kZoom}}), kCloseUpSide);
}

}  // namespace

Photo ReadPhoto(const std::string& file) {
  cv::Mat picture = cv::imread(file, cv::IMREAD_COLOR);
  if (picture.empty()) throw std::runtime_error("can't read " + file);
  cv::cvtColor(picture, picture, cv::COLOR_BGR2RGB);
  const int longer = std::max(picture.cols, picture.rows);
  Photo photo;
  photo.name = NameOf(file);
  photo.scale = float(kLongSide) / float(longer);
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

eim_ByteImage Grey(const Photo& photo) {
  vtk_DCR carrier;
  if (!carrier.putImage(photo.pixels.data(), photo.width, photo.height, vtk_RGB_BYTE)) {
    throw std::runtime_error("the vision library refuses " + photo.name);
  }
  return carrier.carrier().record<eim_ByteImage>(epi_MAIN_BYTE_IMAGE);
}

egp_SpatialGraph GraphOf(const Marks& marks) {
  egp_SpatialGraph graph;
  for (size_t i = 0; i < marks.size(); ++i) {
    // Node i takes the id at the same place in kMarkedNodes, so the order of the marks decides
    // which part of the face each one stands for.
    egp_SpatialNode& node = graph.addNode();
    node.id = kMarkedNodes[i];
    node.position = {marks[i].x, marks[i].y, 0};
  }
  return graph;
}

MarkedFaces ReadMarks(const std::string& file) {
  std::istringstream stream(ReadFile(file));
  MarkedFaces marked;
  for (std::string line; std::getline(stream, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream words(line);
    std::string picture;
    words >> picture;
    // A line holds a name and then x and y for five points. A name that comes again adds another
    // face to its picture. Too few numbers, or something else in their place, fail the stream and
    // are reported with the line.
    for (ets_Float2DVec& point : marked[picture].emplace_back()) words >> point.x >> point.y;
    if (!words) throw std::runtime_error(file + ": " + line);
  }
  return marked;
}

void ReadPatches(const std::string& file, const MarkedFaces& marked, std::vector<Face>* faces,
                 std::vector<eim_ByteImage>* background) {
  const std::string bytes = ReadFile(file);
  constexpr size_t kPixels = kFaceSide * kFaceSide, kPatchBytes = kPixels * sizeof(double);
  // A NumPy file of format 1 has 10 bytes in front of its header text, whose length stands in
  // bytes 8 and 9, the low one first: 118 and 0 put the data at 128. Zero stands for a file too
  // short to tell.
  const size_t header = bytes.size() < 10 ? 0 : 10 + uint8_t(bytes[8]) + 256 * size_t(uint8_t(bytes[9]));
  // What find() doesn't find is npos, which is greater than any header, so missing text is refused
  // like text that only turns up in the data.
  if (header == 0 || header > bytes.size() || (bytes.size() - header) % kPatchBytes != 0 ||
      bytes.find("'<f8'") > header || bytes.find(", 25, 25)") > header) {
    throw std::runtime_error(file + " holds no patches of 25 x 25 doubles");
  }
  const size_t count = (bytes.size() - header) / kPatchBytes;
  for (size_t patch = 0; patch < count; ++patch) {
    double values[kPixels];
    // Copied because the data may begin at an address that doesn't suit doubles.
    std::memcpy(values, bytes.data() + header + patch * kPatchBytes, kPatchBytes);
    eim_ByteImage pixels(kFaceSide, kFaceSide);
    for (size_t i = 0; i < kPixels; ++i) {
      pixels.row(int32(i / kFaceSide))[i % kFaceSide] = uint8_t(std::lround(255 * std::clamp(values[i], 0.0, 1.0)));
    }
    // Marks are found under the number of the patch, counted from 0 and written as text. A patch
    // without marks gives no face, and one with several sets gives a face with the first.
    const auto marks = marked.find(std::to_string(patch));
    if (marks != marked.end()) {
      Variant sharp;
      sharp.sharpening = 0.6f;
      // Side 80 and margin 40 give 160 pixels, laid out as in CloseUp(). Nothing is known around
      // the patch, so its edge is repeated there.
      faces->push_back({pixels, marks->second[0], Enlarged(pixels, sharp, kCloseUpSide / 2, kCloseUpSide / 4)});
    }
    if (patch >= count / 2) background->push_back(pixels);
  }
}

eim_ByteImage CloseUp(const eim_ByteImage& picture, const ets_Float2DAlt& to_patch) {
  return CloseUp(Wrapped(picture), to_patch);
}

std::vector<Face> CutOut(const std::string& photo, const std::vector<Marks>& marked,
                         const egp_SpatialGraph& mean_face) {
  const cv::Mat picture = cv::imread(photo, cv::IMREAD_GRAYSCALE);
  if (picture.empty()) throw std::runtime_error("can't read " + photo);
  std::vector<Face> faces;
  for (const Marks& marks : marked) {
    // Patch, close-up and marks all go through this one map and therefore agree. The marks end up
    // in pixels of the patch.
    const ets_Float2DAlt to_patch = egp_alt2D(GraphOf(marks), mean_face, ets_RIGID);
    Face& face = faces.emplace_back(Face{Square(picture, to_patch, kFaceSide), {}, CloseUp(picture, to_patch)});
    for (size_t i = 0; i < marks.size(); ++i) face.marks[i] = to_patch.apply(marks[i]);
  }
  return faces;
}

float Within(float limit, std::mt19937* random) {
  return std::uniform_real_distribution<float>(-limit, limit)(*random);
}

Variant InAnyLight(std::mt19937* random) {
  Variant variant;
  variant.light_x = Within(0.3f, random);
  variant.light_y = Within(0.2f, random);
  // The exponential makes darkening as likely as brightening: gamma lies between about 0.67 and
  // 1.49, exposure between about 0.61 and 1.65.
  variant.gamma = std::exp(Within(0.4f, random));
  variant.exposure = std::exp(Within(0.5f, random));
  variant.sharpening = 0.6f + Within(0.6f, random);
  return variant;
}

eim_ByteImage Enlarged(const eim_ByteImage& patch, const Variant& variant, int side, int margin) {
  const int total = side + 2 * margin;
  const int from = patch.width();
  // Side 80 from a patch of 25 at size 1 gives scale 3.2. The map below runs from the picture back
  // to the patch, so it divides by the scale.
  const float scale = float(side) / float(from) * variant.size, middle = float(total) / 2;
  const float cosine = std::cos(variant.roll) / scale, sine = std::sin(variant.roll) / scale;
  const float flip = (variant.mirrored ? -1 : 1) / variant.width;
  // From the centre of a pixel in the picture to that in the patch.
  const float shift = 0.5f - middle;
  // With side 80, margin 40 and a plain variant, x = 40 goes to 12 + (40 - 79.5) / 3.2 = -0.34,
  // just inside the left edge of the patch at -0.5.
  const cv::Matx23f to_patch(flip * cosine, flip * sine,
                             float(from) / 2 - 0.5f + flip * (shift * (cosine + sine) - variant.dx),  //
                             -sine, cosine, float(from) / 2 - 0.5f + shift * (cosine - sine) - variant.dy);
  cv::Mat picture;
  cv::warpAffine(Wrapped(patch), picture, to_patch, {total, total}, cv::INTER_CUBIC | cv::WARP_INVERSE_MAP,
                 cv::BORDER_REPLICATE);

  cv::Mat blurred;
  // The blur is 0.8 pixels of the patch wide whatever the scale. Adding the difference from the
  // blurred picture sharpens; sharpening 0 leaves the picture as it is.
  cv::GaussianBlur(picture, blurred, {}, 0.8 * scale);
  cv::addWeighted(picture, 1 + variant.sharpening, blurred, -variant.sharpening, 0, picture);

  eim_ByteImage result(total, total);
  for (int y = 0; y < total; ++y) {
    for (int x = 0; x < total; ++x) {
      // The bracket runs from -1 at the left or upper edge to almost 1 at the other: light_x = 0.3
      // goes from 0.7 to 1.3. Gamma works on values from 0 to 1 before the light is applied, and
      // the clamp keeps the result within a byte.
      const float light = 1 + variant.light_x * (x / middle - 1) + variant.light_y * (y / middle - 1);
      const float value = 255 * std::pow(picture.at<uint8_t>(y, x) / 255.0f, variant.gamma) * light * variant.exposure;
      result.row(y)[x] = uint8_t(std::lround(std::clamp(value, 0.0f, 255.0f)));
    }
  }
  return result;
}

}  // namespace face_model
